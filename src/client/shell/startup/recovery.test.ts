/*
 * Tests the automatic reload after a failed chunk load and the manual clean reload, each on a good
 * and a dead network. A fake page records every cleanup and navigation step in one list, which the
 * tests compare.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeApi, fakePage } from '#/services/testing/fakePage.ts';
import { recoverFromFailedLoads, reloadClean } from './recovery.ts';

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function open(network: 'good' | 'dead') {
  const done: string[] = [];
  const caches = { keys: async () => ['kept'], delete: async () => done.push('cache deleted') };
  const location = {
    href: 'https://kelumi.test/?post=1',
    reload: () => done.push('reloaded'),
    replace: ({ searchParams }: URL) => done.push(`opened with ${[...searchParams.keys()]}`),
  };
  // The fakes must be in place before recoverFromFailedLoads, which registers its listener and
  // starts its timer at once.
  const { window } = fakePage();
  Object.assign(window, { caches, location });
  const getRegistrations = async () => [{ unregister: async () => done.push('worker removed') }];
  vi.stubGlobal('caches', caches);
  vi.stubGlobal('navigator', { serviceWorker: { getRegistrations } });
  fakeApi(() => (network === 'good' ? {} : Promise.reject(new TypeError('Failed to fetch'))));
  recoverFromFailedLoads();
  const failAfter = async (ms: number) => {
    vi.advanceTimersByTime(ms);
    window.dispatchEvent(new Event('vite:preloadError'));
    // Advancing by zero lets the promises inside the async listener settle.
    await vi.advanceTimersByTimeAsync(0);
  };
  return { done, failAfter };
}

test.each([
  ['good', ['cache deleted', 'reloaded']],
  ['dead', []],
] as const)('a failed chunk load on a %s network triggers %j, at most once in five seconds', async (network, once) => {
  // The failures come at 0, 2000 and 5000 ms. The second finds the flag still set; by the third
  // the timer has removed it, so the good network reloads twice.
  const { done, failAfter } = open(network);
  await failAfter(0);
  await failAfter(2000);
  // Sorted, because the reload does not wait for the caches.
  expect(done.toSorted()).toEqual(once);
  await failAfter(3000);
  expect(done).toHaveLength(once.length * 2);
});

test.each([
  ['good', ['worker removed', 'cache deleted']],
  ['dead', []],
] as const)('a clean reload on a %s network triggers %j', async (network, cleaned) => {
  const { done } = open(network);
  await reloadClean();
  expect(done).toEqual([...cleaned, 'opened with post,kelumi_recovery']);
});
