import type { CreatorProfile } from '../records.ts';
import { appleProfilePic } from './pictures.ts';

/** Represents the user when no one is signed in. Separate from the other demo creators, which stay off the first screen. */
export const DEMO_ACCOUNT: CreatorProfile = {
  id: 'kelumi_creator',
  name: 'Kelumi Creator',
  avatar: appleProfilePic,
  location: 'Lagos, NIGERIA',
  bio: 'Songs from a small studio in Surulere. New verses every Friday.',
  followers: '12.4K',
  totalTipped: 184500,
  username: 'kelumi_creator',
  isVerified: false,
};
