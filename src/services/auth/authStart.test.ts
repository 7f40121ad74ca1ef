import { expect, test, vi } from 'vitest';
import { ada, lostConnection, obi, openPage, TOKENS } from '../testing/authPage.ts';
import { errorResponse } from '../testing/fakePage.ts';

vi.spyOn(console, 'warn').mockImplementation(() => {});

const signedIn = { kelumi_token: 'ada-token' };
const redirectMark = { kelumi_provider_trip_began_at: String(Date.now()) };
const exchange = 'POST /api/auth/oauth-handoff/exchange';
const prepare = 'POST /api/auth/oauth-registration/prepare';
const asObi = { [exchange]: () => ({ token: 'obi-token', user: obi }) };
const rejected = () => errorResponse(401, 'INVALID', 'Too late.');
const remembered = {
  kelumi_active_account_id_v1: ada.id,
  kelumi_user_accounts_v1: JSON.stringify([{ id: ada.id, username: '@ada', name: 'Ada', isRealUser: true }]),
};
const UNREACHABLE = 'Server currently unreachable';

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
  ['a provider error', '/?oauth_error=X&oauth_message=No&oauth_route=register&a=1', {}, {}, null, { error: 'No' }, '/?a=1'],
  [
    'a provider error for a signed-in user',
    '/?oauth_error=X',
    signedIn,
    {},
    'ada',
    { error: 'Authentication could not be completed.' },
    '/',
  ],
  ['a sign-in', '/register?oauth_handoff=c&provider=google', {}, asObi, 'obi', { pendingProviderOnboarding: false }, '/'],
  [
    'a new user',
    '/register?oauth_handoff=c&oauth_onboarding=1&oauth_route=register',
    {},
    asObi,
    'obi',
    { pendingProviderOnboarding: true },
    '/?oauth_onboarding=1&oauth_route=register',
  ],
  ['a sign-in over a session', '/register?oauth_handoff=c', { ...signedIn, ...redirectMark }, asObi, 'obi', { error: null }, '/'],
  ["a stranger's link", '/register?oauth_handoff=c', signedIn, asObi, 'ada', { error: null }, '/register'],
  [
    'a rejected code',
    '/register?oauth_handoff=c',
    { ...signedIn, ...redirectMark },
    { [exchange]: rejected },
    'ada',
    { error: 'Too late.' },
    '/register',
  ],
  [
    'a code and no connection',
    '/register?oauth_handoff=c',
    {},
    { [exchange]: lostConnection },
    null,
    { error: 'Authentication could not be completed. Please try again.' },
    '/register?oauth_handoff=c',
  ],
  [
    'a registration',
    '/#oauth_registration=c',
    {},
    { [prepare]: () => ({ registrationHandoffCode: 'c', providerIdentity: { name: 'Obi' } }) },
    null,
    { pendingProviderRegistrationCode: 'c', pendingProviderRegistrationProfile: { name: 'Obi' } },
    '/',
  ],
  ['a stale registration', '/?oauth_registration=c', {}, { [prepare]: rejected }, null, { error: 'Too late.' }, '/'],
])('%s', async (_name, url, stored, handlers, who, state, after) => {
  const page = await openPage({ url, stored, handlers });
  const settled = await page.authService.init();
  expect(settled).toMatchObject({
    status: who ? 'authenticated' : 'unauthenticated',
    isAuthenticated: !!who,
    isRealD1User: !!who,
    ...state,
  });
  expect(settled.user?.username ?? null).toBe(who);
  expect(page.accountManager.getActiveAccount().username).toBe(who ?? '');
  const token = page.authService.getToken();
  if (who) expect(TOKENS[token ?? '']?.username).toBe(who);
  expect(page.location.href.slice(page.location.origin.length)).toBe(after);
});

test('a registration code is dropped when rejected, and kept after a network error', async () => {
  const kept = 'kelumi_oauth_oauth_registration';
  for (const [respond, left] of [
    [rejected, false],
    [lostConnection, true],
  ] as const) {
    const { authService, stored } = await openPage({ url: '/?oauth_registration=c', handlers: { [prepare]: respond } });
    await authService.init();
    expect(stored.has(kept)).toBe(left);
  }
});

test('overlapping calls to init exchange a code once', async () => {
  const { authService, sent } = await openPage({ url: '/?oauth_handoff=c', handlers: asObi });
  const [one, two] = await Promise.all([authService.init(), authService.init()]);
  expect(one).toBe(two);
  expect(sent).toHaveLength(1);
});

test('a tab follows an account change in another tab, even while verifying its session', async () => {
  const { authService, stored, window } = await openPage({ stored: signedIn });
  const starting = authService.init();
  const emitStorageEvent = () => window.dispatchEvent(Object.assign(new Event('storage'), { key: 'kelumi_token' }));
  stored.set('kelumi_token', 'obi-token');
  emitStorageEvent();
  expect((await starting).user?.id).toBe(obi.id);

  stored.delete('kelumi_token');
  emitStorageEvent();
  expect((await authService.init()).isAuthenticated).toBe(false);
});

test('a sign-in during init is not undone by the response about the previous session', async () => {
  const { promise, resolve } = Promise.withResolvers<object>();
  const handlers = {
    'GET /api/auth/me': ({ headers }: { headers: Headers }) =>
      headers.get('Authorization') === 'Bearer old' ? promise : { authenticated: true, user: ada },
    'POST /api/auth/login': () => ({ token: 'ada-token', user: ada }),
  };
  const { authService } = await openPage({ stored: { kelumi_token: 'old' }, handlers });
  const starting = authService.init();
  await authService.login({ identifier: 'ada', password: 'secret-word' });
  resolve({ authenticated: false, user: null });
  expect((await starting).user?.id).toBe(ada.id);
  expect(authService.getToken()).toBe('ada-token');
});
