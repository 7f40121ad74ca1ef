/*
 * Runs the save and contact-code functions against a fake page with a stored token and canned
 * server responses. Each test signs in through `authService.init` first, then checks both the
 * reported failure and what it left behind: no write request in one case, no pending celebration
 * in the other.
 */
import { expect, test } from 'vitest';
import { ada, openPage } from '#/services/testing/authPage.ts';
import { errorResponse } from '#/services/testing/fakePage.ts';

const stored = { kelumi_token: 'ada-token' };

// Setting the status back to `loading` after `init` recreates the moment when the session is being
// checked. `saveProfile` reports this as a failed result, whereas `sendContactCode` rejects.
test('nothing is saved while this tab is still finding out whose token it holds', async () => {
  const { authService, sent } = await openPage({ stored, handlers: { 'GET /api/auth/me': () => ({ authenticated: true, user: ada }) } });
  const { publish } = await import('#/services/auth/authState.ts');
  const { saveProfile } = await import('./saveProfile.ts');
  const { sendContactCode } = await import('./contactCodes.ts');
  await authService.init();
  publish({ status: 'loading' });
  expect(await saveProfile({ bio: 'Drums' })).toMatchObject({ success: false });
  await expect(sendContactCode('email', 'ada@mail.test')).rejects.toThrow('nothing was saved');
  // The single GET is the session check made by `init`. A POST or PATCH in this list would mean
  // that a change went out under an unconfirmed account.
  expect(sent.map(({ method }) => method)).toEqual(['GET']);
});

// The contact request succeeds and the code request fails with 503, so the number is accepted
// before the failure. The pending celebration must still be null at the end.
test('a phone number whose code is refused is not celebrated', async () => {
  const handlers = {
    'GET /api/auth/me': () => ({ authenticated: true, user: ada }),
    'POST /api/auth/contact': () => ({ user: ada }),
    'POST /api/auth/otp/send': () => errorResponse(503, 'PHONE_OTP_UNAVAILABLE', 'Not available.'),
  };
  const { authService } = await openPage({ stored, handlers });
  const { sendContactCode } = await import('./contactCodes.ts');
  await authService.init();
  await expect(sendContactCode('phone', '+2348031234567')).rejects.toThrow('Not available.');
  expect(authService.getAuthState().pendingPhoneCelebration).toBeNull();
});
