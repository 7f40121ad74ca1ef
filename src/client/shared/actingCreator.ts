import type { CreatorProfile } from '#/services/records.ts';
import { currentUser } from '../shell/currentUserCard.ts';
import { DEMO_ACCOUNT } from './demo/creators.ts';

/** Who acts from here: the signed-in person, else the demo account. */
export const actingCreator = (): CreatorProfile => currentUser.get().card ?? DEMO_ACCOUNT;
