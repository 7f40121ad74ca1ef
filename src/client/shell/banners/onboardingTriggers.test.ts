/*
 * Runs `watchOnboarding` against a faked page, storage and API, and checks when the sheet opens,
 * whether it may be closed and which URL remains. Each case goes through `open`, which prepares
 * the page, imports the modules and starts them in the order that the URL handling needs. The last
 * handled auth state and the provider result live in module variables, so modules are reset before
 * each test and between two visits within one test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeApi, fakePage } from '#/services/testing/fakePage.ts';

const user = { id: 'usr_ada', username: 'ada', name: 'Ada', birthDate: '1999-05-04', onboardingStatus: 'completed' };

beforeEach(() => {
  vi.resetModules();
});

/**
 * Null for `signedIn` makes a guest: no token is stored, and the fake API answers with a null
 * user.
 */
async function open(url: string, signedIn: object | null, stored: Record<string, string> = {}) {
  const page = fakePage(url);
  // Replaces both the global `location` and `window.location`, because code may read either, and
  // `url()` below reads the second.
  const replaceState = vi.fn((_state: unknown, _title: string, path: string) => {
    const location = new URL(path, url);
    vi.stubGlobal('location', location);
    Object.assign(window, { location });
  });
  Object.assign(page.window, { location, history: { replaceState } });
  for (const [key, value] of Object.entries({ ...stored, ...(signedIn && { kelumi_token: 'token' }) })) page.stored.set(key, value);
  fakeApi(() => ({ authenticated: true, user: signedIn }));
  // Imported only now, because a static import would run before the page is faked and would
  // survive `vi.resetModules`.
  const store = await import('#/services/state/onboarding.ts');
  const { watchOnboarding } = await import('./onboardingTriggers.ts');
  const { authService } = await import('#/services/auth/index.ts');
  // Must come before `init`, which removes the `oauth_` keys that `watchOnboarding` reads from the
  // URL.
  watchOnboarding();
  await authService.init();
  return { ...store, isOpen: () => store.onboarding.get().isSheetOpen, url: () => window.location.href };
}

test('a guest on the register page cannot close the sheet', async () => {
  for (const url of ['https://kelumi.test/register/', 'https://kelumi.test/?oauth_route=register']) {
    // `beforeEach` runs once per test, not per URL. With the old modules, the second visit would
    // meet the auth state of the first as already handled.
    vi.resetModules();
    const { closeOnboarding, isOpen } = await open(url, null);
    expect(isOpen()).toBe(true);
    expect(closeOnboarding()).toBe(false);
    expect(isOpen()).toBe(true);
  }
});

test('an onboarded user gets no sheet on the register page, and its query keys are removed', async () => {
  const { isOpen, url } = await open('https://kelumi.test/?oauth_route=register&oauth_onboarding=1&post=p1', user);
  expect(isOpen()).toBe(false);
  expect(url()).toBe('https://kelumi.test/?post=p1');
});

test('an unfinished onboarding opens once and can be closed', async () => {
  const { closeOnboarding, isOpen, url } = await open('https://kelumi.test/register', { ...user, onboardingStatus: 'in_progress' });
  expect(isOpen()).toBe(true);
  expect(closeOnboarding()).toBe(true);
  expect(isOpen()).toBe(false);
  expect(url()).toBe('https://kelumi.test/');
  // No reset came in between, so this is the instance that `open` started. Its second `init` must
  // not reopen the sheet that the user closed.
  const { authService } = await import('#/services/auth/index.ts');
  await authService.init();
  expect(isOpen()).toBe(false);
});

test('a user who has not given a birth date cannot close the sheet', async () => {
  const { closeOnboarding } = await open('https://kelumi.test/', { ...user, birthDate: null, onboardingStatus: 'in_progress' });
  expect(closeOnboarding()).toBe(false);
});

test('a session that ends opens the sheet on a page that shows the user, but not at a start', async () => {
  const { isOpen, onboarding, requireAccount } = await open('https://kelumi.test/', user);
  const { loseSession } = await import('#/services/auth/authSession.ts');
  loseSession();
  expect(isOpen()).toBe(true);
  // As after a failure to load the sheet.
  onboarding.set({ isSheetOpen: false });
  // The array is evaluated from left to right, so `isOpen` sees what `requireAccount` did.
  expect([requireAccount('Sign in to vote.'), isOpen()]).toEqual([false, true]);

  vi.resetModules();
  const start = await open('https://kelumi.test/', null, { kelumi_session_ended: 'ada' });
  expect([start.requireAccount('Sign in to vote.'), start.isOpen()]).toEqual([false, false]);
});

const signingUp = { kelumi_pending_provider_onboarding: String(Date.now()) };

// A cancelled sign-in has no sign-up mark, so `onAuthChange` passes true and the sign-in form
// shows. With the mark it passes false, unless the provider reports ACCOUNT_ALREADY_EXISTS, which
// wins over the mark.
test.each([
  ['cancelled a sign-in', 'error=OAUTH_CANCELLED', {}, true],
  ['cancelled a sign-up', 'error=OAUTH_CANCELLED', signingUp, false],
  ['has no account yet', 'error=ACCOUNT_NOT_FOUND', {}, false],
  ['has an account already', 'error=ACCOUNT_ALREADY_EXISTS', signingUp, true],
  ['signed in with another browser', 'registration=-c', {}, true],
])('a user who %s at a provider returns to the form that they need', async (_name, result, stored, isForSignIn) => {
  const { onboarding } = await open(`https://kelumi.test/?oauth_${result}`, null, stored);
  expect(onboarding.get()).toMatchObject({ isSheetOpen: true, isForSignIn });
});
