import { bareHandle } from '#/shared/handle.ts';
import { PUBLIC_FIELD_LIST, type PublicProfileValues } from '#/shared/profileFields.ts';
import { windowSignal } from '../lib/index.ts';
import type { CreatorProfile } from '../records.ts';

/** The fields that a profile update can change. */
const FIELDS = ['username', 'name', 'isVerified', ...PUBLIC_FIELD_LIST.map(({ name }) => name)] as const;

export type ProfileUpdate = { id?: string } & { [Field in (typeof FIELDS)[number]]?: unknown };

/** The public fields of a profile as cards hold them: without null. */
export type CardFields = { [Name in keyof PublicProfileValues]: NonNullable<PublicProfileValues[Name]> };

export function toCardFields(source: { [Name in keyof CardFields]?: CardFields[Name] | null }): CardFields {
  const cardValue = ({ name, kind, default: initial = '' }: (typeof PUBLIC_FIELD_LIST)[number]) => {
    const value = source[name];
    return kind === 'number' ? (value ?? 0) : String(value ?? '').trim() || initial;
  };
  return Object.fromEntries(PUBLIC_FIELD_LIST.map((field) => [field.name, cardValue(field)])) as unknown as CardFields;
}

const trimmed = (text: unknown): string => String(text ?? '').trim();
const handleOf = ({ username }: PersonKey): string => bareHandle(String(username ?? ''));

interface PersonKey {
  id?: unknown;
  username?: unknown;
}

/** Matches by id or by handle, because some records identify their author only by handle. */
export function isSamePerson(one: PersonKey, other: PersonKey): boolean {
  const id = trimmed(one.id);
  const handle = handleOf(one).toLowerCase();
  return (id !== '' && id === trimmed(other.id)) || (handle !== '' && handle === handleOf(other).toLowerCase());
}

/** Applies the update to the creator. Returns the same object if the update is about another user. */
export function mergeCreator<Creator extends CreatorProfile>(creator: Creator, update: ProfileUpdate): Creator {
  if (!isSamePerson(creator, update)) return creator;
  const merged = { ...creator, ...Object.fromEntries(FIELDS.filter((field) => field in update).map((field) => [field, update[field]])) };
  return { ...merged, username: handleOf(merged) };
}

/** Sent after a profile was saved or freshly loaded, so that every card of that user shows the same. */
export const profileUpdated = windowSignal<ProfileUpdate>('kelumi:profile-updated');
