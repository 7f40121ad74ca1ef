import { beforeEach, expect, test, vi } from 'vitest';
import { fakeApi, fakePage, refusal } from '../testing/fakePage.ts';
import { ids, post } from '../testing/posts.ts';

vi.mock('./feedScroll.ts', () => ({ showCard: () => {}, keepPlace: () => () => {} }));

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
  return { setIdentity, shown, ...store, ...(await import('./search.ts')) };
}

/** Answers the first page, the ranked one and those behind a cursor. */
function feed({ first = page('a b c', 'first'), ranked = page('c a', 'ranked'), next = page('d e') }: Record<string, unknown> = {}) {
  return fakeApi(({ path }) => {
    const query = new URLSearchParams(path.split('?')[1]);
    if (!path.startsWith('/api/posts/feed')) return { posts: [] };
    if (query.has('cursor')) return next;
    return query.has('ranked') ? ranked : first;
  });
}

test('a guest reads page after page', async () => {
  const sent = feed();
  const { homeFeed, loadHomeFeed, loadMoreHomePosts, shown } = await open();
  await loadHomeFeed();
  expect(homeFeed.get()).toMatchObject({ cursor: 'first', isLoading: false });
  await loadMoreHomePosts();
  await loadMoreHomePosts();
  expect(shown()).toBe('a b c d e');
  expect(sent.map(({ path }) => path)).toEqual(['/api/posts/feed?tab=foryou&limit=20', '/api/posts/feed?tab=foryou&limit=20&cursor=first']);
});

test('for a member the list takes their own order, and pages only from there', async () => {
  feed();
  const { homeFeed, loadHomeFeed, loadMoreHomePosts, shown } = await open('usr_ada');
  await loadHomeFeed();
  await loadMoreHomePosts();
  expect([shown(), homeFeed.get().cursor]).toEqual(['a b c', null]);
  await vi.advanceTimersByTimeAsync(350);
  expect([shown(), homeFeed.get().cursor]).toEqual(['c a', 'ranked']);
});

test.each([
  ['empty', { posts: [], nextCursor: null }],
  ['refused', refusal(500, 'INTERNAL')],
])('when their own order is %s, the first page and its cursor stay', async (_, ranked) => {
  feed({ ranked });
  const { homeFeed, loadHomeFeed, shown } = await open('usr_ada');
  await loadHomeFeed();
  await vi.advanceTimersByTimeAsync(350);
  expect([shown(), homeFeed.get().cursor]).toEqual(['a b c', 'first']);
});

test('a page that was asked for before a refresh neither joins the new list nor blocks it', async () => {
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

test('a failed refresh says why, keeps the list and lets paging go on', async () => {
  feed();
  const { homeFeed, loadHomeFeed, refreshHomeFeed, shown } = await open('usr_ada');
  await loadHomeFeed();
  feed({ first: refusal(503, 'DOWN', 'Back soon.') });
  await refreshHomeFeed();
  expect(shown()).toBe('a b c');
  expect(homeFeed.get()).toMatchObject({ error: 'Back soon.', cursor: 'first', isRefreshing: false });
});

test('another account starts from an empty list; the answer for the one before is dropped', async () => {
  const late = Promise.withResolvers<unknown>();
  feed({ first: late.promise });
  const { homeFeed, loadHomeFeed, setIdentity, shown } = await open('usr_ada');
  const load = loadHomeFeed();
  setIdentity('usr_bola', 'usr_bola');
  late.resolve(page('secret'));
  await load;
  expect([shown(), homeFeed.get().isLoading]).toEqual(['', true]);
});

test('an opened post stays on top of the load that follows, until another tab is shown', async () => {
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

test('a search without hits stops after five pages, a new one goes on', async () => {
  let pages = 0;
  fakeApi(() => {
    pages += 1;
    return page(`p${pages}`, `c${pages}`);
  });
  const { loadHomeFeed, loadMoreHomePosts, setSearchText } = await open();
  await loadHomeFeed();
  const readOn = async () => {
    for (let turn = 0; turn < 8; turn += 1) await loadMoreHomePosts();
    return pages;
  };
  setSearchText('kora');
  expect(await readOn()).toBe(1 + 5);
  setSearchText('drum');
  expect(await readOn()).toBe(1 + 5 + 5);
});

test('a view count that a card has learnt outlives every new list', async () => {
  feed();
  const { findPost, homeFeed, loadHomeFeed, patchPost, refreshHomeFeed } = await open('usr_ada');
  await loadHomeFeed();
  patchPost('a', { viewsCount: 64 });
  for (const replaceList of [() => vi.advanceTimersByTimeAsync(350), refreshHomeFeed, loadHomeFeed]) {
    await replaceList();
    expect(findPost(homeFeed.get().posts, 'a')?.viewsCount).toBe(64);
  }
});

test('a change of one post leaves every other record as it is', async () => {
  feed();
  const { homeFeed, loadHomeFeed, patchPost } = await open();
  await loadHomeFeed();
  const [a, b] = homeFeed.get().posts;
  patchPost('a', ({ likes }) => ({ likes: likes + 1 }));
  expect(homeFeed.get().posts[0]).toEqual({ ...a, likes: 1 });
  expect(homeFeed.get().posts[1]).toBe(b);
});
