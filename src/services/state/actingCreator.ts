import { DEMO_ACCOUNT } from '../demo/creators.ts';
import type { CreatorProfile } from '../records.ts';
import { currentUser } from './currentUserCard.ts';

/** Who acts from here: the signed-in person, else the demo account. */
export const actingCreator = (): CreatorProfile => currentUser.get().card ?? DEMO_ACCOUNT;
