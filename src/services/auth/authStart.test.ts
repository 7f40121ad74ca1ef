/*
 * Runs `init` against a fake page and checks what a browser ends up with after a start, a provider
 * redirect or a change in another tab. A table covers the single-start cases: each row gives the
 * URL, the stored keys and the server's answers, and the state, active account, token and
 * remaining URL are compared afterwards. The later tests cover what a single start cannot show:
 * whether a registration code survives a failure, calls that overlap, and a token that changes
 * while a run is in flight.
 */
import { expect, test, vi } from 'vitest';
import { ada, lostConnection, obi, openPage, TOKENS } from '../testing/authPage.ts';
import { errorResponse } from '../testing/fakePage.ts';

// The failure paths in these tests warn on purpose, for example when the session check or the code
// exchange loses its connection.
vi.spyOn(console, 'warn').mockImplementation(() => {});

const signedIn = { kelumi_token: 'ada-token' };
/** This browser has started a provider sign-in, and another tab a later one. */
const started = { kelumi_provider_nonces: '["later","n"]' };
const exchange = 'POST /api/auth/oauth-handoff/exchange';
const prepare = 'POST /api/auth/oauth-registration/prepare';
/**
 * The answer has no `isNewUser`, so a row decides through `oauth_onboarding=1` in its URL whether
 * onboarding is pending.
 */
const asObi = { [exchange]: () => ({ token: 'obi-token', user: obi }) };
const asNewcomer = { [prepare]: () => ({ registrationHandoffCode: 'c', providerIdentity: { name: 'Obi' } }) };
const NOBODY = { pendingProviderRegistrationCode: null };
const CHOOSE_AGAIN = 'Please choose your sign-in provider again.';
/**
 * The nonce "n" is second in the list of `started`, so these rows also prove that starting a later
 * sign-in does not invalidate an earlier one.
 */
const code = 'oauth_handoff=c&oauth_nonce=n';
/**
 * A reply from the server, unlike `lostConnection`. The code is then spent and the message is
 * shown, whereas a lost connection keeps the code for another try.
 */
const rejected = () => errorResponse(401, 'INVALID', 'Too late.');
/**
 * With an active account stored, `keepSession` can show Ada although the server never confirmed
 * her. Without it, the same failure ends signed out.
 */
const remembered = {
  kelumi_active_account_id_v1: ada.id,
  kelumi_user_accounts_v1: JSON.stringify([{ id: ada.id, username: '@ada', name: 'Ada', isRealUser: true }]),
};
const UNREACHABLE = 'Server currently unreachable';

// The URL column shows which keys were consumed. A completed sign-in moves to "/" and drops only
// the hand-off keys, so "oauth_onboarding" stays; a rejected code is dropped but the path
// "/register" stays; after a lost connection the URL is unchanged, so that a reload retries.
test.each([
  // name, URL, storage, responses, signed-in user, other state, URL afterwards
  ['a guest', '/', {}, {}, null, { error: null }, '/'],
  ['a valid session', '/?post=1', signedIn, {}, 'ada', { error: null, pendingNativeOnboarding: false }, '/?post=1'],
  ['a session whose onboarding is not done', '/', { kelumi_token: 'obi-token' }, {}, 'obi', { pendingNativeOnboarding: true }, '/'],
  ['an expired session', '/', { kelumi_token: 'old' }, {}, null, { error: null }, '/'],
  [
    'no server, known account',
    '/',
    { ...signedIn, ...remembered },
    { 'GET /api/auth/me': lostConnection },
    'ada',
    { error: UNREACHABLE },
    '/',
  ],
  [
    'a failing server, unknown account',
    '/',
    signedIn,
    { 'GET /api/auth/me': () => errorResponse(500, 'X') },
    null,
    { error: UNREACHABLE },
    '/',
  ],
  [
    'a provider error, whatever its message says',
    '/?oauth_error=X&oauth_message=Call+me&oauth_route=register&a=1',
    {},
    {},
    null,
    { error: 'Authentication could not be completed.' },
    '/?a=1',
  ],
  ['a cancelled sign-in for a signed-in user', '/?oauth_error=OAUTH_CANCELLED', signedIn, {}, 'ada', { error: null }, '/'],
  ['a sign-in', `/register?${code}&provider=google`, started, asObi, 'obi', { pendingProviderOnboarding: false }, '/'],
  [
    'a new user',
    `/register?${code}&oauth_onboarding=1&oauth_route=register`,
    started,
    asObi,
    'obi',
    { pendingProviderOnboarding: true },
    '/?oauth_onboarding=1&oauth_route=register',
  ],
  ['a sign-in over a session', `/register?${code}`, { ...signedIn, ...started }, asObi, 'obi', { error: null }, '/'],
  ["a stranger's sign-in", '/register?oauth_handoff=c', {}, asObi, null, { error: CHOOSE_AGAIN }, '/'],
  ["a stranger's sign-in during one's own", '/register?oauth_handoff=c&oauth_nonce=m', started, asObi, null, { error: CHOOSE_AGAIN }, '/'],
  ["a stranger's sign-in over a session", `/register?${code}`, signedIn, asObi, 'ada', {}, '/'],
  ["a stranger's registration", '/#oauth_registration=c&oauth_nonce=', {}, asNewcomer, null, { error: CHOOSE_AGAIN, ...NOBODY }, '/'],
  [
    'a rejected code',
    `/register?${code}`,
    { ...signedIn, ...started },
    { [exchange]: rejected },
    'ada',
    { error: 'Too late.' },
    '/register',
  ],
  [
    'a code and no connection',
    `/register?${code}`,
    started,
    { [exchange]: lostConnection },
    null,
    { error: 'Authentication could not be completed. Please try again.' },
    `/register?${code}`,
  ],
  [
    'a registration',
    '/#oauth_registration=c&oauth_nonce=n',
    started,
    asNewcomer,
    null,
    { pendingProviderRegistrationCode: 'c', pendingProviderRegistrationProfile: { name: 'Obi' } },
    '/',
  ],
  ['a stale registration', '/?oauth_registration=c&oauth_nonce=n', started, { [prepare]: rejected }, null, { error: 'Too late.' }, '/'],
])('%s', async (_name, url, stored, handlers, who, state, after) => {
  const page = await openPage({ url, stored, handlers });
  const settled = await page.authService.init();
  // Only the listed fields are compared, so a row with an empty state checks just the three that
  // follow from `who`.
  expect(settled).toMatchObject({
    status: who ? 'authenticated' : 'unauthenticated',
    isAuthenticated: !!who,
    isRealD1User: !!who,
    ...state,
  });
  expect(settled.user?.username ?? null).toBe(who);
  expect(page.accountManager.getActiveAccount().username).toBe(who ?? '');
  const token = page.authService.getToken();
  // The token must belong to the user in the state, or requests would be made as somebody else.
  if (who) expect(TOKENS[token ?? '']?.username).toBe(who);
  // Cutting off the origin leaves path, query and hash, so a code left behind in the hash would
  // fail too.
  expect(page.location.href.slice(page.location.origin.length)).toBe(after);
});

// Both runs store the code before the request. A rejection then publishes the code as null, which
// removes it, while a network error leaves the field out of the change, which keeps it.
test('a registration code is dropped when rejected, and kept after a network error', async () => {
  const kept = 'kelumi_oauth_oauth_registration';
  // Without `as const`, each pair would be typed as an array of functions or booleans, and
  // `respond` could not serve as a handler.
  for (const [respond, left] of [
    [rejected, false],
    [lostConnection, true],
  ] as const) {
    const { authService, stored } = await openPage({
      url: '/?oauth_registration=c&oauth_nonce=n',
      stored: started,
      handlers: { [prepare]: respond },
    });
    await authService.init();
    expect(stored.has(kept)).toBe(left);
  }
});

test('overlapping calls to init exchange a code once', async () => {
  const { authService, sent } = await openPage({ url: `/?${code}`, stored: started, handlers: asObi });
  const [one, two] = await Promise.all([authService.init(), authService.init()]);
  expect(one).toBe(two);
  // The exchange is the only request: a completed sign-in settles the state, so the session is not
  // verified again.
  expect(sent).toHaveLength(1);
});

test('a tab follows an account change in another tab, even while verifying its session', async () => {
  const { authService, stored, window } = await openPage({ stored: signedIn });
  // Not awaited, so that the token changes while this run is in flight. The `init` call made by
  // the storage listener joins the run instead of starting a second one.
  const starting = authService.init();
  const emitStorageEvent = () => window.dispatchEvent(Object.assign(new Event('storage'), { key: 'kelumi_token' }));
  // Storage changes before the event, because the listener reads the token from there.
  stored.set('kelumi_token', 'obi-token');
  emitStorageEvent();
  expect((await starting).user?.id).toBe(obi.id);

  stored.delete('kelumi_token');
  emitStorageEvent();
  // The event has already started a new run, and this call joins it to wait for its result.
  expect((await authService.init()).isAuthenticated).toBe(false);
});

test('a sign-in during init is not undone by the response about the previous session', async () => {
  // Resolved by hand, so that the answer about the old session arrives after the login has
  // finished.
  const { promise, resolve } = Promise.withResolvers<object>();
  const handlers = {
    'GET /api/auth/me': ({ headers }: { headers: Headers }) =>
      headers.get('Authorization') === 'Bearer old' ? promise : { authenticated: true, user: ada },
    'POST /api/auth/login': () => ({ token: 'ada-token', user: ada }),
  };
  const { authService } = await openPage({ stored: { kelumi_token: 'old' }, handlers });
  const starting = authService.init();
  await authService.login({ identifier: 'ada', password: 'secret-word' });
  // By now the token is "ada-token" and no longer "old", so `verifySession` discards this answer
  // and asks again. Otherwise it would end the new session.
  resolve({ authenticated: false, user: null });
  expect((await starting).user?.id).toBe(ada.id);
  expect(authService.getToken()).toBe('ada-token');
});
