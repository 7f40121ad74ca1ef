/*
 * Runs the Google sign-in of the Android app from `continueWithProvider` to the server request,
 * with a mocked Capacitor plugin as the dialog. Each row gives the dialog's behaviour and the
 * outcome expected from it.
 */
import { expect, test, vi } from 'vitest';
import { obi, openPage } from '../testing/authPage.ts';

const plugin = { initialize: vi.fn(async () => {}), login: vi.fn() };
// The factory reads `plugin` only when `registerPlugin` is called, which happens once a test's
// sign-in imports `phoneGoogle.ts`.
vi.mock('@capacitor/core', () => ({ Capacitor: { getPlatform: () => 'android' }, registerPlugin: () => plugin }));
vi.spyOn(console, 'error').mockImplementation(() => {});

test.each([
  [async () => ({ result: { idToken: 'i' } }), { success: true, user: { id: obi.id } }],
  [async () => ({ result: {} }), { success: false, error: 'Google sign-in did not return an ID token.' }],
  [() => Promise.reject({ error: 'Sheet was DISMISSED' }), { success: false, cancelled: true }],
  [() => Promise.reject(new Error('No network')), { success: false, error: 'Could not complete Google sign-in.' }],
])('the Android app signs in through its native dialog (%#)', async (dialog, outcome) => {
  const handlers = { 'POST /api/auth/google': () => ({ token: 'obi-token', user: obi }) };
  const { authService, sent } = await openPage({ handlers });
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true });
  plugin.login.mockImplementation(dialog);
  expect(await authService.continueWithProvider('google', 'register')).toMatchObject(outcome);
  // Only a dialog that gave an ID token may lead to a request.
  expect(sent.map(({ body }) => body)).toEqual(outcome.success ? [{ idToken: 'i', intent: 'register' }] : []);
});
