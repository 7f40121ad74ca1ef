/*
 * Runs the session helpers against a fake server whose list shrinks as sessions are revoked, and
 * checks how user agents are named.
 */
import { expect, test } from 'vitest';
import { errorResponse, fakeApi, fakePage } from '#/services/testing/fakePage.ts';

fakePage();
/**
 * Imported dynamically because static imports are hoisted and would load the module before
 * `fakePage()` has run.
 */
const { deviceName, terminateOtherSessions } = await import('./sessions.ts');

/** A server with the current session and `count` others, which refuses to revoke `stuckId`. */
function serveSessions(count: number, stuckId?: string) {
  // A `Set` keeps insertion order, so `current` comes first and is in each list of 100.
  const ids = new Set(['current', ...Array.from({ length: count }, (_, index) => `other_${index}`)]);
  fakeApi(({ method, path }) => {
    if (method === 'GET') return { sessions: [...ids].slice(0, 100).map((id) => ({ id, current: id === 'current' })) };
    const id = path.split('/').at(-1) ?? '';
    return id === stuckId ? errorResponse(503, 'BUSY', 'Try again later.') : { revoked: ids.delete(id) };
  });
  // The live set is returned, so a test can see which sessions are left.
  return ids;
}

test('ends more sessions than one list holds, and keeps the current one', async () => {
  // Each list holds `current` and up to 99 others, so 230 take three rounds: 99, 99 and 32.
  const ids = serveSessions(230);
  await terminateOtherSessions();
  expect([...ids]).toEqual(['current']);
});

test('a session that cannot be ended is a failure', async () => {
  serveSessions(3, 'other_1');
  await expect(terminateOtherSessions()).rejects.toThrow('Try again later.');
});

test.each([
  ['Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 Chrome/126.0 Mobile Safari/537.36', 'Chrome on Android'],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X) Version/17.5 Safari/604.1', 'Safari on iPhone'],
  [null, 'Unknown device'],
])('%s is named %s', (userAgent, name) => expect(deviceName(userAgent)).toBe(name));
