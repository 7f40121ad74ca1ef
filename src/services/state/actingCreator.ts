import { DEMO_ACCOUNT } from '../demo/account.ts';
import type { CreatorProfile } from '../records.ts';
import { currentUser } from './currentUserCard.ts';

/** The author of local actions: the signed-in user, or the demo account for guests. */
export const actingCreator = (): CreatorProfile => currentUser.get().card ?? DEMO_ACCOUNT;
