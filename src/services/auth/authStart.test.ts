import { expect, test, vi } from 'vitest';
import { ada, lostConnection, obi, openPage, TOKENS } from '../testing/authPage.ts';
import { refusal } from '../testing/fakePage.ts';

vi.spyOn(console, 'warn').mockImplementation(() => {});

const held = { kelumi_token: 'ada-token' };
const trip = { kelumi_provider_trip_began_at: String(Date.now()) };
const exchange = 'POST /api/auth/oauth-handoff/exchange';
const prepare = 'POST /api/auth/oauth-registration/prepare';
const asObi = { [exchange]: () => ({ token: 'obi-token', user: obi }) };
const refused = () => refusal(401, 'INVALID', 'Too late.');
const remembered = {
  kelumi_active_account_id_v1: ada.id,
  kelumi_user_accounts_v1: JSON.stringify([{ id: ada.id, username: '@ada', name: 'Ada', isRealUser: true }]),
};
const UNREACHABLE = 'Server currently unreachable';

test.each([
  // what happens · address · stored · answers · who · what else the state says · address afterwards
  ['a guest', '/', {}, {}, null, { error: null }, '/'],
  ['a live session', '/?post=1', held, {}, 'ada', { error: null, pendingNativeOnboarding: false }, '/?post=1'],
  ['a session whose onboarding is not done', '/', { kelumi_token: 'obi-token' }, {}, 'obi', { pendingNativeOnboarding: true }, '/'],
  ['a dead session', '/', { kelumi_token: 'old' }, {}, null, { error: null }, '/'],
  ['no server, known account', '/', { ...held, ...remembered }, { 'GET /api/auth/me': lostConnection }, 'ada', { error: UNREACHABLE }, '/'],
  ['a failing server, unknown account', '/', held, { 'GET /api/auth/me': () => refusal(500, 'X') }, null, { error: UNREACHABLE }, '/'],
  ['a provider error', '/?oauth_error=X&oauth_message=No&oauth_route=register&a=1', {}, {}, null, { error: 'No' }, '/?a=1'],
  ['a provider error for a signed-in person', '/?oauth_error=X', held, {}, 'ada', { error: 'Authentication could not be completed.' }, '/'],
  ['a sign-in', '/register?oauth_handoff=c&provider=google', {}, asObi, 'obi', { pendingProviderOnboarding: false }, '/'],
  [
    'a new person',
    '/register?oauth_handoff=c&oauth_onboarding=1&oauth_route=register',
    {},
    asObi,
    'obi',
    { pendingProviderOnboarding: true },
    '/?oauth_onboarding=1&oauth_route=register',
  ],
  ['a sign-in over a session', '/register?oauth_handoff=c', { ...held, ...trip }, asObi, 'obi', { error: null }, '/'],
  ["a stranger's link", '/register?oauth_handoff=c', held, asObi, 'ada', { error: null }, '/register'],
  [
    'a refused code',
    '/register?oauth_handoff=c',
    { ...held, ...trip },
    { [exchange]: refused },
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
  ['a stale registration', '/?oauth_registration=c', {}, { [prepare]: refused }, null, { error: 'Too late.' }, '/'],
])('%s', async (_name, address, stored, answers, who, state, after) => {
  const page = await openPage({ address, stored, answers });
  const settled = await page.authService.init();
  expect(settled).toMatchObject({
    status: who ? 'authenticated' : 'unauthenticated',
    isAuthenticated: !!who,
    isRealD1User: !!who,
    ...state,
  });
  expect(settled.user?.username ?? null).toBe(who && `@${who}`);
  expect(page.accountManager.getActiveAccount().username).toBe(who ? `@${who}` : '');
  const token = page.authService.getToken();
  if (who) expect(TOKENS[token ?? '']?.username).toBe(who);
  expect(page.location.href.slice(page.location.origin.length)).toBe(after);
});

test('a refused registration code does not stand in the way of the next start, one without a connection waits', async () => {
  const kept = 'kelumi_oauth_oauth_registration';
  for (const [answer, left] of [
    [refused, false],
    [lostConnection, true],
  ] as const) {
    const { authService, stored } = await openPage({ address: '/?oauth_registration=c', answers: { [prepare]: answer } });
    await authService.init();
    expect(stored.has(kept)).toBe(left);
  }
});

test('overlapping starts spend a code once', async () => {
  const { authService, sent } = await openPage({ address: '/?oauth_handoff=c', answers: asObi });
  const [one, two] = await Promise.all([authService.init(), authService.init()]);
  expect(one).toBe(two);
  expect(sent).toHaveLength(1);
});

test('a tab follows another that changes the account, also while it is asking', async () => {
  const { authService, stored, window } = await openPage({ stored: held });
  const starting = authService.init();
  const tell = () => window.dispatchEvent(Object.assign(new Event('storage'), { key: 'kelumi_token' }));
  stored.set('kelumi_token', 'obi-token');
  tell();
  expect((await starting).user?.id).toBe(obi.id);

  stored.delete('kelumi_token');
  tell();
  expect((await authService.init()).isAuthenticated).toBe(false);
});

test('a sign-in during the start is not undone by the answer about the session before', async () => {
  const { promise, resolve } = Promise.withResolvers<object>();
  const answers = {
    'GET /api/auth/me': ({ headers }: { headers: Headers }) =>
      headers.get('Authorization') === 'Bearer old' ? promise : { authenticated: true, user: ada },
    'POST /api/auth/login': () => ({ token: 'ada-token', user: ada }),
  };
  const { authService } = await openPage({ stored: { kelumi_token: 'old' }, answers });
  const starting = authService.init();
  await authService.login({ identifier: 'ada', password: 'secret-word' });
  resolve({ authenticated: false, user: null });
  expect((await starting).user?.id).toBe(ada.id);
  expect(authService.getToken()).toBe('ada-token');
});
