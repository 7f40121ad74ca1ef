import { expect, test, vi } from 'vitest';
import { ada, lostConnection, obi, openPage } from '../testing/authPage.ts';
import { errorResponse } from '../testing/fakePage.ts';

vi.spyOn(console, 'error').mockImplementation(() => {});

const signedIn = { kelumi_token: 'ada-token' };
const details = {
  name: ' Obi Eze ',
  callName: 'Obi',
  username: 'obi',
  birthDate: '2000-01-02',
  gender: 'male' as const,
  phoneNumber: '+234 801',
};

test("registration signs in, starts onboarding and celebrates the phone's country once", async () => {
  const handlers = { 'POST /api/auth/register': () => ({ token: 'obi-token', user: { ...obi, onboardingStatus: null } }) };
  const { authService, sent, stored } = await openPage({ stored: signedIn, handlers });
  await authService.init();
  expect(await authService.registerWithWumble(details)).toMatchObject({ success: true, user: { username: 'obi' } });
  expect(sent.at(-1)?.body).toEqual({
    name: 'Obi Eze',
    callName: 'Obi',
    username: 'obi',
    bio: 'A legend has arrived',
    phone_number: '+234 801',
    birth_date: '2000-01-02',
    gender: 'male',
  });
  expect(authService.getAuthState()).toMatchObject({
    user: { id: obi.id },
    pendingNativeOnboarding: true,
    pendingPhoneCelebration: { countryName: 'Nigeria', confidence: 'phone_primary' },
  });
  expect([stored.get('kelumi_token'), stored.get('kelumi_pending_native_onboarding_v1')]).toEqual(['obi-token', '1']);

  await authService.registerWithWumble(details);
  expect(authService.getAuthState().pendingPhoneCelebration).toBeNull();
});

const taken = () => errorResponse(409, 'USERNAME_TAKEN', 'Taken.');
const plain = () => Response.json({}, { status: 502, statusText: 'Bad Gateway' });

test.each([
  ['registerWithWumble', taken, 'Taken.'],
  ['registerNative', plain, 'Registration failed'],
  ['registerNative', lostConnection, "We couldn't create your Kelumi account. Please try again."],
  ['login', plain, 'Invalid username/email/phone or password.'],
  ['login', lostConnection, 'Kelumi could not be reached. Check your connection and try again.'],
] as const)('a failed %s keeps the current user signed in', async (call, respond, error) => {
  const { authService } = await openPage({
    stored: signedIn,
    handlers: { 'POST /api/auth/register': respond, 'POST /api/auth/login': respond },
  });
  await authService.init();
  const attempt = {
    registerWithWumble: () => authService.registerWithWumble(details),
    registerNative: () => authService.registerNative({ ...details, password: 'p', confirmPassword: 'p' }),
    login: () => authService.login({ identifier: 'obi', password: 'p' }).catch(({ message }) => ({ success: false, error: message })),
  };
  expect(await attempt[call]()).toMatchObject({ success: false, error });
  expect(authService.getAuthState()).toMatchObject({ status: 'authenticated', user: { id: ada.id }, error });
});

const withoutStatus = { ...obi, onboardingStatus: null };

test.each([
  ['an account that is being onboarded', obi, [taken], true],
  ['a finished account', ada, [taken], false],
  ['an account of the full form', withoutStatus, [taken], false],
  ['an account of the full form, after a lost response,', withoutStatus, [lostConnection, taken], true],
])('signing up with the handle and password of %s signs in to it only if an earlier attempt created it', async (...row) => {
  const [, existing, attempts, success] = row;
  let register: () => unknown = taken;
  const handlers = { 'POST /api/auth/register': () => register(), 'POST /api/auth/login': () => ({ token: 'new-token', user: existing }) };
  const { authService, sent } = await openPage({ handlers });
  let result: object = {};
  for (register of attempts) result = await authService.registerWithWumble({ ...details, username: 'obi', password: 'p' });
  expect(result).toMatchObject(success ? { success, user: { id: obi.id } } : { success, error: 'Taken.' });
  expect(authService.getToken()).toBe(success ? 'new-token' : null);
  const signOuts = sent.filter(({ path }) => path === '/api/auth/logout').map(({ headers }) => headers.get('Authorization'));
  expect(signOuts).toEqual(success ? [] : ['Bearer new-token']);
});

test('a response that arrives after sign-out changes nothing', async () => {
  const { promise, resolve } = Promise.withResolvers<object>();
  const { authService } = await openPage({ stored: signedIn, handlers: { 'PUT /api/auth/profile': () => promise } });
  await authService.init();
  const saving = authService.updateProfile({ bio: 'Drums' });
  await authService.logout();
  resolve({ token: 'ada-token', user: ada });
  expect(await saving).toMatchObject({ success: true });
  expect([authService.isAuthenticated(), authService.getToken()]).toEqual([false, null]);
});

test.each([
  ['of the account in use', false, null],
  ['of another account', true, ada.id],
])('a password reset %s', async (_name, authenticated, userId) => {
  let me: object = { authenticated: true, user: ada };
  const { authService } = await openPage({ stored: signedIn, handlers: { 'GET /api/auth/me': () => me } });
  await authService.init();
  me = { authenticated, user: authenticated ? ada : null };
  expect(await authService.confirmPasswordReset(' Ada@Mail.test ', ' 123456 ', 'new password')).toMatchObject({ success: true });
  expect(authService.getAuthenticatedUser()?.id ?? null).toBe(userId);
  expect(authService.getToken()).toBe(userId && 'ada-token');
});
