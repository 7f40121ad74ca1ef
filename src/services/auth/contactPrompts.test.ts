/*
 * Checks when the e-mail and phone prompts fall due, passing explicit times instead of relying on
 * the clock. The first test follows one user's record across two page loads, because a return on
 * the load that registered the user does not count. The second shows that only a completed e-mail
 * prompt starts the wait for the phone prompt.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakePage } from '../testing/fakePage.ts';

/**
 * Evaluating the module again gives a new `bootId`, as a page load would, while the stored records
 * stay.
 */
const load = async () => {
  vi.resetModules();
  return (await import('./contactPrompts.ts')).ProgressiveContactManager;
};
beforeEach(() => void fakePage());

test('the e-mail prompt is due once, a minute after registration or the latest return', async () => {
  let prompts = await load();
  expect(prompts.getEmailBannerEligibleAt('ada', false)).toBeNull();
  prompts.recordRegistration('ada', 1000);
  expect([prompts.getEmailBannerEligibleAt('ada', false), prompts.getEmailBannerEligibleAt('ada', true)]).toEqual([61_000, null]);
  prompts.recordAppReturnIfApplicable('ada', 5000);
  expect(prompts.getEmailBannerEligibleAt('ada', false)).toBe(61_000);

  prompts = await load();
  prompts.recordAppReturnIfApplicable('ada', 30_000);
  // The first return put this load's id on the record, so this one changes nothing: 30_000 +
  // 60_000 = 90_000.
  prompts.recordAppReturnIfApplicable('ada', 40_000);
  expect(prompts.getEmailBannerEligibleAt('ada', false)).toBe(90_000);
  prompts.recordVisibilityReturn('ada', 50_000);
  expect(prompts.getEmailBannerEligibleAt('ada', false)).toBe(110_000);

  prompts.markEmailBannerShown('ada', 111_000);
  prompts.markEmailBannerShown('ada', 112_000);
  expect(prompts.getRecord('ada')?.emailBannerShownAt).toBe(111_000);
  expect(prompts.getEmailBannerEligibleAt('ada', false)).toBeNull();
});

test('the phone prompt is due once, five minutes after an e-mail address is given', async () => {
  const prompts = await load();
  prompts.recordRegistration('ada', 1000);
  prompts.markEmailBannerClosed('ada', false, 2000);
  expect(prompts.getPhoneBannerEligibleAt('ada', false)).toBeNull();
  prompts.markEmailBannerClosed('ada', true, 3000);
  prompts.recordVisibilityReturn('ada', 9000);
  expect([prompts.getPhoneBannerEligibleAt('ada', false), prompts.getPhoneBannerEligibleAt('ada', true)]).toEqual([303_000, null]);
  // Closing a prompt that was not marked as shown also fills in its shown time, so it is not due
  // again.
  prompts.markPhoneBannerClosed('ada', false, 304_000);
  expect(prompts.getPhoneBannerEligibleAt('ada', false)).toBeNull();
  expect(prompts.recordRegistration('ada', 400_000).phoneBannerShownAt).toBeNull();
});
