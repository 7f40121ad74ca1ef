import type { CreatorProfile } from '#/services/records.ts';

const trimmed = (id: unknown): string => String(id ?? '').trim();
const normalizeHandle = (username?: string): string => trimmed(username).replace(/^@/, '').trim().toLowerCase();

type CreatorKey = Pick<CreatorProfile, 'id' | 'username'>;

/** Matches by id or by handle, because some records identify their author only by handle. */
export function isCurrentUserCreator(creator: CreatorKey, currentUser: CreatorKey | undefined): boolean {
  if (!currentUser) return false;
  const isSame = (one: string, other: string) => one !== '' && one === other;
  return (
    isSame(trimmed(creator.id), trimmed(currentUser.id)) || isSame(normalizeHandle(creator.username), normalizeHandle(currentUser.username))
  );
}

/** On the user's own posts, overlays their current profile so that a new name or avatar shows at once. */
export function displayCreator(creator: CreatorProfile, currentUser: CreatorProfile | undefined): CreatorProfile {
  if (!currentUser || !isCurrentUserCreator(creator, currentUser)) return creator;
  // The session's user record may lack the verified flag that the post has.
  return { ...creator, ...currentUser, id: creator.id || currentUser.id, isVerified: creator.isVerified || currentUser.isVerified };
}
