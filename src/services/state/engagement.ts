import { currentUserId } from '../accountScope.ts';
import { keepPerAccount } from '../accountStorage.ts';
import { getLikedPosts, getSavedPosts } from '../feedService.ts';
import { createStore, latestOnly, type Store, useStore, windowSignal } from '../lib/index.ts';
import { postGone } from '../postGone.ts';
import type { FeedPost } from '../records.ts';
import { LIKED_IDS_KEY, readLikedIds, storeLikedIds } from './engagement/likedIds.ts';
import { registerPostList } from './posts.ts';

type Ids = ReadonlySet<string>;

interface EngagementState {
  /** Posts and reels. */
  likedIds: Ids;
  bookmarkedIds: Ids;
  /** As last loaded. Show only those whose id is still in the set above. */
  savedPosts: FeedPost[];
  likedPosts: FeedPost[];
}

const EMPTY: EngagementState = { likedIds: new Set(), bookmarkedIds: new Set(), savedPosts: [], likedPosts: [] };

export const engagement: Store<EngagementState> = createStore(EMPTY);

registerPostList(engagement, 'likedPosts', 'savedPosts');

export const useIsBookmarked = (id: string): boolean => useStore(engagement, ({ bookmarkedIds }) => bookmarkedIds.has(id));

export const likesUpdated = windowSignal('kelumi:likes-updated');
export const bookmarksUpdated = windowSignal('kelumi:bookmarks-updated');

const LIST_LIMIT = 200;
const likedLoads = latestOnly();
const savedLoads = latestOnly();

keepPerAccount([LIKED_IDS_KEY], () => {
  engagement.set({ ...EMPTY, likedIds: readLikedIds() });
  loadLikedPosts();
  loadSavedPosts();
});

postGone.subscribe((id) => {
  markLiked(id, false);
  markBookmarked(id, false);
});

const idsOf = (posts: FeedPost[]): string[] => posts.map(({ id }) => id);

const withId = (ids: Ids, id: string, isIncluded: boolean): Ids =>
  new Set(isIncluded ? [...ids, id] : [...ids].filter((other) => other !== id));

/** The ids of a loaded list, with the changes that the user has made since `before`. */
const withChanges = (loaded: Ids, before: Ids, now: Ids): Ids =>
  new Set([...loaded, ...now].filter((id) => (before.has(id) === now.has(id) ? loaded : now).has(id)));

/** The response can have hundreds of kilobytes, so call it only when the account changes or for a screen that shows the list. */
export async function loadLikedPosts(): Promise<void> {
  const isLatest = likedLoads.start();
  if (!currentUserId()) return;
  const { likedIds: before } = engagement.get();
  try {
    const likedPosts = await getLikedPosts(LIST_LIMIT);
    if (!isLatest()) return;
    // A response at the limit may be truncated, so the ids known on this device are kept.
    const known = likedPosts.length < LIST_LIMIT ? [] : before;
    const likedIds = withChanges(new Set([...known, ...idsOf(likedPosts)]), before, engagement.get().likedIds);
    engagement.set({ likedPosts, likedIds });
    storeLikedIds(likedIds);
  } catch (error) {
    if (isLatest()) console.warn('[KELUMI] Could not load account liked content', error);
  }
}

export async function loadSavedPosts(): Promise<void> {
  const isLatest = savedLoads.start();
  if (!currentUserId()) return;
  const { bookmarkedIds: before } = engagement.get();
  try {
    const savedPosts = await getSavedPosts(LIST_LIMIT);
    if (!isLatest()) return;
    engagement.set(({ bookmarkedIds }) => ({ savedPosts, bookmarkedIds: withChanges(new Set(idsOf(savedPosts)), before, bookmarkedIds) }));
  } catch (error) {
    if (isLatest()) console.warn('[KELUMI] Could not load account bookmarks', error);
  }
}

export function markLiked(id: string, isLiked: boolean): void {
  engagement.set(({ likedIds }) => ({ likedIds: withId(likedIds, id, isLiked) }));
  storeLikedIds(engagement.get().likedIds);
}

export function markBookmarked(id: string, isBookmarked: boolean): void {
  engagement.set(({ bookmarkedIds }) => ({ bookmarkedIds: withId(bookmarkedIds, id, isBookmarked) }));
}
