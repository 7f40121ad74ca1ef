import { expect, test, vi } from 'vitest';
import { fakePage } from '../testing/fakePage.ts';
import { withRetries } from './withRetries.ts';

test('while offline, a retry waits for the network', async () => {
  vi.useFakeTimers();
  const { window } = fakePage();
  vi.stubGlobal('navigator', { onLine: false });
  const run = vi.fn(async () => 'stored').mockRejectedValueOnce(new Error('Connection lost.'));
  const result = withRetries({ attempts: 2, firstDelayMs: 1000, maxDelayMs: 1000 }, run);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(run).toHaveBeenCalledTimes(1);
  window.dispatchEvent(new Event('online'));
  expect(await result).toBe('stored');
});
