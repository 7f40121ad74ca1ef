import { beforeEach, expect, test, vi } from 'vitest';
import { fakeApi, fakePage } from '../testing/fakePage.ts';
import { ids } from '../testing/posts.ts';

vi.mock('./feedScroll.ts', () => ({ rememberPlace: () => [], resetPlace: () => {} }));
vi.mock('./warmVideos.ts', () => ({ warmVideos: () => {}, releasePreloads: () => {} }));

const reel = (id: string) => ({ id, creator: { id: 'amara', username: 'amara' }, videoUrl: `/${id}.mp4` });
const page = (names: string, nextCursor: string | null = null) => ({ reels: names.split(' ').map(reel), nextCursor });

beforeEach(() => {
  vi.resetModules();
  fakePage();
});

async function open() {
  const store = await import('./reels.ts');
  const { openReels, openTab } = await import('./navigation.ts');
  const { setIdentity } = await import('../accountScope.ts');
  return { ...store, openReels, openTab, setIdentity, shown: () => ids(store.reels.get().reels) };
}

test('the first reels are fetched once for each account', async () => {
  const sent = fakeApi(({ path }) => (path.startsWith('/api/reels') ? page('a b') : {}));
  const requestCount = () => sent.filter(({ path }) => path.startsWith('/api/reels')).length;
  const { prefetchInitialReels, setIdentity, shown } = await open();
  await Promise.all([prefetchInitialReels(), prefetchInitialReels()]);
  await prefetchInitialReels();
  expect([shown(), requestCount()]).toEqual(['a b', 1]);
  setIdentity('usr_ada', 'usr_ada');
  expect(shown()).toBe('');
  await prefetchInitialReels();
  expect(requestCount()).toBe(2);
});

test('the feed goes on after a request for its first page has failed', async () => {
  fakeApi(() => page('a b', 'next'));
  const { loadMoreReels, loadReels, openTab, prefetchInitialReels, shown } = await open();
  await prefetchInitialReels();
  openTab('reels');
  fakeApi(() => Promise.reject(new TypeError('Failed to fetch')));
  await loadReels(() => []);
  fakeApi(() => page('c d'));
  await loadMoreReels();
  expect(shown()).toBe('a b c d');
});

test('loading keeps the opened reel, and deleted reels do not come back', async () => {
  fakeApi(() => page('a b c', 'next'));
  const { deleteReel, loadMoreReels, loadReels, openReels, putReelFirst, reels, refreshReels, restoreReel, shown } = await open();
  putReelFirst({ ...reel('mine'), id: 'mine' } as never);
  openReels('mine');
  await loadReels(() => []);
  expect([shown(), reels.get().cursor]).toEqual(['mine a b c', 'next']);
  deleteReel('b');
  fakeApi(() => page('b c d'));
  await loadMoreReels();
  expect([shown(), reels.get().cursor]).toEqual(['mine a c d', null]);
  await refreshReels();
  expect(shown()).toBe('c d');
  restoreReel(reel('b') as never);
  expect(shown()).toBe('b c d');
});

test('a page requested before a refresh is discarded', async () => {
  fakeApi(() => page('a b', 'next'));
  const { loadMoreReels, openTab, loadReels, reels, refreshReels, shown } = await open();
  openTab('reels');
  await loadReels(() => []);
  const late = Promise.withResolvers<unknown>();
  fakeApi(({ path }) => (path.includes('cursor') ? late.promise : page('c d', 'fresh')));
  const more = loadMoreReels();
  await refreshReels();
  late.resolve(page('x', 'late'));
  await more;
  expect([shown(), reels.get().cursor, reels.get().isLoadingMore]).toEqual(['c d', 'fresh', false]);
});

test('a reader who returns far down the list keeps it, and the next page that brings something new', async () => {
  fakeApi(({ path }) => {
    if (path.includes('cursor=second')) return page('c d', 'third');
    return path.includes('cursor=third') ? page('e f') : page('b a', 'second');
  });
  const { loadReels, openTab, reels, shown } = await open();
  openTab('reels');
  reels.set({ reels: page('a b c d').reels as never });
  await loadReels(() => ['d']);
  expect(shown()).toBe('a b c d');
  await vi.waitFor(() => expect(shown()).toBe('a b c d e f'));
});
