import type { CreatorProfile } from '#/services/records.ts';
import { isSamePerson } from '#/services/state/profileUpdated.ts';

type CreatorKey = Partial<Pick<CreatorProfile, 'id' | 'username'>>;

/** The key of an account in follows, mutes, blocks and counts: its id, or the handle of a card that has none. */
export const relationshipTarget = ({ id, username }: CreatorKey): string => id?.trim() || username || '';

export const isCurrentUserCreator = (creator: CreatorKey, currentUser: CreatorKey | undefined): boolean =>
  currentUser !== undefined && isSamePerson(creator, currentUser);

/** On the user's own posts, overlays their current profile so that a new name or avatar shows at once. */
export function displayCreator(creator: CreatorProfile, currentUser: CreatorProfile | undefined): CreatorProfile {
  if (!currentUser || !isCurrentUserCreator(creator, currentUser)) return creator;
  // The session's user record may lack the verified flag that the post has.
  return { ...creator, ...currentUser, id: creator.id || currentUser.id, isVerified: creator.isVerified || currentUser.isVerified };
}
