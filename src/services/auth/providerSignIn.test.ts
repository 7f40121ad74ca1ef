/*
 * Drives provider sign-in in a fake page, where the test plays the popup, the callback page's
 * messages and the clock. `open` builds the page, each test starts a sign-in and lets the URL
 * request finish, and then it posts a message, closes the popup or lets time pass. A desktop user
 * agent leads to the popup, a phone's to the full-page redirect.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { obi, openPage } from '../testing/authPage.ts';
import { errorResponse } from '../testing/fakePage.ts';

// The popup is polled every 400 ms and given up after five minutes, so the tests move the clock
// themselves.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * `startSignIn` reads the nonce `n` out of this URL, and `postMessage` below sends the same one by
 * default.
 */
const url = 'https://google.test/sign-in?nonce=n';
const handlers = { 'GET /api/auth/google/url': () => ({ url }) };
const data = { token: 'obi-token', user: obi, isNewUser: true };

async function open({ userAgent = 'Desktop', handlers: more = {} } = {}) {
  const page = await openPage({ handlers: { ...handlers, ...more } });
  vi.stubGlobal('navigator', { userAgent });
  // No display mode matches, so the page does not count as installed and the user agent alone
  // decides between popup and redirect.
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  const popup = { closed: false, location: { href: 'about:blank' }, close: vi.fn() };
  const assign = vi.fn();
  Object.assign(page.window, { open: vi.fn(() => popup), screenX: 0, screenY: 0, outerWidth: 1280, outerHeight: 800 });
  Object.assign(page.location, { assign });
  // The defaults make a message that is accepted. A test overrides one property at a time to have
  // it ignored.
  const postMessage = (message: object, origin = 'https://kelumi.test') =>
    page.window.dispatchEvent(Object.assign(new Event('message'), { origin, data: { provider: 'google', nonce: 'n', ...message } }));
  // Advances by exactly one check. The first check that sees the popup closed only notes it, and
  // the next one cancels.
  const closePopup = async () => {
    popup.closed = true;
    await vi.advanceTimersByTimeAsync(400);
  };
  return { ...page, popup, assign, postMessage, closePopup };
}

test('the popup opens synchronously, and its result signs in even if it is seen closed first', async () => {
  const { authService, popup, postMessage, closePopup, sent } = await open();
  const signingIn = authService.continueWithProvider('google', 'register');
  // Nothing has been awaited yet, so the popup must already be open, still on its blank page.
  expect(popup.location.href).toBe('about:blank');
  // Advancing by 0 ms lets the pending promises of the URL request settle without reaching a
  // check.
  await vi.advanceTimersByTimeAsync(0);
  expect(popup.location.href).toBe(url);
  expect(Object.fromEntries(new URL(sent[0]?.path ?? '', 'https://kelumi.test').searchParams)).toEqual({
    redirect_uri: 'https://kelumi.test/api/auth/google/callback',
    client_origin: 'https://kelumi.test',
    intent: 'register',
  });
  const result = { type: 'KELUMI_OAUTH_RESULT', success: true, data };
  // The next four messages each have one thing wrong: a foreign origin, an empty origin, another
  // provider and another nonce. None may end the sign-in.
  postMessage(result, 'https://elsewhere.test');
  postMessage(result, '');
  postMessage({ ...result, provider: 'apple' });
  postMessage({ ...result, nonce: "a stranger's" });
  await closePopup();
  expect(authService.isAuthenticated()).toBe(false);
  // Arrives between the check at 400 ms, which saw the popup closed, and the one at 800 ms, which
  // would cancel.
  postMessage(result);
  expect(await signingIn).toMatchObject({ success: true, isNewUser: true, user: { username: 'obi' } });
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
])('handles the popup message %j', async (message, outcome) => {
  // Only the row with an ID token uses this handler. The other rows are settled from the message
  // itself, where the code ` c ` is trimmed to `c`.
  const { authService, postMessage } = await open({ handlers: { 'POST /api/auth/google': () => data } });
  const signingIn = authService.continueWithGoogleWebPopup();
  await vi.advanceTimersByTimeAsync(0);
  postMessage(message);
  expect(await signingIn).toMatchObject(outcome);
});

test('a closed popup cancels, a silent one times out, and neither leaves a timer', async () => {
  const { authService, popup, closePopup } = await open();
  const late = authService.continueWithGoogleWebPopup();
  // This is the whole timeout that `continueWithGoogleWebPopup` passes, with the popup open
  // throughout.
  await vi.advanceTimersByTimeAsync(300_000);
  expect(await late).toEqual({ success: false, error: 'Google sign-in timed out. Please try again.' });
  expect(popup.close).toHaveBeenCalled();

  const closed = authService.continueWithGoogleWebPopup();
  await vi.advanceTimersByTimeAsync(0);
  await closePopup();
  // The second interval brings the check that cancels.
  await closePopup();
  expect(await closed).toEqual({ success: false, cancelled: true });
  // Covers both sign-ins: the interval and the timeout must be cleared whichever way the popup
  // ended.
  expect(vi.getTimerCount()).toBe(0);
});

test('a phone redirects the whole page and remembers which sign-in it started', async () => {
  const { authService, assign, stored } = await open({ userAgent: 'Some iPhone' });
  // Not awaited, because after a redirect the promise settles only on a `pageshow` event, which
  // this test does not send.
  authService.continueWithProvider('google', 'register');
  await vi.advanceTimersByTimeAsync(0);
  expect(assign).toHaveBeenCalledWith(url);
  // The nonce must be stored before the page leaves, since the redirect back is a new page load
  // that has nothing else to recognize it by.
  expect(stored.get('kelumi_provider_nonces')).toBe('["n"]');
  expect(stored.has('kelumi_pending_provider_onboarding')).toBe(true);
});

test("an unconfigured provider returns the server's error", async () => {
  const handlers = { 'GET /api/auth/google/url': () => errorResponse(503, 'PROVIDER_NOT_CONFIGURED', 'Not yet.') };
  const { authService, popup } = await open({ handlers });
  expect(await authService.continueWithGoogle()).toEqual({ success: false, error: 'Not yet.', errorCode: 'PROVIDER_NOT_CONFIGURED' });
  // The popup opened before the request failed, so the error path has to close it.
  expect(popup.close).toHaveBeenCalled();
});
