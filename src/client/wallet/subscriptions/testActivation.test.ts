/*
 * Runs a whole test activation against a fake server and compares the resulting message, whether
 * returned or thrown, with what that server confirmed. The helper turns a rejection into its text,
 * so success and failure go through one table. Each row changes one reply: the account read at the
 * start, the saved settings or the series of public lookups.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { fakeApi, fakePage } from '#/services/testing/fakePage.ts';

const music = { category: 'music', isActive: true };
const football = { category: 'football', isActive: false };

// The module registry is emptied so that the helper's dynamic imports load fresh modules and no
// signed-in identity carries over between tests.
beforeEach(() => {
  vi.resetModules();
  fakePage();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

/** Activates the music theme against a server that agrees, except where `replies` says otherwise. */
async function activate({ own = {}, saved = {}, lookups = [music] }: { own?: object; saved?: object; lookups?: object[] }) {
  const { activateTestAccess } = await import('./testActivation.ts');
  (await import('#/services/accountScope.ts')).setIdentity('usr_ada', 'usr_ada');
  // Copied because the handler takes replies off the front; the caller's array must stay whole.
  const pending = [...lookups];
  const sent = fakeApi(({ path }) => {
    if (path.includes('/public/')) return { settings: pending.shift() };
    return { userId: 'usr_ada', settings: music, ...(path.endsWith('/settings') ? saved : own) };
  });
  // Only setTimeout is faked and it advances by itself, so the retry waits cost no real time while
  // Date.now still reads the real clock.
  vi.useFakeTimers({ toFake: ['setTimeout'] }).setTimerTickMode('nextTimerAsync');
  onTestFinished(() => void vi.useRealTimers());
  const message = await activateTestAccess('music', 'weekly').catch((error: Error) => error.message);
  return { message, paths: sent.map(({ path }) => path) };
}

// In the fifth row the fourth lookup would match, but only three are made, so activation fails. In
// the sixth the third one matches.
test.each([
  [{ own: { userId: 'usr_zik' } }, 'session and Custom Like account do not match'],
  [{ saved: { userId: 'usr_zik' } }, 'account changed before Custom Like activation'],
  [{ saved: { settings: { ...music, isActive: false } } }, 'did not confirm an active Custom Like entitlement'],
  [{ saved: { settings: { ...football, isActive: true } } }, '(selected: music; server: football)'],
  [{ lookups: [football, football, football, music] }, 'active=no and theme=football; expected theme=music'],
  [{ lookups: [football, football, music] }, 'Your Music icon is now confirmed'],
])('reports what the server confirmed: %j', async (replies, expected) => {
  expect((await activate(replies)).message).toContain(expected);
});

test('a pass that is still active is not replaced by a test pass', async () => {
  const { message, paths } = await activate({ own: { subscription: { status: 'active', expiresAt: Number.MAX_SAFE_INTEGER } } });
  expect(message).toContain('Custom Like is active.');
  expect(paths).not.toContain('/api/subscriptions/test-entitlement');
});
