import type { CreatorProfile } from '#/services/records.ts';
import { homeFeed, reloadChangedAuthors } from '#/services/state/homeFeed.ts';
import { navigation } from '#/services/state/navigation.ts';
import { mergeCreator, type ProfileUpdate, profileUpdated } from '#/services/state/profileUpdated.ts';
import { reels } from '#/services/state/reels.ts';

/** Applies a profile update to the open profile, the Home feed and the reels. */
function mergeProfileUpdate(update: ProfileUpdate): void {
  const withCreator = <Item extends { creator: CreatorProfile }>(item: Item): Item => {
    const creator = mergeCreator(item.creator, update);
    return creator === item.creator ? item : { ...item, creator };
  };
  navigation.set(({ profileTarget }) => ({ profileTarget: profileTarget && mergeCreator(profileTarget, update) }));
  homeFeed.set(({ posts }) => ({ posts: posts.map(withCreator) }));
  reels.set((state) => ({ reels: state.reels.map(withCreator) }));
  if (navigation.get().tab === 'home') reloadChangedAuthors(withCreator);
}

/** Subscribe once at start-up rather than from Home: profiles also change while another tab is shown. */
export const watchProfileUpdates = (): (() => void) => profileUpdated.listen((update) => update && mergeProfileUpdate(update));
