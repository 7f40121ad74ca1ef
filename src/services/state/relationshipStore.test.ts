// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeApi } from '../testing/fakePage.ts';

beforeEach(() => {
  vi.resetModules();
  localStorage.clear();
});

const KEY = 'kelumi_user_relationships_v1';
const entries = (...ids: string[]) => ids.map((id) => ({ id }));

/** Loads the store with `stored` in localStorage and an API that returns `following` as the follow list. */
async function load(following: unknown = [], stored: object = {}) {
  localStorage.setItem(KEY, JSON.stringify(stored));
  const { apiClient } = await import('../api/apiClient.ts');
  const { setIdentity } = await import('../accountScope.ts');
  const { relationshipStore: store } = await import('./relationshipStore.ts');
  const { toasts } = await import('../lib/notify.ts');
  const { actionNotices } = await import('./actionNotices.ts');
  const responses = new Map<string, () => unknown>();
  const sent = fakeApi(({ method, path }) => {
    if (path.includes('/me/following')) return typeof following === 'function' ? following(path) : following;
    return responses.get(`${method} ${path}`)?.() ?? { success: true };
  });
  const signIn = (id: string) => {
    apiClient.setToken(id && `token of ${id}`);
    setIdentity(id, '');
  };
  const changes = () => sent.filter(({ path }) => /(follow|mute|block)$/.test(path)).map(({ method, path }) => `${method} ${path}`);
  const toastTexts = () => [actionNotices.get().current?.message, ...toasts.get().list.map(({ text }) => text)].filter(Boolean);
  return { store, responses, sent, signIn, changes, toastTexts };
}

/** The current account's list, as stored on this device. */
const stored = (list: 'following' | 'muted' | 'blocked'): string[] => JSON.parse(localStorage.getItem(KEY) || '{}')[list] ?? [];

test("a rejected follow rolls back only that follow and shows the server's message", async () => {
  const { store, responses, signIn, toastTexts } = await load();
  signIn('ada');
  responses.set('POST /api/social/usr_1/follow', () => errorResponse(403, 'RELATIONSHIP_RESTRICTED', 'You cannot follow this account.'));
  expect(store.toggleFollow('@USR_1 ', 'Obi')).toBe(true);
  expect(toastTexts()).toEqual(['You are now following Obi.']);
  store.toggleFollow('usr_2', 'Zik');
  expect(stored('following')).toEqual(['usr_1', 'usr_2']);
  await vi.waitFor(() => expect(stored('following')).toEqual(['usr_2']));
  expect(toastTexts()).toEqual(['You are now following Zik.', 'You cannot follow this account.']);
});

test('a network error shows the fallback message', async () => {
  const { store, responses, signIn, toastTexts } = await load();
  signIn('ada');
  responses.set('POST /api/social/usr_1/follow', () => Promise.reject(new TypeError('Failed to fetch')));
  store.toggleFollow('usr_1');
  await vi.waitFor(() => expect(toastTexts()).toEqual(['Could not follow this account.']));
});

test('rapid toggles are sent in order, skipping redundant requests', async () => {
  const { store, signIn, changes } = await load();
  signIn('ada');
  for (let tap = 0; tap < 4; tap += 1) store.toggleFollow('usr_1');
  await vi.waitFor(() => expect(changes()).toEqual(['POST /api/social/usr_1/follow', 'DELETE /api/social/usr_1/follow']));
  expect(store.isFollowing('usr_1')).toBe(false);
});

test('a rejected block restores the follow', async () => {
  const { store, responses, signIn, toastTexts } = await load(entries('usr_1'));
  signIn('ada');
  await vi.waitFor(() => expect(store.isFollowing('usr_1')).toBe(true));
  responses.set('POST /api/social/usr_1/block', () => errorResponse(500, 'SERVER_ERROR', 'Try later.'));
  const blocked = store.block('usr_1');
  expect([store.isFollowing('usr_1'), store.canShowInFeed('usr_1')]).toEqual([false, false]);
  expect([await blocked, store.isFollowing('usr_1'), stored('blocked').includes('usr_1')]).toEqual([false, true, false]);
  expect(toastTexts()).toEqual(['Try later.']);
});

test('loads all pages of follows once, and keeps toggles made meanwhile', async () => {
  const full = Array.from({ length: 100 }, (_, index) => `usr_${index}`);
  const { store, sent, signIn } = await load((path: string) => (path.endsWith('offset=0') ? entries(...full) : entries('usr_old')));
  signIn('ada');
  store.toggleFollow('usr_new');
  await vi.waitFor(() => expect(store.isFollowing('usr_old')).toBe(true));
  expect(stored('following')).toHaveLength(102);
  expect(store.isFollowing('usr_new')).toBe(true);
  expect(sent.filter(({ path }) => path.includes('/me/following'))).toHaveLength(2);
});

test('drops pages that arrive after an account change', async () => {
  const full = entries(...Array.from({ length: 100 }, (_, index) => `usr_${index}`));
  const [first, second] = [Promise.withResolvers(), Promise.withResolvers()];
  const pages = [first.promise, second.promise];
  const { sent, signIn } = await load(() => pages.shift() ?? entries('usr_own'));
  signIn('ada');
  signIn('obi');
  first.resolve(full);
  second.resolve(entries('usr_of_obi'));
  await vi.waitFor(() => expect(stored('following')).toEqual(['usr_of_obi']));
  signIn('ada');
  await vi.waitFor(() => expect(stored('following')).toEqual(['usr_own']));
  expect(sent.filter(({ path }) => path.endsWith('offset=100'))).toEqual([]);
});

test('mutes are stored per account', async () => {
  const { store, signIn } = await load([], { muted: ['usr_9'], blockedByOthers: ['usr_8'] });
  signIn('ada');
  expect(['usr_9', 'usr_8', ''].map(store.canShowInFeed)).toEqual([false, false, true]);
  signIn('obi');
  expect(stored('muted')).toEqual([]);
  store.mute('usr_5');
  signIn('');
  expect(stored('muted')).toEqual([]);
  signIn('ada');
  expect(stored('muted')).toEqual(['usr_9']);
  signIn('obi');
  expect(stored('muted')).toEqual(['usr_5']);
});

test('a guest who follows or blocks is asked to sign in, and can go on reading', async () => {
  const { store, sent, signIn, toastTexts } = await load();
  const { onboarding } = await import('./onboarding.ts');
  signIn('');
  expect([store.toggleFollow('usr_1'), toastTexts()]).toEqual([false, ['Sign in to follow people.']]);
  expect([await store.block('usr_1'), toastTexts()]).toEqual([false, ['Sign in to block people.']]);
  expect([stored('blocked').includes('usr_1'), sent, onboarding.get().isSheetOpen]).toEqual([false, [], false]);
});

test('a block is announced and resolves only once the server has it', async () => {
  const { store, responses, signIn, toastTexts } = await load();
  signIn('ada');
  const response = Promise.withResolvers();
  responses.set('POST /api/social/usr_1/block', () => response.promise);
  const blocked = store.block('usr_1', 'Obi');
  expect([stored('blocked').includes('usr_1'), toastTexts()]).toEqual([true, []]);
  response.resolve({ success: true });
  expect([await blocked, toastTexts()]).toEqual([true, ['You have blocked Obi.']]);
});

test("after an expired session, a guest does not see the previous account's lists", async () => {
  const { store, signIn } = await load();
  signIn('ada');
  store.mute('usr_9');
  vi.resetModules();
  const later = await load([], JSON.parse(localStorage.getItem(KEY) ?? ''));
  later.signIn('');
  expect(stored('muted')).toEqual([]);
  later.signIn('ada');
  expect(stored('muted')).toEqual(['usr_9']);
});
