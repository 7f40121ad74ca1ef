import { windowSignal } from '#/services/lib/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { homeFeed, reloadChangedAuthors } from '#/services/state/homeFeed.ts';
import { navigation } from '#/services/state/navigation.ts';
import { reels } from '#/services/state/reels.ts';

/** What a profile may have changed; `id` and `username` say whose it is. */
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

/** The creator with what the update carries, or the same record when it is about somebody else. */
export function mergeCreator<Creator extends CreatorProfile>(creator: Creator, update: ProfileUpdate): Creator {
  if (!isSamePerson(creator, update)) return creator;
  const carried = (field: (typeof FIELDS)[number]) => (field === 'username' ? bareHandle(update.username) : update[field]);
  return { ...creator, ...Object.fromEntries(FIELDS.filter((field) => field in update).map((field) => [field, carried(field)])) };
}

/** Keeps every copy of a creator that the shell holds in step with their profile. */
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

/** For as long as the page lives: profiles also change while another tab is open. */
export const watchProfileUpdates = (): (() => void) => profileUpdated.listen((update) => update && mergeProfileUpdate(update));
