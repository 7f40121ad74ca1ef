import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { obi, openPage } from '../testing/authPage.ts';
import { refusal } from '../testing/fakePage.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const answers = { 'GET /api/auth/google/url': () => ({ url: 'https://google.test/sign-in' }) };
const data = { token: 'obi-token', user: obi, isNewUser: true };

async function open({ userAgent = 'Desktop', answers: more = {} } = {}) {
  const page = await openPage({ answers: { ...answers, ...more } });
  vi.stubGlobal('navigator', { userAgent });
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  const popup = { closed: false, location: { href: 'about:blank' }, close: vi.fn() };
  const assign = vi.fn();
  Object.assign(page.window, { open: vi.fn(() => popup), screenX: 0, screenY: 0, outerWidth: 1280, outerHeight: 800 });
  Object.assign(page.location, { assign });
  const say = (message: object, origin = 'https://kelumi.test') =>
    page.window.dispatchEvent(Object.assign(new Event('message'), { origin, data: { provider: 'google', ...message } }));
  const closes = async () => {
    popup.closed = true;
    await vi.advanceTimersByTimeAsync(400);
  };
  return { ...page, popup, assign, say, closes };
}

test('the window opens with the press and its outcome signs in, even when it is found closed first', async () => {
  const { authService, popup, say, closes, sent } = await open();
  const signingIn = authService.continueWithProvider('google', 'register');
  expect(popup.location.href).toBe('about:blank');
  await vi.advanceTimersByTimeAsync(0);
  expect(popup.location.href).toBe('https://google.test/sign-in');
  expect(Object.fromEntries(new URL(sent[0]?.path ?? '', 'https://kelumi.test').searchParams)).toEqual({
    redirect_uri: 'https://kelumi.test/api/auth/google/callback',
    client_origin: 'https://kelumi.test',
    intent: 'register',
  });
  const result = { type: 'KELUMI_OAUTH_RESULT', success: true, data };
  say(result, 'https://elsewhere.test');
  say(result, '');
  say({ ...result, provider: 'apple' });
  await closes();
  expect(authService.isAuthenticated()).toBe(false);
  say(result);
  expect(await signingIn).toMatchObject({ success: true, isNewUser: true, user: { username: '@obi' } });
  expect(authService.getAuthState()).toMatchObject({ pendingProviderOnboarding: true, user: { id: obi.id } });
});

test.each([
  [
    { type: 'KELUMI_OAUTH_RESULT', cancelled: true },
    { success: false, cancelled: true },
  ],
  [
    { type: 'KELUMI_OAUTH_RESULT', error: 'No account.' },
    { success: false, error: 'No account.' },
  ],
  [
    { type: 'KELUMI_OAUTH_REGISTRATION', data: {} },
    { success: false, error: 'Google registration could not be prepared.' },
  ],
  [
    { type: 'KELUMI_OAUTH_REGISTRATION', data: { registrationHandoffCode: ' c ' } },
    { success: true, pendingRegistration: { code: 'c', profile: null } },
  ],
  [
    { type: 'KELUMI_OAUTH_TOKEN', idToken: 'i', state: 's' },
    { success: true, isNewUser: true },
  ],
])('the window says %j', async (message, outcome) => {
  const { authService, say } = await open({ answers: { 'POST /api/auth/google': () => data } });
  const signingIn = authService.continueWithGoogleWebPopup();
  await vi.advanceTimersByTimeAsync(0);
  say(message);
  expect(await signingIn).toMatchObject(outcome);
});

test('a window that is closed cancels, one without an answer runs out of time, and neither leaves anything behind', async () => {
  const { authService, popup, closes } = await open();
  const late = authService.continueWithGoogleWebPopup();
  await vi.advanceTimersByTimeAsync(300_000);
  expect(await late).toEqual({ success: false, error: 'Google sign-in timed out. Please try again.' });
  expect(popup.close).toHaveBeenCalled();

  const closed = authService.continueWithGoogleWebPopup();
  await vi.advanceTimersByTimeAsync(0);
  await closes();
  await closes();
  expect(await closed).toEqual({ success: false, cancelled: true });
  expect(vi.getTimerCount()).toBe(0);
});

test('a phone takes the whole page along and remembers that it did', async () => {
  const { authService, assign, stored } = await open({ userAgent: 'Some iPhone' });
  authService.continueWithProvider('google', 'register');
  await vi.advanceTimersByTimeAsync(0);
  expect(assign).toHaveBeenCalledWith('https://google.test/sign-in');
  expect([...stored.keys()]).toEqual(['kelumi_provider_trip_began_at', 'kelumi_pending_provider_onboarding', 'kelumi_oauth_return_path']);
});

test('a provider that is not set up says so', async () => {
  const answers = { 'GET /api/auth/google/url': () => refusal(503, 'PROVIDER_NOT_CONFIGURED', 'Not yet.') };
  const { authService, popup } = await open({ answers });
  expect(await authService.continueWithGoogle()).toEqual({ success: false, error: 'Not yet.', errorCode: 'PROVIDER_NOT_CONFIGURED' });
  expect(popup.close).toHaveBeenCalled();
});
