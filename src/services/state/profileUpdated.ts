import { windowSignal } from '../lib/index.ts';
import type { CreatorProfile } from '../records.ts';

/** The fields that a profile update can change. */
const FIELDS = [
  'username',
  'avatar',
  'name',
  'bio',
  'location',
  'isVerified',
  'category',
  'website',
  'bannerUrl',
  'videoAvatarUrl',
  'headerVideoUrl',
  'themePreset',
  'buttonStyle',
] as const;

export type ProfileUpdate = { id?: string } & { [Field in (typeof FIELDS)[number]]?: unknown };

const trimmed = (text: unknown): string => String(text ?? '').trim();
const withoutAt = (username: unknown): string => trimmed(username).replace(/^@/, '');

interface PersonKey {
  id?: unknown;
  username?: unknown;
}

/** Matches by id or by handle, because some records identify their author only by handle. */
export function isSamePerson(one: PersonKey, other: PersonKey): boolean {
  const id = trimmed(one.id);
  const handle = withoutAt(one.username).toLowerCase();
  return (id !== '' && id === trimmed(other.id)) || (handle !== '' && handle === withoutAt(other.username).toLowerCase());
}

/** Applies the update to the creator. Returns the same object if the update is about another user. */
export function mergeCreator<Creator extends CreatorProfile>(creator: Creator, update: ProfileUpdate): Creator {
  if (!isSamePerson(creator, update)) return creator;
  const newValue = (field: (typeof FIELDS)[number]) => (field === 'username' ? withoutAt(update.username) : update[field]);
  return { ...creator, ...Object.fromEntries(FIELDS.filter((field) => field in update).map((field) => [field, newValue(field)])) };
}

/** Sent after a profile was saved or freshly loaded, so that every card of that user shows the same. */
export const profileUpdated = windowSignal<ProfileUpdate>('kelumi:profile-updated');
