import type { FeedCursor } from '#/shared/wire/posts.ts';
import { currentUserId, onAccountChange } from '../accountScope.ts';
import { apiClient } from '../api/apiClient.ts';
import { type FeedPage, feedService } from '../feedService.ts';
import { createStore, failureText, latestOnly, notify, type StillLatest } from '../lib/index.ts';
import type { FeedPost } from '../records.ts';
import { keepPlace, showCard } from './feedScroll.ts';
import { appendPage, mergeFirstPage, mergeRanked, putFirst, withKnownViews } from './homeFeedMerge.ts';
import { navigation, openTab } from './navigation.ts';
import { clearSearchText, search } from './search.ts';

const PAGE_SIZE = 20;
const PERSONALIZE_AFTER_MS = 350;
const LOAD_FAILURE = 'Could not load the Home feed.';

interface HomeFeedState {
  posts: FeedPost[];
  isLoading: boolean;
  error: string | null;
  /** Null at the end, and while the reader's own order is on its way. */
  cursor: FeedCursor | null;
  isLoadingMore: boolean;
  isRefreshing: boolean;
  /** The post that was opened last stays on top until another tab is shown. */
  pinned: FeedPost | null;
  /** Cards that stay although their author has just been muted or blocked: they offer to take it back. */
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

const indexes = new WeakMap<FeedPost[], Map<string, FeedPost>>();

/** Looks a post up without a walk through the list: every card on the page asks at every change. */
export function findPost(posts: FeedPost[], id: string): FeedPost | undefined {
  let index = indexes.get(posts);
  if (!index) {
    index = new Map(posts.map((post) => [post.id, post]));
    indexes.set(posts, index);
  }
  return index.get(id);
}

/** Everything that replaces the list starts anew here; whatever was asked for before is dropped. */
const lists = latestOnly();
let personalizeTimer: ReturnType<typeof setTimeout> | undefined;
/** The first page's cursor while the reader's own order is on its way. */
let heldCursor: FeedCursor | null = null;

function startList(): StillLatest {
  clearTimeout(personalizeTimer);
  return lists.start();
}

onAccountChange(() => {
  startList();
  heldCursor = null;
  homeFeed.reset();
});

interface RequestedPage {
  token: string | null;
  page: Promise<FeedPage>;
}

/** A first page that was asked for and not shown yet. */
let firstPage: RequestedPage | null = null;

/** Asks for the first page before it is known who is here: the answer depends on the session token alone. */
export function requestFirstPage(): Promise<FeedPage> {
  const token = apiClient.getToken() || null;
  if (firstPage?.token !== token) {
    const page = feedService.getFeed('foryou', null, PAGE_SIZE);
    page.catch(() => {
      if (firstPage?.page === page) firstPage = null;
    });
    firstPage = { token, page };
  }
  return firstPage.page;
}

/** Runs when Home is shown, and again for another account. */
export async function loadHomeFeed(): Promise<void> {
  const isLatest = startList();
  heldCursor = null;
  homeFeed.set({ isLoading: true, error: null, cursor: null, isLoadingMore: false, isRefreshing: false });
  let first: FeedPage;
  try {
    first = await requestFirstPage();
  } catch (error) {
    if (!isLatest()) return;
    console.error('[KELUMI] Home feed API unavailable for the active account.', error);
    homeFeed.set({ isLoading: false, error: failureText(error, LOAD_FAILURE) });
    return;
  }
  if (!isLatest()) return;
  firstPage = null;
  const personalize = Boolean(currentUserId()) && first.posts.length > 1;
  homeFeed.set(({ posts, pinned }) => ({
    posts: mergeFirstPage(withKnownViews(first.posts, posts), posts, pinned),
    cursor: personalize ? null : first.nextCursor,
    isLoading: false,
    error: null,
    keptCards: [],
  }));
  seekPinned();
  if (!personalize) return;
  heldCursor = first.nextCursor;
  personalizeTimer = setTimeout(() => personalizeHomeFeed(first, isLatest), PERSONALIZE_AFTER_MS);
}

/** True until the pinned post has been scrolled to, once. */
let isPinnedSought = false;

function seekPinned(): void {
  const { pinned } = homeFeed.get();
  if (!pinned || !isPinnedSought) return;
  showCard(pinned.id, () => {
    isPinnedSought = false;
  });
}

/** Lets paging go on where the first page ended. */
function releaseCursor(): void {
  homeFeed.set(({ cursor }) => ({ cursor: cursor ?? heldCursor }));
  heldCursor = null;
}

/** Puts the first page into the reader's own order, under the reader's eyes and without moving what they look at. */
export async function personalizeHomeFeed(first: FeedPage, isLatest: StillLatest): Promise<void> {
  try {
    const ranked = await feedService.getFeed('foryou', null, PAGE_SIZE, true);
    if (!isLatest()) return;
    if (ranked.posts.length === 0) return releaseCursor();
    const returnToPlace = keepPlace();
    heldCursor = null;
    homeFeed.set(({ posts, pinned }) => ({
      posts: mergeRanked(withKnownViews(ranked.posts, posts), first.posts, posts, pinned),
      cursor: ranked.nextCursor,
    }));
    returnToPlace();
  } catch (error) {
    if (!isLatest()) return;
    console.warn('[KELUMI] Background Home personalization was skipped.', error);
    releaseCursor();
  }
}

const PAGES_PER_SEARCH = 5;
let searched = { text: '', pages: 0 };

/** A search with few hits keeps the end of the list in sight; it must not page through the whole feed. */
function maySearchOn(): boolean {
  const { text } = search.get();
  if (text !== searched.text) searched = { text, pages: 0 };
  searched.pages += 1;
  return !text || searched.pages <= PAGES_PER_SEARCH;
}

const REST_MS = 2000;
/** After a failure the network gets a rest, however much the reader scrolls. */
let restsUntil = 0;

export async function loadMoreHomePosts(): Promise<void> {
  const { cursor, isLoadingMore, isRefreshing } = homeFeed.get();
  if (!cursor || isLoadingMore || isRefreshing || Date.now() < restsUntil || !maySearchOn()) return;
  const isLatest = lists.join();
  homeFeed.set({ isLoadingMore: true });
  try {
    const page = await feedService.getFeed('foryou', cursor, PAGE_SIZE, Boolean(currentUserId()));
    if (isLatest()) homeFeed.set(({ posts }) => ({ posts: appendPage(posts, page.posts), cursor: page.nextCursor }));
  } catch (error) {
    if (!isLatest()) return;
    console.warn('[KELUMI] Could not load more Home feed posts.', error);
    restsUntil = Date.now() + REST_MS;
  } finally {
    if (isLatest()) homeFeed.set({ isLoadingMore: false });
  }
}

interface Reload {
  merge?(answer: FeedPost[], current: FeedPost[]): FeedPost[];
  warning: string;
  /** Said where the list would be, when the failure has no words of its own. */
  failure?: string;
}

/** Replaces the list by a fresh first page. False when that failed or something newer took its place. */
async function reload({ merge = (answer) => answer, warning, failure }: Reload): Promise<boolean> {
  const isLatest = startList();
  homeFeed.set({ isLoadingMore: false });
  try {
    const page = await feedService.getFeed('foryou', null, PAGE_SIZE);
    if (!isLatest()) return false;
    // A further page that was asked for meanwhile belongs to the old list.
    lists.start();
    heldCursor = null;
    homeFeed.set(({ posts }) => ({
      posts: merge(withKnownViews(page.posts, posts), posts),
      cursor: page.nextCursor,
      isLoading: false,
      isLoadingMore: false,
      isRefreshing: false,
      error: null,
      keptCards: [],
    }));
    return true;
  } catch (error) {
    if (!isLatest()) return false;
    console.warn(`[KELUMI] ${warning}`, error);
    releaseCursor();
    homeFeed.set({ isLoading: false, isRefreshing: false, ...(failure && { error: failureText(error, failure) }) });
    return false;
  }
}

/** On the reader's own wish: local posts and the pinned one make room too. */
export async function refreshHomeFeed(): Promise<void> {
  if (homeFeed.get().isRefreshing) return;
  homeFeed.set({ isRefreshing: true });
  const done = await reload({ warning: 'Home feed refresh failed.', failure: 'Could not refresh the Home feed.' });
  if (!done) return;
  homeFeed.set({ pinned: null });
  notify('Refresh complete');
}

/** After the list could not be drawn. */
export async function retryHomeFeed(): Promise<void> {
  homeFeed.set({ isLoading: true, error: null });
  await reload({ warning: 'Home feed retry failed.', failure: LOAD_FAILURE });
}

/** Fetches the posts again with what somebody has just changed in their profile. */
export async function reloadChangedAuthors(update: (post: FeedPost) => FeedPost): Promise<void> {
  await reload({
    merge: (answer, current) => mergeFirstPage(answer.map(update), current),
    warning: 'Could not refresh feed after profile update.',
  });
}

/** What was still on its way is dropped. Another tab also ends the pinned post's stay. */
export function leaveHomeFeed(): void {
  startList();
  homeFeed.set({ isLoadingMore: false, isRefreshing: false });
  if (navigation.get().tab === 'home') return;
  firstPage = null;
  isPinnedSought = false;
  homeFeed.set({ pinned: null });
}

export function putPostFirst(post: FeedPost): void {
  homeFeed.set(({ posts }) => ({ posts: putFirst(post, posts) }));
}

/** Opens a post on Home, above all others. */
export function selectPost(post: FeedPost): void {
  putPostFirst(post);
  homeFeed.set({ pinned: post });
  isPinnedSought = true;
  clearSearchText();
  openTab('home');
  seekPinned();
}

type PostChange = Partial<FeedPost> | ((post: FeedPost) => Partial<FeedPost>);

/** Changes one post; every other card keeps its record and is not drawn again. */
export function patchPost(postId: string, change: PostChange): void {
  homeFeed.set(({ posts, pinned }) => {
    const patch = (post: FeedPost): FeedPost =>
      post.id === postId ? { ...post, ...(typeof change === 'function' ? change(post) : change) } : post;
    return { posts: posts.map(patch), pinned: pinned && patch(pinned) };
  });
}

export function removePost(postId: string): void {
  homeFeed.set(({ posts, pinned }) => ({
    posts: posts.filter(({ id }) => id !== postId),
    pinned: pinned?.id === postId ? null : pinned,
  }));
}

/** The card shows a way back in place of its post, so it has to outlive the mute or block until the next load. */
export function keepCard(postId: string): void {
  homeFeed.set(({ keptCards }) => ({ keptCards: [...new Set([...keptCards, postId])] }));
}
