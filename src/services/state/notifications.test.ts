import { beforeEach, expect, test, vi } from 'vitest';
import type { NotificationRecord } from '#/shared/wire/notifications.ts';
import { errorResponse, fakeApi, fakePage } from '../testing/fakePage.ts';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

const record = (id: string, more: Partial<NotificationRecord> = {}): NotificationRecord => ({
  id,
  type: 'comment',
  text: 'Obi commented on your post.',
  targetType: 'post',
  targetId: 'post_1',
  commentId: null,
  mediaThumbnail: null,
  isRead: false,
  createdAt: Date.now(),
  actor: { id: 'usr_2', username: 'obi', name: 'Obi', avatar: '', isVerified: false },
  postId: 'post_1',
  isReel: false,
  ...more,
});

beforeEach(() => {
  vi.resetModules();
  vi.useRealTimers();
});

async function load() {
  fakePage();
  const { apiClient } = await import('../api/apiClient.ts');
  const { setIdentity } = await import('../accountScope.ts');
  const signIn = (id: string) => {
    apiClient.setToken(id);
    setIdentity(id, '');
  };
  signIn('usr_1');
  const service = { ...(await import('./notifications.ts')), ...(await import('./notificationActions.ts')) };
  const ids = () => service.getNotificationList().map(({ id }) => id);
  return { ...service, ids, signIn };
}

test('converts a record to a list item, also without an actor', async () => {
  const { toNotificationItem } = await load();
  const now = Date.now();
  expect(toNotificationItem(record('a', { createdAt: now - 48 * HOUR + 1 }), now)).toMatchObject({
    actorUsername: 'obi',
    actorAvatar: '/kelumi-logo.png',
    time: '1d',
    section: 'featured',
    creatorObj: { id: 'usr_2', username: 'obi', avatar: '/kelumi-logo.png', followers: '0' },
  });
  const orphan = toNotificationItem(record('b', { actor: null, createdAt: now - 48 * HOUR }), now);
  expect(orphan).toMatchObject({ actorId: '', actorName: 'Kelumi', actorUsername: 'kelumi', time: '2d', section: 'earlier' });
  expect(orphan.creatorObj).toBeUndefined();
});

test('restores a cleared list if the request fails', async () => {
  const { refreshNotificationList, clearNotificationList, ids } = await load();
  let fails = true;
  fakeApi(({ method }) => {
    if (method === 'GET') return [record('a'), record('b')];
    return fails ? errorResponse(500, 'SERVER_ERROR', 'Not now.') : {};
  });
  await refreshNotificationList();
  const clearing = clearNotificationList();
  expect(ids()).toEqual([]);
  expect([await clearing, ids()]).toEqual([false, ['a', 'b']]);
  const { toasts } = await import('../lib/notify.ts');
  expect(toasts.get().list).toMatchObject([{ text: 'Not now.', kind: 'error' }]);

  fails = false;
  const [, done] = await Promise.all([refreshNotificationList(), clearNotificationList()]);
  expect([done, ids()]).toEqual([true, []]);
});

test('a refresh during a slow clear does not bring the list back', async () => {
  const { refreshNotificationList, clearNotificationList, ids } = await load();
  const cleared = Promise.withResolvers<object>();
  fakeApi(({ method }) => (method === 'GET' ? [record('a')] : cleared.promise));
  await refreshNotificationList();
  const clearing = clearNotificationList();
  await refreshNotificationList();
  expect(ids()).toEqual([]);
  cleared.resolve({});
  await clearing;
  await refreshNotificationList();
  expect(ids()).toEqual(['a']);
});

test("a failed refresh keeps the list, and a previous account's response is dropped", async () => {
  const { refreshNotificationList, ids, signIn } = await load();
  let respond: () => unknown = () => [record('a')];
  fakeApi(() => respond());
  await refreshNotificationList();
  respond = () => errorResponse(500, 'SERVER_ERROR');
  expect([await refreshNotificationList(), ids()]).toEqual([false, ['a']]);
  respond = () => [record('b')];
  const late = refreshNotificationList();
  signIn('usr_3');
  await late;
  expect(ids()).toEqual([]);
});

test('the badges poll for the signed-in user, keep their counts without a network, and fetch the list when the count has changed', async () => {
  vi.useFakeTimers();
  const { ids, signIn, markNotificationListRead } = await load();
  vi.stubGlobal(
    'WebSocket',
    class extends EventTarget {
      close() {}
    },
  );
  const unread = { messages: 2, notifications: 150 };
  let isOffline = false;
  const sent = fakeApi(({ method, path }) => {
    if (isOffline) throw new TypeError('Failed to fetch');
    if (method === 'POST') return { ticket: 't' };
    if (path === '/api/messages/unread-count') return { count: unread.messages };
    if (path === '/api/notifications/unread-count') return { count: unread.notifications };
    return Array.from({ length: Math.min(100, unread.notifications) }, (_, index) => record(`n${index}`));
  });
  const takeRequests = () => sent.splice(0).map(({ path }) => path);
  const { unreadCounts, watchUnreadCounts } = await import('./unreadCounts.ts');
  watchUnreadCounts();
  await vi.advanceTimersByTimeAsync(10);
  await vi.dynamicImportSettled();
  expect(unreadCounts.get()).toEqual({ messages: 2, notifications: 150 });
  takeRequests();
  await vi.advanceTimersByTimeAsync(3000);
  expect(takeRequests()).toEqual(['/api/notifications/unread-count']);

  Object.assign(unread, { messages: 3, notifications: 1 });
  // The first event starts a request; the other two are merged into one follow-up.
  for (let times = 0; times < 3; times += 1) window.dispatchEvent(new Event('storage'));
  takeRequests();
  await vi.advanceTimersByTimeAsync(3000);
  expect(takeRequests()).toEqual(['/api/messages/unread-count', '/api/notifications/unread-count', '/api/notifications?limit=100']);
  expect([unreadCounts.get(), ids()]).toEqual([{ messages: 3, notifications: 1 }, ['n0']]);
  await vi.advanceTimersByTimeAsync(3000);
  expect(takeRequests()).toEqual(['/api/notifications/unread-count']);

  isOffline = true;
  await vi.advanceTimersByTimeAsync(30_000);
  expect(unreadCounts.get()).toEqual({ messages: 3, notifications: 1 });
  isOffline = false;
  await markNotificationListRead();
  expect(unreadCounts.get().notifications).toBe(0);

  signIn('');
  expect(unreadCounts.get()).toEqual({ messages: 0, notifications: 0 });
  takeRequests();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(takeRequests()).toEqual([]);
});
