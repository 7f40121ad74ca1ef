/*
 * Dispatches made-up error events on a fake page and checks which ones the guard stops. An event
 * counts as swallowed when its default is prevented and a later listener does not hear it.
 */
import { expect, test, vi } from 'vitest';
import { fakePage } from '#/services/testing/fakePage.ts';
import { ignoreExtensionErrors } from './guards.ts';

test("errors from browser extensions are swallowed, and the app's own are not", () => {
  const page = fakePage();
  ignoreExtensionErrors();
  // Registered after the guard, because stopImmediatePropagation holds back only the listeners
  // that come later.
  const listener = vi.fn();
  page.window.addEventListener('error', listener);
  page.window.addEventListener('unhandledrejection', listener);
  const raise = (type: string, fields: object) => {
    // Without cancelable, defaultPrevented would stay false.
    const event = Object.assign(new Event(type, { cancelable: true }), fields);
    page.window.dispatchEvent(event);
    return event.defaultPrevented;
  };
  expect(raise('error', { message: 'x is undefined', filename: 'chrome-extension://abc/inpage.js' })).toBe(true);
  expect(raise('unhandledrejection', { reason: new Error('Failed to connect to MetaMask') })).toBe(true);
  expect(raise('unhandledrejection', { reason: 'window.ethereum is taken' })).toBe(true);
  expect(listener).not.toHaveBeenCalled();
  expect(raise('error', { message: 'x is undefined', filename: 'https://kelumi.test/index.js' })).toBe(false);
  // A missing reason becomes an empty text, which matches no marker.
  expect(raise('unhandledrejection', { reason: undefined })).toBe(false);
  expect(listener).toHaveBeenCalledTimes(2);
});
