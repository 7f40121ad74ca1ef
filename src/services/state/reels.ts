import type { FeedCursor, ReelBookmarks } from '#/shared/wire/posts.ts';
import { onAccountChange, StaleResponse, whileCurrent } from '../accountScope.ts';
import { createStore } from '../lib/index.ts';
import { postGone } from '../postGone.ts';
import type { ReelItem } from '../records.ts';
import { getReelsPage, type ReelItemPage } from '../reelsService.ts';
import { removePost } from './homeFeed.ts';
import { keepInPlace, mergeFirstPage } from './homeFeedMerge.ts';
import { navigation } from './navigation.ts';
import { missingFrom, type PagingState, pagedList, putFirst } from './pagedList.ts';
import { registerPostList, withRecentUpdates } from './posts.ts';
import { releasePreloads, warmVideos } from './warmVideos.ts';

const PAGE_SIZE = 20;
const PREFETCHED = 2;

interface ReelsState extends PagingState {
  /** Shared by the Reels tab and Home's suggestions. */
  reels: ReelItem[];
}

export const reels = createStore<ReelsState>({ reels: [], isLoading: true, cursor: null, isLoadingMore: false });

registerPostList(reels, 'reels');

const list = pagedList(reels, 'reels');
/** Reels deleted on this device. They are filtered out of later responses. */
const deletedIds = new Set<string>();
/** Cached so that the prefetch runs once per account. */
let prefetch: Promise<void> | null = null;

onAccountChange(() => {
  list.cancel();
  releasePreloads();
  prefetch = null;
  reels.reset();
});

const notDeleted = ({ id }: ReelItem): boolean => !deletedIds.has(id);

async function getPage(limit: number, cursor?: FeedCursor | null, failure?: string): Promise<ReelItemPage> {
  const page = await withRecentUpdates('reels', getReelsPage(limit, cursor, failure));
  return { ...page, reels: page.reels.filter(notDeleted) };
}

/** Fetches the first reels and their video metadata before the tab is opened. Runs once per account. */
export function prefetchInitialReels(): Promise<void> {
  prefetch ??= runPrefetch();
  return prefetch;
}

async function runPrefetch(): Promise<void> {
  try {
    const page = await whileCurrent(getPage(PREFETCHED));
    warmVideos(page.reels);
    reels.set((state) => (state.reels.length === 0 ? { reels: page.reels, cursor: page.nextCursor } : {}));
  } catch (error) {
    if (error instanceof StaleResponse) return;
    prefetch = null;
    console.warn('[KELUMI] Could not prefetch initial Reels metadata.', error);
  }
}

const logFailure = (warning: string) => (error: unknown) => console.warn(`[KELUMI] ${warning}`, error);

/**
 * Runs when the Reels tab is shown and when the account changes. The reels that `reelsOnScreen` returns when the page arrives and those
 * that Back leads to keep their place, as do those before them. The opened reel and just-published ones follow, and then the page.
 */
export function loadReels(reelsOnScreen: () => string[]): Promise<void> {
  reels.set({ isLoading: true });
  return list.loadFirstPage({
    request: getPage(PAGE_SIZE),
    merge(page, current) {
      const { initialReel, places } = navigation.get();
      const opened = current.find(({ id }) => id === initialReel?.id);
      const backReels = places.flatMap((place) => place.initialReel?.id ?? []);
      return keepInPlace([...reelsOnScreen(), ...backReels], current, mergeFirstPage(page, current, opened));
    },
    onLoaded() {
      // A reader who returns far down may know the whole page, and at the list's end, no scrolling would ask for the next one.
      if (reelsOnScreen().includes(reels.get().reels.at(-1)?.id ?? '')) loadMoreReels();
    },
    isWanted: () => navigation.get().tab === 'reels',
    onError: logFailure('Could not restore published Reels'),
  });
}

export function refreshReels(): Promise<void> {
  reels.set({ isLoading: true });
  return list.loadFirstPage({ request: getPage(PAGE_SIZE), onError: logFailure('Reels refresh failed.') });
}

/** Skips pages whose reels are all in the list, as for a reader who returned far down: at the list's end, no scrolling would ask again. */
async function getNextPage(cursor: FeedCursor): Promise<ReelItemPage> {
  const page = await getPage(PAGE_SIZE, cursor, 'Could not load more Reels.');
  const hasNews = missingFrom(reels.get().reels, page.reels).length > 0;
  return hasNews || !page.nextCursor ? page : getNextPage(page.nextCursor);
}

export const loadMoreReels = (): Promise<void> => list.loadMore(getNextPage, logFailure('Could not load more Reels.'));

export function putReelFirst(reel: ReelItem): void {
  reels.set((state) => ({ reels: putFirst(reel, state.reels) }));
}

/** Stores the server's bookmark state. The list keeps its identity if nothing changed. */
export function setReelBookmarks(reelId: string, { bookmarkCount, isBookmarkedByMe }: ReelBookmarks): void {
  const current = reels.get().reels;
  const reel = current.find(({ id }) => id === reelId);
  if (!reel || (reel.bookmarkCount === bookmarkCount && reel.isBookmarkedByMe === isBookmarkedByMe)) return;
  reels.set({ reels: current.map((other) => (other === reel ? { ...reel, bookmarkCount, isBookmarkedByMe } : other)) });
}

/** Removes a reel from this device's lists. Sends no request. */
export function deleteReel(reelId: string): void {
  deletedIds.add(reelId);
  reels.set((state) => ({ reels: state.reels.filter(notDeleted) }));
  removePost(reelId);
}

postGone.subscribe(deleteReel);

export function restoreReel(reel: ReelItem): void {
  deletedIds.delete(reel.id);
  putReelFirst(reel);
}
