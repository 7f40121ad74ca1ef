/*
 * Tests how sessions begin, change and end, using a simulated page with its own storage and server
 * handlers. Most tests store sessions for two users, run `init` and then compare three things: the
 * published state, the stored keys and the requests sent. The order of steps counts, because
 * several tests look at the state while a request is still open.
 */
import { expect, test, vi } from 'vitest';
import { ada, lostConnection, obi, openPage } from '../testing/authPage.ts';
import { errorResponse } from '../testing/fakePage.ts';

/**
 * Ada's token is also the current one in `stored`, so Obi is the account to switch to.
 */
const both = { usr_ada: 'ada-token', usr_obi: 'obi-token' };
const sessionsKey = 'kelumi_authenticated_account_sessions_v1';
const stored = { kelumi_token: 'ada-token', [sessionsKey]: JSON.stringify(both) };

test('switching accounts changes token, user and active account together, after the server confirms', async () => {
  const { authService, accountManager, stored: browser, sent } = await openPage({ stored });
  const { identityKey, onAccountChange } = await import('../accountScope.ts');
  await authService.init();
  const seen: unknown[] = [];
  onAccountChange(() => seen.push('reset'));
  // Records user and token together on each publish. A state published before its token would show
  // up as Obi's key with Ada's token.
  authService.subscribe(() => seen.push([identityKey(), authService.getToken()]));

  // Deliberately not awaited: the next check has to run while the server's answer is outstanding,
  // when Ada's token must still be stored.
  const switching = authService.switchToStoredAccount(obi.id);
  expect(browser.get('kelumi_token')).toBe('ada-token');
  expect(await switching).toBe(true);
  // The candidate token travels in this request's own header, since the stored one is still Ada's.
  expect(sent.at(-1)?.headers.get('Authorization')).toBe('Bearer obi-token');
  // One reset and then one publish: listeners see no state in between.
  expect(seen).toEqual(['reset', ['usr_obi:usr_obi', 'obi-token']]);
  expect(accountManager.getActiveAccount().name).toBe('Obi');
  // No extra state was passed, so the flag comes from the onboarding status in Obi's record.
  expect(authService.getAuthState().pendingNativeOnboarding).toBe(true);
});

test("only a log-out removes what the user has not sent, and nobody else's", async () => {
  // The first id in a key is the owner. Obi's draft to Ada contains her id too, so a clean-up that
  // matched the id anywhere in the key would wrongly delete it.
  const kept = ['kelumi_unsent_message:usr_obi:key', 'kelumi_chat_draft:usr_obi:usr_ada'];
  const removed = ['kelumi_unsent_message:usr_ada:key', 'kelumi_chat_draft:usr_ada:usr_obi'];
  const texts = Object.fromEntries([...kept, ...removed].map((key) => [key, 'text']));
  const { authService, stored: browser } = await openPage({ stored: { ...stored, ...texts } });
  const remaining = () => [...browser.keys()].filter((key) => key in texts);
  await authService.init();
  await authService.switchToStoredAccount(obi.id);
  await authService.switchToStoredAccount(ada.id);
  // Two switches have removed nothing so far; only the log-out below may.
  expect(remaining()).toEqual([...kept, ...removed]);
  await authService.logout();
  expect(remaining()).toEqual(kept);
});

// The last column says whether Obi's stored session survives. A definite answer, such as a
// different user or no session, makes it useless and it is forgotten. A server error or lost
// connection proves nothing, so it is kept for another try.
test.each([
  ['another user’s session', () => ({ authenticated: true, user: ada }), false],
  ['an expired session', () => ({ authenticated: false, user: null }), false],
  ['a failing server', () => errorResponse(500, 'X'), true],
  ['no connection', lostConnection, true],
])('a switch that fails with %s keeps the current session', async (_name, respond, isKept) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { authService, stored: browser } = await openPage({ stored, handlers: { 'GET /api/auth/me': respond } });
  expect(await authService.switchToStoredAccount(obi.id)).toBe(false);
  expect(browser.get('kelumi_token')).toBe('ada-token');
  expect(JSON.parse(browser.get(sessionsKey) ?? '')).toEqual(isKept ? both : { usr_ada: 'ada-token' });
});

test('a session that was ended elsewhere is noticed once, and the page keeps its user until they sign in again', async () => {
  // Stands for the session on the server: the handlers accept requests while it is true, and the
  // login sets it again.
  let isAlive = true;
  const handlers = {
    'GET /api/wallet/me': () => (isAlive ? { balance: 5 } : errorResponse(401, 'UNAUTHORIZED')),
    'POST /api/wallet/tip': () => errorResponse(401, 'UNAUTHORIZED'),
    'GET /api/auth/me': () => ({ authenticated: isAlive, user: isAlive ? ada : null }),
    'POST /api/auth/login': () => {
      isAlive = true;
      return { token: 'new-token', user: ada };
    },
  };
  const { authService, stored: browser, sent } = await openPage({ stored, handlers });
  const { identityKey } = await import('../accountScope.ts');
  const { apiClient } = await import('../api/apiClient.ts');
  // Empties the log while reading it, so each call lists only the requests since the previous one.
  const paths = () => sent.splice(0).map(({ path }) => path);
  await authService.init();
  isAlive = false;
  // Drops the requests of the start, so that they do not appear in the lists below.
  paths();

  // Not awaited, because this read stays pending until the user has signed in again; waiting here
  // would block the test.
  const balance = apiClient.get('/api/wallet/me');
  const { error } = await apiClient.post('/api/wallet/tip');
  expect(error).toMatchObject({ message: expect.stringContaining('had ended') });
  // Two rejected requests lead to a single session check, since `checkSession` shares the one in
  // flight.
  expect(paths()).toEqual(['/api/wallet/me', '/api/wallet/tip', '/api/auth/me']);
  expect(authService.getAuthState()).toMatchObject({
    user: { id: ada.id },
    endedHandle: 'ada',
    isAuthenticated: false,
  });
  // The identity is still Ada's although the token is gone, so what belongs to her on the page
  // stays in place.
  expect([identityKey(), browser.has('kelumi_token')]).toEqual(['usr_ada:usr_ada', false]);
  expect(JSON.parse(browser.get(sessionsKey) ?? '')).toMatchObject({ usr_obi: 'obi-token' });
  // These two kinds of request fail at once while the session is ended, whereas a plain `get`
  // waits for the next sign-in.
  for (const request of [apiClient.post, apiClient.getWithTimeout]) await expect(request('/api/posts')).rejects.toThrow('had ended');
  const polls = [1, 2].map(() => apiClient.get('/api/posts'));
  expect(paths()).toEqual([]);

  // Copied before the login, while the storage still says that the session has ended; the reload
  // at the end starts from it.
  const storedMeanwhile = Object.fromEntries(browser);
  await authService.login({ identifier: 'ada', password: 'p' });
  expect(authService.getAuthState()).toMatchObject({ user: { id: ada.id }, endedHandle: '', error: null });
  expect(await balance).toEqual({ success: true, data: { balance: 5 } });
  await Promise.all(polls);
  // The waiting balance request is repeated after the login, and the two identical polls share one
  // request.
  expect(paths()).toEqual(['/api/auth/login', '/api/wallet/me', '/api/posts']);

  const reloaded = await openPage({ stored: storedMeanwhile });
  // After a reload there is no user on screen to keep, but the stored handle still tells whose
  // session ended.
  expect(await reloaded.authService.init()).toMatchObject({ status: 'unauthenticated', user: null, endedHandle: 'ada' });
});

// The last column counts session checks. `UNAUTHORIZED` causes one, while a 401 about a PIN says
// nothing about the session and causes none.
test.each([
  ['the session is alive', 'UNAUTHORIZED', () => ({ authenticated: true, user: ada }), 1],
  ['there is no connection', 'UNAUTHORIZED', lostConnection, 1],
  ['it is about a PIN', 'INVALID_PIN', lostConnection, 0],
])('a 401 changes nothing if %s', async (_name, code, respond, checkCount) => {
  // Replaceable, so that `init` gets a working answer and only the later check meets the tested
  // one. The check is therefore also counted without the request of the start.
  let me: () => unknown = () => ({ authenticated: true, user: ada });
  const { authService } = await openPage({
    stored,
    handlers: { 'GET /api/auth/me': () => me() as object, 'GET /api/wallet/me': () => errorResponse(401, code) },
  });
  await authService.init();
  const check = vi.fn(respond);
  me = check;
  const response = await (await import('../api/apiClient.ts')).apiClient.get('/api/wallet/me');
  // The caller gets the original error even though a check ran in between.
  expect([response.error, check.mock.calls.length]).toEqual([{ code, message: 'No.' }, checkCount]);
  expect(authService.getAuthState()).toMatchObject({ status: 'authenticated', user: { id: ada.id } });
  expect(authService.getToken()).toBe('ada-token');
});

test('signing out works offline and removes only the current session', async () => {
  const {
    authService,
    accountManager,
    stored: browser,
    sent,
  } = await openPage({ stored, handlers: { 'POST /api/auth/logout': lostConnection } });
  await authService.init();
  await authService.logout();
  // The token is removed locally right after the request starts, so the header has to be filled in
  // before that.
  expect(sent.at(-1)?.headers.get('Authorization')).toBe('Bearer ada-token');
  expect(authService.getAuthState()).toMatchObject({ status: 'unauthenticated', user: null });
  expect(browser.has('kelumi_token')).toBe(false);
  expect(JSON.parse(browser.get(sessionsKey) ?? '')).toEqual({ usr_obi: 'obi-token' });
  // Ada stays in the list of accounts without being active; only her session is gone.
  expect([accountManager.getActiveAccount().id, accountManager.getAccounts().map(({ id }) => id)]).toEqual(['', [ada.id]]);
});

test('a listener that throws does not stop the others', async () => {
  // Keeps the expected error out of the test output and records it for the check below.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { authService } = await openPage();
  const listener = vi.fn();
  // Subscribed first, so that a notification loop that stopped at the error would not reach the
  // other listener.
  authService.subscribe(() => {
    throw new Error('broken');
  });
  authService.subscribe(listener);
  const stop = authService.subscribe(listener);
  await authService.init();
  expect(listener).toHaveBeenCalledTimes(2);
  expect(log).toHaveBeenCalledWith('AuthService listener error:', expect.any(Error));
  stop();
  await authService.init();
  // The count has not moved, so the second start no longer reaches the listener after `stop`.
  expect(listener).toHaveBeenCalledTimes(2);
});
