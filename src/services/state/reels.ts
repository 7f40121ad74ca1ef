import type { FeedCursor } from '#/shared/wire/posts.ts';
import { onAccountChange, StaleResponse, whileCurrent } from '../accountScope.ts';
import { createStore, latestOnly } from '../lib/index.ts';
import type { ReelItem } from '../records.ts';
import { type ReelItemPage, reelsService } from '../reelsService.ts';
import { currentUser } from './currentUserCard.ts';
import { removePost } from './homeFeed.ts';
import { appendPage, mergeFirstPage, putFirst } from './homeFeedMerge.ts';
import { navigation } from './navigation.ts';
import { showFeedNotice } from './publishing.ts';
import { releasePreloads, warmVideos } from './warmVideos.ts';

const PAGE_SIZE = 20;
const PREFETCHED = 2;

interface ReelsState {
  /** What the Reels tab plays and Home suggests. */
  reels: ReelItem[];
  isLoading: boolean;
  /** Null at the end. */
  cursor: FeedCursor | null;
  isLoadingMore: boolean;
}

export const reels = createStore<ReelsState>({ reels: [], isLoading: true, cursor: null, isLoadingMore: false });

/** Everything that replaces the list starts anew here; whatever was asked for before is dropped. */
const lists = latestOnly();
/** Deleted from this device: no later answer brings them back. */
const deletedIds = new Set<string>();
/** The first reels of this account, asked for once. */
let prefetch: Promise<void> | null = null;

onAccountChange(() => {
  lists.start();
  releasePreloads();
  prefetch = null;
  reels.reset();
});

const notDeleted = ({ id }: ReelItem): boolean => !deletedIds.has(id);

async function getPage(limit: number, cursor?: FeedCursor | null, failure?: string): Promise<ReelItemPage> {
  const page = await reelsService.getPage(limit, cursor, failure);
  return { ...page, reels: page.reels.filter(notDeleted) };
}

/** Fetches the first reels before anybody opens the tab, and the beginnings of their videos. Once for each account. */
export function prefetchInitialReels(): Promise<void> {
  prefetch ??= runPrefetch();
  return prefetch;
}

async function runPrefetch(): Promise<void> {
  try {
    const page = await whileCurrent(getPage(PREFETCHED));
    warmVideos(page.reels);
    reels.set((state) => (state.reels.length === 0 ? { reels: page.reels } : {}));
  } catch (error) {
    if (error instanceof StaleResponse) return;
    prefetch = null;
    console.warn('[KELUMI] Could not prefetch initial Reels metadata.', error);
  }
}

interface FirstPage {
  merge(answer: ReelItem[], current: ReelItem[]): ReelItem[];
  warning: string;
  isWanted?(): boolean;
}

async function loadFirstPage({ merge, warning, isWanted = () => true }: FirstPage): Promise<void> {
  const isLatest = lists.start();
  reels.set({ isLoading: true, isLoadingMore: false });
  try {
    const page = await getPage(PAGE_SIZE);
    if (isLatest() && isWanted()) reels.set((state) => ({ reels: merge(page.reels, state.reels), cursor: page.nextCursor }));
  } catch (error) {
    if (isLatest()) console.warn(`[KELUMI] ${warning}`, error);
  } finally {
    if (isLatest()) reels.set({ isLoading: false });
  }
}

/** Runs when the Reels tab is shown, and again for another account. What was opened or published from here stays in front. */
export async function loadReels(): Promise<void> {
  reels.set({ cursor: null });
  await loadFirstPage({
    merge: (answer, current) => {
      const opened = current.find(({ id }) => id === navigation.get().initialReelId);
      return mergeFirstPage(answer, current, opened);
    },
    warning: 'Could not restore published Reels',
    isWanted: () => navigation.get().tab === 'reels',
  });
}

export const refreshReels = (): Promise<void> => loadFirstPage({ merge: (answer) => answer, warning: 'Reels refresh failed.' });

export async function loadMoreReels(): Promise<void> {
  const { cursor, isLoading, isLoadingMore } = reels.get();
  if (!cursor || isLoading || isLoadingMore) return;
  const isLatest = lists.join();
  reels.set({ isLoadingMore: true });
  try {
    const page = await getPage(PAGE_SIZE, cursor, 'Could not load more Reels.');
    if (isLatest()) reels.set((state) => ({ reels: appendPage(state.reels, page.reels), cursor: page.nextCursor }));
  } catch (error) {
    if (isLatest()) console.warn('[KELUMI] Could not load more Reels.', error);
  } finally {
    if (isLatest()) reels.set({ isLoadingMore: false });
  }
}

export function putReelFirst(reel: ReelItem): void {
  reels.set((state) => ({ reels: putFirst(reel, state.reels) }));
}

export function patchReel(reelId: string, change: (reel: ReelItem) => Partial<ReelItem>): void {
  reels.set((state) => ({ reels: state.reels.map((reel) => (reel.id === reelId ? { ...reel, ...change(reel) } : reel)) }));
}

const tellUpload = (message: string): void => showFeedNotice({ message, type: 'upload', avatars: [currentUser.get().card?.avatar ?? ''] });

/** Takes a reel away on this device. */
export function deleteReel(reelId: string): void {
  deletedIds.add(reelId);
  reels.set((state) => ({ reels: state.reels.filter(notDeleted) }));
  removePost(reelId);
  tellUpload('Video deleted');
}

export function restoreReel(reel: ReelItem): void {
  deletedIds.delete(reel.id);
  putReelFirst(reel);
  tellUpload('Video restored');
}
