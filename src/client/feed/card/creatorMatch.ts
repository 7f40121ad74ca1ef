import type { CreatorProfile } from '#/services/records.ts';

const plain = (id: unknown): string => String(id ?? '').trim();
const plainHandle = (username?: string): string => plain(username).replace(/^@/, '').trim().toLowerCase();

type Known = Pick<CreatorProfile, 'id' | 'username'>;

/** Whether a post or reel is the reader's own, also where the lists know its author by handle only. */
export function isCurrentUserCreator(creator: Known, currentUser: Known | undefined): boolean {
  if (!currentUser) return false;
  const isSame = (one: string, other: string) => one !== '' && one === other;
  return isSame(plain(creator.id), plain(currentUser.id)) || isSame(plainHandle(creator.username), plainHandle(currentUser.username));
}

/** The author as the card shows them: the reader's own posts follow a change of name or picture at once. */
export function displayCreator(creator: CreatorProfile, currentUser: CreatorProfile | undefined): CreatorProfile {
  if (!currentUser || !isCurrentUserCreator(creator, currentUser)) return creator;
  // Only the post's own record knows the badge.
  return { ...creator, ...currentUser, id: creator.id || currentUser.id, isVerified: creator.isVerified || currentUser.isVerified };
}
