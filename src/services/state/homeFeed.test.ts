import { beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from '../testing/fakePage.ts';
import { ids, post } from '../testing/posts.ts';

const scroll = vi.hoisted(() => ({
  postsInUse: vi.fn((): string[] => []),
  placeIn: vi.fn((): string | undefined => undefined),
}));
vi.mock('./feedScroll.ts', () => ({ scrollToCard: () => {}, rememberPlace: () => [], resetPlace: () => {}, ...scroll }));

const page = (names: string, nextCursor: string | null = null) => ({ posts: names.split(' ').map((id) => post(id)), nextCursor });

beforeEach(() => {
  vi.resetModules();
  vi.useFakeTimers();
  fakePage();
});

async function open(userId: string | null = null) {
  const { setIdentity } = await import('../accountScope.ts');
  const store = await import('./homeFeed.ts');
  if (userId) setIdentity(userId, userId);
  const shown = () => ids(store.homeFeed.get().posts);
  return { setIdentity, shown, ...store, ...(await import('./posts.ts')), ...(await import('./search.ts')) };
}

/** Stubs the first page, the ranked page and the next page. */
function feed({ first = page('a b c', 'first'), ranked = page('c a', 'ranked'), next = page('d e') }: Record<string, unknown> = {}) {
  return fakeApi(({ path }) => {
    const query = new URLSearchParams(path.split('?')[1]);
    if (!path.startsWith('/api/posts/feed')) return { posts: [] };
    if (query.has('cursor')) return next;
    return query.has('ranked') ? ranked : first;
  });
}

test('a guest loads one page after another', async () => {
  const sent = feed();
  const { homeFeed, loadHomeFeed, loadMoreHomePosts, shown } = await open();
  await loadHomeFeed();
  expect(homeFeed.get()).toMatchObject({ cursor: 'first', isLoading: false });
  await loadMoreHomePosts();
  await loadMoreHomePosts();
  expect(shown()).toBe('a b c d e');
  expect(sent.map(({ path }) => path)).toEqual(['/api/posts/feed?tab=foryou&limit=20', '/api/posts/feed?tab=foryou&limit=20&cursor=first']);
});

test('for a member the ranked page replaces the first page, and paging waits for it', async () => {
  feed();
  const { homeFeed, loadHomeFeed, loadMoreHomePosts, shown } = await open('usr_ada');
  await loadHomeFeed();
  await loadMoreHomePosts();
  expect([shown(), homeFeed.get().cursor]).toEqual(['a b c', null]);
  await vi.advanceTimersByTimeAsync(350);
  expect([shown(), homeFeed.get().cursor]).toEqual(['c a', 'ranked']);
});

test('a reader who left in the middle of the list finds it unchanged and can page on', async () => {
  feed();
  const { leaveHomeFeed, loadHomeFeed, loadMoreHomePosts, openHomeFeed, shown } = await open('usr_ada');
  await loadHomeFeed();
  // Before the ranked page, which would have enabled paging.
  leaveHomeFeed();
  scroll.placeIn.mockReturnValueOnce('b');
  openHomeFeed();
  await loadMoreHomePosts();
  expect(shown()).toBe('a b c d e');
});

test.each([
  ['at the top', 'the new posts', true, 'x a'],
  ['further down', 'the list unchanged', false, 'a b c'],
])('after a long absence, a reader %s finds %s', async (_place, _posts, isAtTop, expected) => {
  feed();
  const { loadHomeFeed, noteLongAbsence, renewHomeFeed, shown } = await open();
  await loadHomeFeed();
  feed({ first: page('x a') });
  noteLongAbsence();
  renewHomeFeed(() => isAtTop);
  await vi.advanceTimersByTimeAsync(0);
  expect(shown()).toBe(expected);
});

test('a post that is opened after a long absence stays while the list is replaced', async () => {
  feed();
  const { loadHomeFeed, noteLongAbsence, renewHomeFeed, selectPost, shown } = await open();
  selectPost(post('old'));
  await loadHomeFeed();
  feed({ first: page('x a') });
  noteLongAbsence();
  selectPost(post('opened'));
  renewHomeFeed(() => true);
  await vi.advanceTimersByTimeAsync(0);
  expect(shown()).toBe('opened x a');
});

test('a late ranked page reorders only what is below the reader, keeps a repost on top and does not bring a deleted post back', async () => {
  const ranked = Promise.withResolvers<unknown>();
  feed({ first: page('a b c d'), ranked: ranked.promise });
  const { loadHomeFeed, putPostFirst, removePost, shown } = await open('usr_ada');
  await loadHomeFeed();
  await vi.advanceTimersByTimeAsync(350);
  putPostFirst(post('repost_1'));
  removePost('b');
  scroll.postsInUse.mockReturnValueOnce(['repost_1', 'a']);
  ranked.resolve(page('d b x a c'));
  await vi.advanceTimersByTimeAsync(0);
  expect(shown()).toBe('repost_1 a d x c');
});

test.each([
  ['empty', { posts: [], nextCursor: null }],
  ['an error', errorResponse(500, 'INTERNAL')],
])('when the ranked page is %s, the first page and its cursor stay', async (_, ranked) => {
  feed({ ranked });
  const { homeFeed, loadHomeFeed, shown } = await open('usr_ada');
  await loadHomeFeed();
  await vi.advanceTimersByTimeAsync(350);
  expect([shown(), homeFeed.get().cursor]).toEqual(['a b c', 'first']);
});

test('a page requested before a refresh is discarded and does not block paging', async () => {
  const late = Promise.withResolvers<unknown>();
  feed({ next: late.promise });
  const { homeFeed, loadHomeFeed, loadMoreHomePosts, putPostFirst, refreshHomeFeed, shown } = await open();
  await loadHomeFeed();
  putPostFirst(post('repost_1'));
  const more = loadMoreHomePosts();
  await refreshHomeFeed();
  late.resolve(page('x y', 'late'));
  await more;
  expect([shown(), homeFeed.get()]).toEqual([
    'a b c',
    expect.objectContaining({ cursor: 'first', isLoadingMore: false, isRefreshing: false }),
  ]);
});

test('a failed refresh says so and keeps the list and its cursor', async () => {
  feed();
  const { homeFeed, loadHomeFeed, refreshHomeFeed, shown } = await open('usr_ada');
  await loadHomeFeed();
  feed({ first: errorResponse(503, 'DOWN', 'Back soon.') });
  await refreshHomeFeed();
  expect(shown()).toBe('a b c');
  expect(homeFeed.get()).toMatchObject({ error: 'Back soon.', cursor: 'first', isRefreshing: false });
  const { toasts } = await import('../lib/notify.ts');
  expect(toasts.get().list).toMatchObject([{ text: 'Back soon.', kind: 'error' }]);
});

test("switching accounts empties the list and discards the previous account's response", async () => {
  const late = Promise.withResolvers<unknown>();
  feed({ first: late.promise });
  const { homeFeed, loadHomeFeed, setIdentity, shown } = await open('usr_ada');
  const load = loadHomeFeed();
  setIdentity('usr_bola', 'usr_bola');
  late.resolve(page('secret'));
  await load;
  expect([shown(), homeFeed.get().isLoading]).toEqual(['', true]);
});

test('an opened post stays on top of the next load until another tab is shown', async () => {
  feed();
  const { homeFeed, leaveHomeFeed, loadHomeFeed, selectPost, shown } = await open();
  const { openTab } = await import('./navigation.ts');
  selectPost(post('opened'));
  await loadHomeFeed();
  expect(shown()).toBe('opened a b c');
  openTab('reels');
  leaveHomeFeed();
  openTab('home');
  await loadHomeFeed();
  expect([shown(), homeFeed.get().pinned]).toEqual(['a b c', null]);
});

test('a search loads at most five more pages, and a new search resets that limit', async () => {
  let pages = 0;
  fakeApi(() => {
    pages += 1;
    return page(`p${pages}`, `c${pages}`);
  });
  const { loadHomeFeed, loadMoreHomePosts, setSearchText } = await open();
  await loadHomeFeed();
  const loadMorePages = async () => {
    for (let turn = 0; turn < 8; turn += 1) await loadMoreHomePosts();
    return pages;
  };
  setSearchText('kora');
  expect(await loadMorePages()).toBe(1 + 5);
  setSearchText('drum');
  expect(await loadMorePages()).toBe(1 + 5 + 5);
});

test('a known view count survives every reload of the list', async () => {
  feed();
  const { findPost, homeFeed, loadHomeFeed, updatePost, refreshHomeFeed } = await open('usr_ada');
  await loadHomeFeed();
  updatePost('a', { viewsCount: 64 });
  for (const replaceList of [() => vi.advanceTimersByTimeAsync(350), refreshHomeFeed, loadHomeFeed]) {
    await replaceList();
    expect(findPost(homeFeed.get().posts, 'a')?.viewsCount).toBe(64);
  }
});

test('a card that stays in place shows its new age after a load', async () => {
  feed({ first: { posts: [post('mine', { timestamp: '9m ago' })], nextCursor: null } });
  const { homeFeed, loadHomeFeed, putPostFirst } = await open();
  putPostFirst(post('mine', { timestamp: 'Just now' }));
  scroll.postsInUse.mockReturnValueOnce(['mine']);
  await loadHomeFeed();
  expect(homeFeed.get().posts.map(({ timestamp }) => timestamp)).toEqual(['9m ago']);
});

test('updating one post keeps the identity of the other records', async () => {
  feed();
  const { homeFeed, loadHomeFeed, updatePost } = await open();
  await loadHomeFeed();
  const [a, b] = homeFeed.get().posts;
  updatePost('a', ({ likes }) => ({ likes: likes + 1 }));
  expect(homeFeed.get().posts[0]).toEqual({ ...a, likes: 1 });
  expect(homeFeed.get().posts[1]).toBe(b);
});
