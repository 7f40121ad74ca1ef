import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakePage } from '#/services/testPage.ts';

let page: ReturnType<typeof fakePage>;
beforeEach(() => {
  vi.useFakeTimers();
  vi.resetModules();
  vi.spyOn(console, 'warn').mockReturnValue();
  page = fakePage();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('a part that fails to load starts the page anew, but not again and again', async () => {
  const { recoverFromFailedLoads } = await import('./guards.ts');
  const reload = vi.fn();
  recoverFromFailedLoads(reload);
  const fail = () => page.window.dispatchEvent(new Event('vite:preloadError'));
  fail();
  fail();
  expect(reload).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(5000);
  fail();
  expect(reload).toHaveBeenCalledTimes(2);
});

test('errors of browser extensions reach nobody, those of the app do', async () => {
  const { ignoreExtensionErrors } = await import('./guards.ts');
  ignoreExtensionErrors();
  const heard = vi.fn();
  page.window.addEventListener('error', heard);
  page.window.addEventListener('unhandledrejection', heard);
  const raise = (type: string, fields: object) => {
    const event = Object.assign(new Event(type, { cancelable: true }), fields);
    page.window.dispatchEvent(event);
    return event.defaultPrevented;
  };
  expect(raise('error', { message: 'x is undefined', filename: 'chrome-extension://abc/inpage.js' })).toBe(true);
  expect(raise('unhandledrejection', { reason: new Error('Failed to connect to MetaMask') })).toBe(true);
  expect(raise('unhandledrejection', { reason: 'window.ethereum is taken' })).toBe(true);
  expect(heard).not.toHaveBeenCalled();
  expect(raise('error', { message: 'x is undefined', filename: 'https://kelumi.test/index.js' })).toBe(false);
  expect(raise('unhandledrejection', { reason: undefined })).toBe(false);
  expect(heard).toHaveBeenCalledTimes(2);
});
