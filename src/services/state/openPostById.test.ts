import { beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from '../testing/fakePage.ts';

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetModules();
  fakePage();
});

async function load() {
  const { openPostById } = await import('./openPostById.ts');
  const { homeFeed } = await import('./homeFeed.ts');
  const { navigation, openTab } = await import('./navigation.ts');
  const { overlays } = await import('./overlays.ts');
  const { toasts } = await import('../lib/notify.ts');
  return { openPostById, homeFeed, navigation, openTab, overlays, toasts };
}

test('a post that is not in the feed is fetched, and its comment is opened', async () => {
  const sent = fakeApi(() => ({ id: 'post_old', post: { id: 'post_old', caption: 'Then' } }));
  const { openPostById, homeFeed, overlays } = await load();
  await openPostById('post_old', { commentId: 'cmt_1' });
  expect(sent.map(({ path }) => path)).toEqual(['/api/posts/post_old']);
  expect(homeFeed.get().posts.map(({ id }) => id)).toEqual(['post_old']);
  expect(overlays.get()).toMatchObject({ commentsPost: { id: 'post_old' }, highlightedCommentId: 'cmt_1' });
});

test('a post that is already in the feed gets the like that its notification is about', async () => {
  fakeApi(({ path }) => (path.endsWith('/engagement') ? { likes: 1, commentsCount: 2 } : { post: { id: 'post_new' } }));
  const { openPostById, homeFeed } = await load();
  await openPostById('post_new');
  expect(homeFeed.get().posts).toMatchObject([{ likes: 0, commentsCount: 0 }]);
  await openPostById('post_new');
  await vi.waitFor(() => expect(homeFeed.get().posts).toMatchObject([{ likes: 1, commentsCount: 2 }]));
});

test('a reel opens on the Reels tab and stays there for Back, even if it is not on the first page', async () => {
  const reel = (id = '') => ({ id, postType: 'reel', creator: { id: 'usr_ada' }, mediaUrls: ['/clip.mp4'] });
  fakeApi(({ path }) => (path.startsWith('/api/reels') ? { reels: [reel('reel_new')] } : { post: reel(path.split('/').at(-1)) }));
  const { openPostById, navigation, openTab } = await load();
  const { setReelFinder } = await import('./navigation.ts');
  const { loadReels, reels } = await import('./reels.ts');
  await openPostById('reel_1');
  expect(navigation.get()).toMatchObject({ tab: 'reels', initialReel: { id: 'reel_1' } });
  await loadReels(() => []);
  expect(reels.get().reels.map(({ id }) => id)).toEqual(['reel_1', 'reel_new']);
  setReelFinder(() => ({ id: 'reel_1' }));
  openTab('profile');
  await openPostById('reel_2');
  await loadReels(() => []);
  expect(reels.get().reels.map(({ id }) => id)).toEqual(['reel_2', 'reel_1', 'reel_new']);
  openTab('profile');
  await openPostById('reel_1');
  expect(reels.get().reels.map(({ id }) => id)).toEqual(['reel_2', 'reel_1', 'reel_new']);
});

test('a reel loads without showing Home, and does not pull back a user who has moved on', async () => {
  fakeApi(() => ({ post: { id: 'reel_1', postType: 'reel', creator: { id: 'usr_ada' }, mediaUrls: ['/clip.mp4'] } }));
  const { openPostById, navigation, openTab } = await load();
  openTab('profile');
  const opening = openPostById('reel_1');
  expect(navigation.get().tab).toBe('profile');
  openTab('growth');
  await opening;
  expect(navigation.get().tab).toBe('growth');
});

test.each([
  ['deleted', errorResponse(404, 'NOT_FOUND'), 'This post is no longer available.'],
  ['hidden', { id: 'post_gone' }, 'This post could not be opened.'],
])('a %s post leads to Home with an error toast', async (_, response, text) => {
  fakeApi(() => response);
  const { openPostById, navigation, toasts } = await load();
  navigation.set({ tab: 'growth' });
  await openPostById('post_gone');
  expect(navigation.get().tab).toBe('home');
  expect(toasts.get().list).toMatchObject([{ text, kind: 'error' }]);
});
