import type { PostList } from '#/shared/wire/posts.ts';
import { currentUserId } from '../accountScope.ts';
import { keepPerAccount } from '../accountStorage.ts';
import { apiClient } from '../api/apiClient.ts';
import { readData } from '../api/readData.ts';
import { createStore, latestOnly, type Store, windowSignal } from '../lib/index.ts';
import { normalizePost } from '../normalizePost.ts';
import type { FeedPost } from '../records.ts';
import { LIKED_IDS_KEY, readLikedIds, storeLikedIds } from './engagement/likedIds.ts';

type Ids = ReadonlySet<string>;

interface EngagementState {
  /** Posts and reels. */
  likedIds: Ids;
  bookmarkedIds: Ids;
  savedPosts: FeedPost[];
  likedPosts: FeedPost[];
}

const NOTHING: EngagementState = { likedIds: new Set(), bookmarkedIds: new Set(), savedPosts: [], likedPosts: [] };

export const engagement: Store<EngagementState> = createStore(NOTHING);

export const likesUpdated = windowSignal('kelumi:likes-updated');
export const bookmarksUpdated = windowSignal('kelumi:bookmarks-updated');

const LIST_LIMIT = 200;
const likedLoads = latestOnly();
const savedLoads = latestOnly();

keepPerAccount([LIKED_IDS_KEY], () => {
  engagement.set({ ...NOTHING, likedIds: readLikedIds() });
  loadLikedPosts();
  loadSavedPosts();
});

if (typeof window !== 'undefined') {
  likesUpdated.listen(loadLikedPosts);
  bookmarksUpdated.listen(loadSavedPosts);
}

const idsOf = (posts: FeedPost[]): string[] => posts.map(({ id }) => id);

const withId = (ids: Ids, id: string, isIn: boolean): Ids => new Set(isIn ? [...ids, id] : [...ids].filter((other) => other !== id));

async function getList(path: string, failure: string): Promise<FeedPost[]> {
  const { posts } = readData(await apiClient.get<PostList>(`${path}?limit=${LIST_LIMIT}`), failure);
  return Array.isArray(posts) ? posts.map(normalizePost) : [];
}

export async function loadLikedPosts(): Promise<void> {
  const isLatest = likedLoads.start();
  if (!currentUserId()) return;
  try {
    const likedPosts = await getList('/api/posts/liked', 'Could not load liked content.');
    if (!isLatest()) return;
    // A full list does not show its end: what this device knows of that stays.
    const known = likedPosts.length < LIST_LIMIT ? [] : engagement.get().likedIds;
    const likedIds = new Set([...known, ...idsOf(likedPosts)]);
    engagement.set({ likedPosts, likedIds });
    storeLikedIds(likedIds);
  } catch (error) {
    if (isLatest()) console.warn('[KELUMI] Could not load account liked content', error);
  }
}

export async function loadSavedPosts(): Promise<void> {
  const isLatest = savedLoads.start();
  if (!currentUserId()) return;
  try {
    const savedPosts = await getList('/api/posts/bookmarks', 'Could not load saved content.');
    if (isLatest()) engagement.set({ savedPosts, bookmarkedIds: new Set(idsOf(savedPosts)) });
  } catch (error) {
    if (isLatest()) console.warn('[KELUMI] Could not load account bookmarks', error);
  }
}

export function markLiked(id: string, isLiked: boolean): void {
  engagement.set(({ likedIds }) => ({ likedIds: withId(likedIds, id, isLiked) }));
  storeLikedIds(engagement.get().likedIds);
}

export function markBookmarked(id: string, isBookmarked: boolean): void {
  // A list that is on its way does not know of this change.
  savedLoads.start();
  engagement.set(({ bookmarkedIds }) => ({ bookmarkedIds: withId(bookmarkedIds, id, isBookmarked) }));
}
