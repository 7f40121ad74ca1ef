import type { FeedCursor } from '#/shared/wire/posts.ts';
import { currentUserId, onAccountChange } from '../accountScope.ts';
import { apiClient } from '../api/apiClient.ts';
import { type FeedPage, getFeed } from '../feedService.ts';
import { createStore, failureText, notify } from '../lib/index.ts';
import { postGone } from '../postGone.ts';
import type { FeedPost } from '../records.ts';
import { placeIn, postsInUse, resetPlace, scrollToCard } from './feedScroll.ts';
import { keepInPlace, mergeFirstPage, mergeRanked, withKnownViews } from './homeFeedMerge.ts';
import { forgetCard, navigation } from './navigation.ts';
import { closeComments, overlays } from './overlays.ts';
import { appendPage, type PagingState, pagedList, putFirst } from './pagedList.ts';
import { originalId, registerPostList, withRecentUpdates } from './posts.ts';
import { clearSearchText, search } from './search.ts';

const PAGE_SIZE = 20;
const PERSONALIZE_AFTER_MS = 350;
const LOAD_FAILURE = 'Could not load the Home feed.';

interface HomeFeedState extends PagingState {
  posts: FeedPost[];
  error: string | null;
  isRefreshing: boolean;
  /** The post that was opened last. It stays on top until another tab is shown. */
  pinned: FeedPost | null;
  /** Ids of posts that stay in the list although their author was just muted or blocked, so that their cards can offer Undo. */
  keptCards: string[];
}

export const homeFeed = createStore<HomeFeedState>({
  posts: [],
  isLoading: true,
  error: null,
  cursor: null,
  isLoadingMore: false,
  isRefreshing: false,
  pinned: null,
  keptCards: [],
});

registerPostList(homeFeed, 'posts', 'pinned');

const indexes = new WeakMap<FeedPost[], Map<string, FeedPost>>();

/** Uses an index cached per list, because every mounted card calls this on every store change. */
export function findPost(posts: FeedPost[], id: string): FeedPost | undefined {
  let index = indexes.get(posts);
  if (!index) {
    index = new Map(posts.map((post) => [post.id, post]));
    indexes.set(posts, index);
  }
  return index.get(id);
}

const list = pagedList(homeFeed, 'posts');

/** Replaces the list without moving or changing the cards that the user is looking at, except for their ages. */
function replaceBelow(next: FeedPost[], current: FeedPost[]): FeedPost[] {
  const ages = new Map(next.map(({ id, timestamp }) => [id, timestamp]));
  return keepInPlace(postsInUse(), current, next).map((post) => {
    const timestamp = ages.get(post.id) ?? post.timestamp;
    return timestamp === post.timestamp ? post : { ...post, timestamp };
  });
}

/** Posts removed since Home was loaded. A response that was in flight at the time may still contain them. */
const removedIds = new Set<string>();

async function getPage(cursor: FeedCursor | null = null, ranked = false): Promise<FeedPage> {
  const page = await withRecentUpdates('posts', getFeed('foryou', cursor, PAGE_SIZE, ranked));
  return { ...page, posts: page.posts.filter(({ id }) => !removedIds.has(id)) };
}

/** What loading keeps in mind for one account, and no component renders. */
interface LoadingState {
  personalizeTimer?: ReturnType<typeof setTimeout>;
  /** The first page's cursor, withheld from the store so that paging waits for the ranked page. */
  heldCursor: FeedCursor | null;
  /** Cleared after the first scroll to the pinned post. */
  shouldScrollToPinned: boolean;
  /** The last search, and how many pages were loaded for it. */
  searched: { text: string; pages: number };
  /** Every scroll event asks for the next page, so a failed request is not retried before this time. */
  retryAt: number;
  /** The list is from before a long absence. */
  isOutdated: boolean;
}

const initialLoading = (): LoadingState => ({
  heldCursor: null,
  shouldScrollToPinned: false,
  searched: { text: '', pages: 0 },
  retryAt: 0,
  isOutdated: false,
});
let loading = initialLoading();

function cancelRequests(): void {
  clearTimeout(loading.personalizeTimer);
  list.cancel();
}

onAccountChange(() => {
  cancelRequests();
  loading = initialLoading();
  resetPlace();
  homeFeed.reset();
});

interface RequestedPage {
  token: string | null;
  isRanked: boolean;
  page: Promise<FeedPage>;
}

/** A first page that was requested but is not in the store yet. Outlives an account change, because its token tells whose it is. */
let firstPage: RequestedPage | null = null;

/**
 * Can be called before the session is restored, since the response depends only on the token. `loadHomeFeed` reuses the request. With
 * `hasTime` it asks for a member's ranked page at once, which takes longer.
 */
export function requestFirstPage({ hasTime = false } = {}): Promise<FeedPage> {
  const token = apiClient.getToken() || null;
  if (firstPage?.token !== token) {
    const isRanked = hasTime && token !== null;
    const page = getPage(null, isRanked);
    page.catch(() => {
      if (firstPage?.page === page) firstPage = null;
    });
    firstPage = { token, isRanked, page };
  }
  return firstPage.page;
}

/**
 * Runs when Home is shown and when the account changes. A reader who had scrolled down gets the same list back, so that they find their
 * place. So does one who opens a post, because Back may lead to an earlier place on Home.
 */
export function openHomeFeed(): void {
  const { posts, isLoading, pinned } = homeFeed.get();
  if (isLoading || !(pinned || placeIn(posts.map(({ id }) => id)))) {
    loadHomeFeed();
    return;
  }
  releaseCursor();
  homeFeed.set({ keptCards: [] });
}

export function loadHomeFeed(): Promise<void> {
  cancelRequests();
  loading.heldCursor = null;
  removedIds.clear();
  homeFeed.set({ isLoading: true, error: null, cursor: null, isRefreshing: false });
  return list.loadFirstPage({
    request: requestFirstPage(),
    merge: (page, current) => replaceBelow(mergeFirstPage(withKnownViews(page, current), current, homeFeed.get().pinned), current),
    onLoaded(first) {
      const isRanked = firstPage?.isRanked;
      firstPage = null;
      loading.isOutdated = false;
      homeFeed.set({ error: null, keptCards: [] });
      scrollToPinned();
      if (!currentUserId() || isRanked || first.posts.length <= 1) return;
      loading.heldCursor = first.nextCursor;
      homeFeed.set({ cursor: null });
      loading.personalizeTimer = setTimeout(() => personalizeHomeFeed(first), PERSONALIZE_AFTER_MS);
    },
    onError(error) {
      console.error('[KELUMI] Home feed API unavailable for the active account.', error);
      homeFeed.set({ error: failureText(error, LOAD_FAILURE) });
    },
  });
}

function scrollToPinned(): void {
  const { pinned } = homeFeed.get();
  if (!pinned || !loading.shouldScrollToPinned) return;
  scrollToCard(pinned.id, (isFound) => {
    if (isFound) loading.shouldScrollToPinned = false;
  });
}

/** Enables paging from the first page's cursor when no ranked page is coming. */
function releaseCursor(): void {
  homeFeed.set(({ cursor }) => ({ cursor: cursor ?? loading.heldCursor }));
  loading.heldCursor = null;
}

/** Replaces the first page with the user's ranked page. */
function personalizeHomeFeed(first: FeedPage): Promise<void> {
  return list.loadFirstPage({
    request: getPage(null, true),
    merge(ranked, current) {
      if (ranked.length === 0) return current;
      return replaceBelow(mergeRanked(withKnownViews(ranked, current), first.posts, current, homeFeed.get().pinned), current);
    },
    onLoaded(ranked) {
      loading.heldCursor = null;
      if (ranked.posts.length === 0) homeFeed.set({ cursor: first.nextCursor });
    },
    onError(error) {
      console.warn('[KELUMI] Background Home personalization was skipped.', error);
      releaseCursor();
    },
  });
}

const PAGES_PER_SEARCH = 5;

/** Limits the pages loaded per search. With few matches the end of the list stays in view and would load the whole feed. */
function claimSearchPage(): boolean {
  const { text } = search.get();
  if (text !== loading.searched.text) loading.searched = { text, pages: 0 };
  loading.searched.pages += 1;
  return !text || loading.searched.pages <= PAGES_PER_SEARCH;
}

const RETRY_DELAY_MS = 2000;

export async function loadMoreHomePosts(): Promise<void> {
  if (!list.canLoadMore() || homeFeed.get().isRefreshing || Date.now() < loading.retryAt || !claimSearchPage()) return;
  await list.loadMore(
    (cursor) => getPage(cursor, Boolean(currentUserId())),
    (error) => {
      console.warn('[KELUMI] Could not load more Home feed posts.', error);
      loading.retryAt = Date.now() + RETRY_DELAY_MS;
    },
  );
}

interface ReloadOptions {
  merge?(page: FeedPost[], current: FeedPost[]): FeedPost[];
  onLoaded?(): void;
  /** Logged on failure. */
  warning: string;
  /** Fallback text for the store's `error`. Without it a failure is only logged. */
  failure?: string;
}

function reload({ merge = (page) => page, onLoaded, warning, failure }: ReloadOptions): Promise<void> {
  cancelRequests();
  return list.loadFirstPage({
    request: getPage(),
    merge: (page, current) => merge(withKnownViews(page, current), current),
    onLoaded() {
      loading.heldCursor = null;
      loading.isOutdated = false;
      homeFeed.set({ isRefreshing: false, error: null, keptCards: [] });
      onLoaded?.();
    },
    onError(error) {
      console.warn(`[KELUMI] ${warning}`, error);
      releaseCursor();
      homeFeed.set({ isRefreshing: false });
      if (!failure) return;
      const text = failureText(error, failure);
      homeFeed.set({ error: text });
      // An empty list shows the error itself.
      if (homeFeed.get().posts.length > 0) notify(text, 'error');
    },
  });
}

/** A refresh that the user asked for. It also drops local posts and the pinned post. */
export async function refreshHomeFeed(): Promise<void> {
  if (homeFeed.get().isRefreshing) return;
  homeFeed.set({ isRefreshing: true });
  await reload({
    onLoaded() {
      homeFeed.set({ pinned: null });
      notify('Refresh complete');
    },
    warning: 'Home feed refresh failed.',
    failure: 'Could not refresh the Home feed.',
  });
}

/** Call when the user returns after a long absence. */
export function noteLongAbsence(): void {
  loading.isOutdated = homeFeed.get().posts.length > 0;
  // Only what is opened from now on stays on top.
  homeFeed.set({ pinned: null });
}

/**
 * Quietly replaces a list from before a long absence, and returns false if there is none. Users who are not at its top find it as they
 * left it. After a failure or while offline, the next call tries again.
 */
export function renewHomeFeed(isAtTop: () => boolean): boolean {
  // Offline, the service worker would return the old list to guests.
  if (navigator.onLine === false) return false;
  loading.isOutdated &&= isAtTop();
  if (!loading.isOutdated) return false;
  reload({
    merge(page, current) {
      const { pinned } = homeFeed.get();
      const posts = pinned ? putFirst(pinned, page) : page;
      return isAtTop() ? posts : replaceBelow(posts, current);
    },
    warning: 'Home feed refresh failed.',
  });
  return true;
}

/** Reloads the list when its error boundary is reset. */
export async function retryHomeFeed(): Promise<void> {
  homeFeed.set({ isLoading: true, error: null });
  await reload({ warning: 'Home feed retry failed.', failure: LOAD_FAILURE });
}

/** Reloads the list after a profile change and applies `update` to the loaded posts. */
export async function reloadChangedAuthors(update: (post: FeedPost) => FeedPost): Promise<void> {
  await reload({
    merge: (page, current) => replaceBelow(mergeFirstPage(page.map(update), current), current),
    warning: 'Could not refresh feed after profile update.',
  });
}

/** Discards the requests in flight. If another tab is now shown, also unpins the pinned post. */
export function leaveHomeFeed(): void {
  cancelRequests();
  homeFeed.set({ isRefreshing: false });
  if (navigation.get().tab === 'home') return;
  firstPage = null;
  loading.shouldScrollToPinned = false;
  homeFeed.set({ pinned: null });
}

export function putPostFirst(post: FeedPost): void {
  homeFeed.set(({ posts }) => ({ posts: putFirst(post, posts) }));
}

/** Puts a post that the user just published first, and reloads the first page behind it. */
export function showPublishedPost(post: FeedPost, warning: string): Promise<void> {
  putPostFirst(post);
  return reload({
    merge: (page, current) => replaceBelow(appendPage([], [...current.filter(({ id }) => id === post.id), ...page, ...current]), current),
    warning,
  });
}

/** Pins the post at the top of Home and scrolls to it. */
export function selectPost(post: FeedPost): void {
  putPostFirst(post);
  homeFeed.set({ pinned: post });
  loading.shouldScrollToPinned = true;
  clearSearchText();
  forgetCard(post.id);
  resetPlace();
  scrollToPinned();
}

export function removePost(postId: string): void {
  removedIds.add(postId);
  homeFeed.set(({ posts, pinned }) => ({
    posts: posts.filter((post) => post.id !== postId && post.repostOf !== postId),
    pinned: pinned?.id === postId ? null : pinned,
  }));
}

postGone.subscribe((postId) => {
  const { commentsPost } = overlays.get();
  if (commentsPost && originalId(commentsPost) === postId) closeComments();
  removePost(postId);
});

/** Keeps a post in the list until the next load, even if its author is muted or blocked. */
export function keepCard(postId: string): void {
  homeFeed.set(({ keptCards }) => ({ keptCards: [...new Set([...keptCards, postId])] }));
}
