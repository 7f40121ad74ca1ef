import { windowSignal } from '#/services/lib/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { homeFeed, reloadChangedAuthors } from '#/services/state/homeFeed.ts';
import { navigation } from '#/services/state/navigation.ts';
import { reels } from '#/services/state/reels.ts';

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

const idOf = (id: unknown): string => String(id ?? '').trim();
const bareHandle = (username: unknown): string => String(username ?? '').replace(/^@/, '');

function isSamePerson(creator: CreatorProfile, update: ProfileUpdate): boolean {
  const id = idOf(update.id);
  const handle = bareHandle(update.username).toLowerCase();
  return (id !== '' && id === idOf(creator.id)) || (handle !== '' && handle === bareHandle(creator.username).toLowerCase());
}

/** Applies the update to the creator. Returns the same object if the update is about another user. */
export function mergeCreator<Creator extends CreatorProfile>(creator: Creator, update: ProfileUpdate): Creator {
  if (!isSamePerson(creator, update)) return creator;
  const newValue = (field: (typeof FIELDS)[number]) => (field === 'username' ? bareHandle(update.username) : update[field]);
  return { ...creator, ...Object.fromEntries(FIELDS.filter((field) => field in update).map((field) => [field, newValue(field)])) };
}

/** Applies a profile update to the open profile, the Home feed and the reels. */
export function mergeProfileUpdate(update: ProfileUpdate): void {
  const withCreator = <Item extends { creator: CreatorProfile }>(item: Item): Item => {
    const creator = mergeCreator(item.creator, update);
    return creator === item.creator ? item : { ...item, creator };
  };
  navigation.set(({ profileTarget }) => ({ profileTarget: profileTarget && mergeCreator(profileTarget, update) }));
  homeFeed.set(({ posts }) => ({ posts: posts.map(withCreator) }));
  reels.set((state) => ({ reels: state.reels.map(withCreator) }));
  if (navigation.get().tab === 'home') reloadChangedAuthors(withCreator);
}

const profileUpdated = windowSignal<ProfileUpdate>('kelumi:profile-updated');

/** Subscribe once at start-up rather than from Home: profiles also change while another tab is shown. */
export const watchProfileUpdates = (): (() => void) => profileUpdated.listen((update) => update && mergeProfileUpdate(update));
