import { expect, test, vi } from 'vitest';
import { errorResponse, fakeApi, fakePage } from '../testing/fakePage.ts';

test('a link opens its post once, again after a failure, and again when a guest signs in on the profile tab', async () => {
  const { window } = fakePage('https://kelumi.test/?post=post_1&growth=1');
  const replaceState = (_state: unknown, _title: string, url: string) => {
    window.location.href = new URL(url, window.location.href).href;
  };
  vi.stubGlobal('history', Object.assign(window, { history: { replaceState } }).history);
  vi.stubGlobal('scrollTo', () => {});
  let isOnline = false;
  fakeApi(() => (isOnline ? { post: { id: 'post_1' } } : errorResponse(503, 'UNAVAILABLE')));
  const { setIdentity } = await import('../accountScope.ts');
  const { openLinkedPost } = await import('./appLinks.ts');
  const { homeFeed } = await import('./homeFeed.ts');
  const { openTab } = await import('./navigation.ts');
  const pinned = () => homeFeed.get().pinned?.id;
  setIdentity(null, null);

  await openLinkedPost();
  expect([pinned(), window.location.search]).toEqual([undefined, '?post=post_1&growth=1']);
  isOnline = true;
  await openLinkedPost();
  expect([pinned(), window.location.search]).toEqual(['post_1', '?growth=1']);
  openTab('profile');
  setIdentity('usr_ada', 'usr_ada');
  expect(pinned()).toBeUndefined();
  await vi.waitFor(() => expect(pinned()).toBe('post_1'));
});
