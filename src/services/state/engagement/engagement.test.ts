/*
 * Runs the like, bookmark and view actions against a fake page and a fake API. Each test loads
 * fresh copies of the modules, then checks the stores, the device's storage, the toasts or the
 * requests that `fakeApi` recorded. Signing in is done with `setIdentity`; until a test calls it,
 * the user is a guest.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from '../../testing/fakePage.ts';
import { post } from '../../testing/posts.ts';

vi.mock('../feedScroll.ts', () => ({ scrollToCard: () => {}, resetPlace: () => {} }));

let page: ReturnType<typeof fakePage>;

beforeEach(() => {
  // The modules keep state at top level, such as the pending like, so a cached copy would carry it
  // from one test into the next.
  vi.resetModules();
  page = fakePage();
});

async function load() {
  const scope = await import('../../accountScope.ts');
  const { toasts } = await import('../../lib/notify.ts');
  return {
    ...scope,
    ...(await import('../engagement.ts')),
    ...(await import('../homeFeed.ts')),
    ...(await import('../onboarding.ts')),
    ...(await import('./likes.ts')),
    ...(await import('./bookmarks.ts')),
    ...(await import('./viewRecorder.ts')),
    shownToasts: () => toasts.get().list.map(({ text, kind }) => `${kind}: ${text}`),
  };
}

/** Stubs the liked and saved lists; `engaged` responds to every other request. */
const server = (liked: string[] = [], saved: string[] = [], engaged: () => unknown = () => ({ viewsCount: 7 })) =>
  fakeApi(({ path }) => {
    if (path.startsWith('/api/posts/liked')) return { posts: liked.map((id) => post(id)) };
    if (path.startsWith('/api/posts/bookmarks')) return { posts: saved.map((id) => post(id)) };
    return engaged();
  });

/**
 * Reduces the engagement requests to pairs of post id and body. In `/api/posts/a/engagement` the
 * split puts an empty string at index 0, so index 3 is `a`.
 */
const actions = (sent: ReturnType<typeof fakeApi>) =>
  sent.filter(({ method, path }) => method === 'POST' && path.endsWith('/engagement')).map(({ path, body }) => [path.split('/')[3], body]);

/** Loads the app again after `ms`. */
async function reload(ms: number) {
  // Keeps the fake page, so only what was written to its storage outlives the reset. Needs the
  // faked clock that the calling test sets up.
  vi.setSystemTime(Date.now() + ms);
  vi.resetModules();
  return load();
}

type App = Awaited<ReturnType<typeof load>>;

function closeSheet(guest: App): App {
  expect(guest.closeOnboarding()).toBe(true);
  return guest;
}

function signInElsewhere(guest: App): App {
  // `likedIds.ts` listens for a change of this key and drops the pending like; a plain event has
  // no `key`, so it is assigned.
  page.window.dispatchEvent(Object.assign(new Event('storage'), { key: 'kelumi_token' }));
  return guest;
}

// The limit is 600,000 ms: the reload after 60,000 ms is within it, the one after 601,000 ms is
// not.
test.each<[string, (guest: App) => App | Promise<App>, boolean]>([
  ['is sent after sign-up', (guest) => guest, true],
  ['survives a reload', () => reload(60_000), true],
  ['ends after ten minutes', () => reload(601_000), false],
  ['ends when they close the sheet', closeSheet, false],
  ['ends when somebody signs in in another tab', signInElsewhere, false],
])("a guest's last like %s", async (_name, proceed, isSent) => {
  onTestFinished(() => void vi.useRealTimers());
  vi.useFakeTimers({ toFake: ['Date'] });
  const sent = server(['b']);
  const guest = await load();
  guest.toggleLike('a', true);
  // This like replaces the first, since a single pending like is kept; that is why `b` alone is
  // expected below.
  guest.toggleLike('b');
  expect([guest.onboarding.get().isSheetOpen, guest.engagement.get().likedIds.size]).toEqual([true, 0]);

  const { applyPendingLikeAfterSignUp, setIdentity } = await proceed(guest);
  setIdentity('usr_ada', 'usr_ada');
  applyPendingLikeAfterSignUp();
  // The second call finds nothing left to take, so the like must not be sent twice.
  applyPendingLikeAfterSignUp();
  // Views go to the same path, so they are filtered out.
  const likes = () => actions(sent).filter(([, body]) => (body as { action: string }).action === 'like');
  expect(likes()).toEqual(isSent ? [['b', { action: 'like', liked: true }]] : []);
});

test('toggleLike updates the lists once and sends no like itself', async () => {
  const sent = server(['old']);
  const { engagement, homeFeed, putPostFirst, setIdentity, toggleLike } = await load();
  setIdentity('usr_ada', 'usr_ada');
  await vi.waitFor(() => expect([...engagement.get().likedIds]).toEqual(['old']));
  putPostFirst(post('a', { likes: 0 }));
  const shown = () => [homeFeed.get().posts[0]?.likes, homeFeed.get().posts[0]?.isLikedByMe];

  toggleLike('a', true);
  // The state is already as wanted, so the change is 0 and the count stays at 1.
  toggleLike('a', true);
  expect(shown()).toEqual([1, true]);
  expect(JSON.parse(page.stored.get('kelumi_liked_post_ids') ?? '')).toEqual(['old', 'a']);
  toggleLike('a', false);
  // The post says liked while the liked ids do not hold it. The post's own flag wins, so omitting
  // `wanted` unlikes it, and the count is held at 0 instead of -1.
  putPostFirst(post('a', { likes: 0, isLikedByMe: true }));
  toggleLike('a');
  expect(shown()).toEqual([0, false]);
  expect(actions(sent).filter(([, body]) => (body as { action: string }).action === 'like')).toEqual([]);
  expect(sent.filter(({ path }) => path.startsWith('/api/posts/liked'))).toHaveLength(1);
});

test('likes and bookmarks that change while their lists load are kept, and nothing is loaded again', async () => {
  const sent = server(['old', 'b'], ['s']);
  const { engagement, loadLikedPosts, loadSavedPosts, markBookmarked, markLiked, setIdentity } = await load();
  setIdentity('usr_ada', 'usr_ada');
  await vi.waitFor(() => expect(engagement.get().savedPosts).toHaveLength(1));
  const loads = [loadLikedPosts(), loadSavedPosts()];
  // These changes fall between request and response. The response still lists `old` and lacks
  // `new`, so taking it as it stands would undo both.
  markLiked('new', true);
  markLiked('old', false);
  markBookmarked('new', true);
  await Promise.all(loads);
  expect([engagement.get().likedIds, engagement.get().bookmarkedIds]).toEqual([new Set(['b', 'new']), new Set(['s', 'new'])]);
  expect(sent).toHaveLength(4);
});

test("one account's likes and bookmarks are never shown to the next", async () => {
  server(['a'], ['s']);
  const { engagement, setIdentity } = await load();
  setIdentity('usr_ada', 'usr_ada');
  await vi.waitFor(() => expect(engagement.get().savedPosts).toHaveLength(1));
  // With no network, the state expected below can come only from the device: nothing for the new
  // account, the stored likes for the first.
  fakeApi(() => Promise.reject(new Error('No network.')));
  setIdentity('usr_bola', 'usr_bola');
  expect(engagement.get()).toEqual({ likedIds: new Set(), bookmarkedIds: new Set(), savedPosts: [], likedPosts: [] });
  setIdentity('usr_ada', 'usr_ada');
  expect([...engagement.get().likedIds]).toEqual(['a']);
});

test('a rejected bookmark is rolled back with a toast; guests cannot bookmark', async () => {
  server([], ['s'], () => errorResponse(409, 'FULL', 'No room for more.'));
  const { engagement, shownToasts, setIdentity, toggleBookmark } = await load();
  await toggleBookmark('a');
  expect(engagement.get().bookmarkedIds.size).toBe(0);

  setIdentity('usr_ada', 'usr_ada');
  await vi.waitFor(() => expect(engagement.get().bookmarkedIds.size).toBe(1));
  const saving = toggleBookmark('a');
  // Checked before the request settles, so this sees the optimistic state.
  expect([...engagement.get().bookmarkedIds]).toEqual(['s', 'a']);
  await saving;
  expect([...engagement.get().bookmarkedIds]).toEqual(['s']);
  expect(shownToasts()).toEqual(['error: No room for more.']);
});

test('a quote, which the server does not know, says why it cannot be bookmarked', async () => {
  server([], [], () => errorResponse(404, 'NOT_FOUND', 'Post not found.'));
  const { shownToasts, setIdentity, toggleBookmark } = await load();
  setIdentity('usr_ada', 'usr_ada');
  await toggleBookmark('quote_1');
  expect(shownToasts()).toEqual([expect.stringMatching(/^error: Only you see this post/)]);
});

test("a bookmark rejected after an account switch leaves the next account's bookmarks alone", async () => {
  const late = Promise.withResolvers<unknown>();
  server([], ['a'], () => late.promise);
  const { engagement, setIdentity, toggleBookmark } = await load();
  setIdentity('usr_ada', 'usr_ada');
  // The first account's list has not loaded yet, so this counts as adding `a`, and its rollback
  // would remove `a`. The next account has saved the same id, which makes a stray rollback
  // visible.
  const toggled = toggleBookmark('a');
  setIdentity('usr_obi', 'usr_obi');
  await vi.waitFor(() => expect([...engagement.get().bookmarkedIds]).toEqual(['a']));
  late.resolve(errorResponse(403, 'FORBIDDEN'));
  await toggled;
  expect([...engagement.get().bookmarkedIds]).toEqual(['a']);
});

test('a view is sent once, the count never falls, and the fifth view prompts a guest once', async () => {
  const sent = server();
  const { homeFeed, onboarding, putPostFirst, recordView, refreshViews } = await load();
  putPostFirst(post('a', { viewsCount: 3 }));
  recordView('a', 'amara', 'Music');
  recordView('a');
  // Neither a repeat nor a local repost sends a view or counts towards the five; `a`, `b`, `c` and
  // `d` make four.
  recordView('repost_1');
  await vi.waitFor(() => expect(homeFeed.get().posts[0]?.viewsCount).toBe(7));
  expect(actions(sent)).toEqual([['a', { action: 'view', viewSessionId: expect.stringMatching(/^guest-view-\w+$/) }]]);
  server([], [], () => ({ viewsCount: 5 }));
  await refreshViews('a');
  expect(homeFeed.get().posts[0]?.viewsCount).toBe(7);

  for (const id of ['b', 'c', 'd']) recordView(id);
  expect(onboarding.get().isSheetOpen).toBe(false);
  recordView('e');
  expect(onboarding.get().isSheetOpen).toBe(true);
  // With the sheet closed by hand, a sixth view must not reopen it.
  onboarding.set({ isSheetOpen: false });
  recordView('f');
  expect(onboarding.get().isSheetOpen).toBe(false);
});
