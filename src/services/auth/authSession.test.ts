import { expect, test, vi } from 'vitest';
import { ada, lostConnection, obi, openPage } from '../testing/authPage.ts';
import { refusal } from '../testing/fakePage.ts';

const both = { usr_ada: 'ada-token', usr_obi: 'obi-token' };
const sessionsKey = 'kelumi_authenticated_account_sessions_v1';
const stored = { kelumi_token: 'ada-token', [sessionsKey]: JSON.stringify(both) };

test('a switch changes token, user and active account at once, and only when the server agrees', async () => {
  const { authService, accountManager, stored: browser, sent } = await openPage({ stored });
  const { identityKey, onAccountChange } = await import('../accountScope.ts');
  await authService.init();
  const seen: unknown[] = [];
  onAccountChange(() => seen.push('reset'));
  authService.subscribe(() => seen.push([identityKey(), authService.getToken()]));

  const switching = authService.switchToStoredAccount(obi.id);
  expect(browser.get('kelumi_token')).toBe('ada-token');
  expect(await switching).toBe(true);
  expect(sent.at(-1)?.headers.get('Authorization')).toBe('Bearer obi-token');
  expect(seen).toEqual(['reset', ['usr_obi:usr_obi', 'obi-token']]);
  expect(accountManager.getActiveAccount().name).toBe('Obi');
  expect(authService.getAuthState().pendingNativeOnboarding).toBe(true);
});

test.each([
  ['a session of somebody else', () => ({ authenticated: true, user: ada }), false],
  ['a dead session', () => ({ authenticated: false, user: null }), false],
  ['a failing server', () => refusal(500, 'X'), true],
  ['no connection', lostConnection, true],
])('a switch refused by %s leaves everything as it was', async (_name, answer, isKept) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { authService, stored: browser } = await openPage({ stored, answers: { 'GET /api/auth/me': answer } });
  expect(await authService.switchToStoredAccount(obi.id)).toBe(false);
  expect(browser.get('kelumi_token')).toBe('ada-token');
  expect(JSON.parse(browser.get(sessionsKey) ?? '')).toEqual(isKept ? both : { usr_ada: 'ada-token' });
});

test('signing out needs no connection and ends the session that was in use', async () => {
  const {
    authService,
    accountManager,
    stored: browser,
    sent,
  } = await openPage({ stored, answers: { 'POST /api/auth/logout': lostConnection } });
  await authService.init();
  await authService.logout();
  expect(sent.at(-1)?.headers.get('Authorization')).toBe('Bearer ada-token');
  expect(authService.getAuthState()).toMatchObject({ status: 'unauthenticated', user: null });
  expect(browser.has('kelumi_token')).toBe(false);
  expect(JSON.parse(browser.get(sessionsKey) ?? '')).toEqual({ usr_obi: 'obi-token' });
  expect([accountManager.getActiveAccount().id, accountManager.getAccounts().map(({ id }) => id)]).toEqual(['', [ada.id]]);
});

test('a listener that throws keeps nobody else from hearing', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { authService } = await openPage();
  const heard = vi.fn();
  authService.subscribe(() => {
    throw new Error('broken');
  });
  authService.subscribe(heard);
  const stop = authService.subscribe(heard);
  await authService.init();
  expect(heard).toHaveBeenCalledTimes(2);
  expect(log).toHaveBeenCalledWith('AuthService listener error:', expect.any(Error));
  stop();
  await authService.init();
  expect(heard).toHaveBeenCalledTimes(2);
});
