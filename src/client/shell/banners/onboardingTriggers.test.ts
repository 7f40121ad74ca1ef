import { beforeEach, expect, test, vi } from 'vitest';
import { fakeApi, fakePage } from '#/services/testing/fakePage.ts';

const user = { id: 'usr_ada', username: 'ada', name: 'Ada', onboardingStatus: 'completed' };

beforeEach(() => {
  vi.resetModules();
});

async function open(address: string, signedIn: object | null) {
  const page = fakePage(address);
  const replaceState = vi.fn((_state: unknown, _title: string, path: string) => {
    const location = new URL(path, address);
    vi.stubGlobal('location', location);
    Object.assign(window, { location });
  });
  Object.assign(page.window, { location, history: { replaceState } });
  if (signedIn) page.stored.set('kelumi_token', 'token');
  fakeApi(() => ({ authenticated: true, user: signedIn }));
  const store = await import('#/services/state/onboarding.ts');
  const { watchOnboarding } = await import('./onboardingTriggers.ts');
  const { authService } = await import('#/services/auth/index.ts');
  watchOnboarding();
  await authService.init();
  return { ...store, isOpen: () => store.onboarding.get().isSheetOpen, address: () => window.location.href };
}

test('a guest on the register page cannot leave the sheet', async () => {
  for (const address of ['https://kelumi.test/register/', 'https://kelumi.test/?oauth_route=register']) {
    vi.resetModules();
    const { closeOnboarding, isOpen } = await open(address, null);
    expect(isOpen()).toBe(true);
    expect(closeOnboarding()).toBe(false);
    expect(isOpen()).toBe(true);
  }
});

test('whoever is signed in and done gets no sheet there, and loses the keys that would bring it back', async () => {
  const { isOpen, address } = await open('https://kelumi.test/?oauth_route=register&oauth_onboarding=1&post=p1', user);
  expect(isOpen()).toBe(false);
  expect(address()).toBe('https://kelumi.test/?post=p1');
});

test('an unfinished onboarding opens once and can be closed', async () => {
  const { closeOnboarding, isOpen, address } = await open('https://kelumi.test/register', { ...user, onboardingStatus: 'in_progress' });
  expect(isOpen()).toBe(true);
  expect(closeOnboarding()).toBe(true);
  expect(isOpen()).toBe(false);
  expect(address()).toBe('https://kelumi.test/');
  const { authService } = await import('#/services/auth/index.ts');
  await authService.init();
  expect(isOpen()).toBe(false);
});
