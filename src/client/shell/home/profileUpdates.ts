import type { CreatorProfile } from '#/services/records.ts';
import { reloadChangedAuthors } from '#/services/state/homeFeed.ts';
import { navigation } from '#/services/state/navigation.ts';
import { updateAllPosts } from '#/services/state/posts.ts';
import { mergeCreator, type ProfileUpdate, profileUpdated } from '#/services/state/profileUpdated.ts';

/** Applies a profile update to the open profile and to the author of every loaded post and reel. */
function mergeProfileUpdate(update: ProfileUpdate): void {
  const withCreator = <Item extends { creator: CreatorProfile }>(item: Item): Item => {
    const creator = mergeCreator(item.creator, update);
    return creator === item.creator ? item : { ...item, creator };
  };
  navigation.set(({ profileTarget }) => ({ profileTarget: profileTarget && mergeCreator(profileTarget, update) }));
  updateAllPosts(withCreator);
  if (navigation.get().tab === 'home') reloadChangedAuthors(withCreator);
}

/** Subscribe once at start-up rather than from Home: profiles also change while another tab is shown. */
export const watchProfileUpdates = (): (() => void) => profileUpdated.listen((update) => update && mergeProfileUpdate(update));
