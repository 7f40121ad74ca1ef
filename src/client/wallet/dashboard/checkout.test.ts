import { beforeEach, expect, test } from 'vitest';
import { fakeApi, fakePage } from '#/services/testing/fakePage.ts';
import { requestCheckout } from './checkout.ts';

beforeEach(() => void fakePage());

test.each(['', '49', '50.5', '1e30'])('refuses the amount "%s" without a request', async (amount) => {
  const sent = fakeApi(() => ({}));
  await expect(requestCheckout('paystack', amount)).rejects.toThrow('at least ₦50');
  expect(sent).toEqual([]);
});

test.each([
  undefined,
  'http://checkout.paystack.com/a',
  'https://checkout.paystack.com.evil.example/a',
  'https://checkout.paystack.com@evil.example/a',
  'https://checkout.flutterwave.com/a',
])('refuses to send a Paystack user to %s', async (authorizationUrl) => {
  fakeApi(() => ({ authorizationUrl }));
  await expect(requestCheckout('paystack', '50')).rejects.toThrow('invalid checkout address');
});

test("accepts the chosen provider's page", async () => {
  const sent = fakeApi(() => ({ authorizationUrl: 'https://checkout.flutterwave.com/a' }));
  expect(await requestCheckout('flutterwave', '50')).toBe('https://checkout.flutterwave.com/a');
  expect(sent[0]?.body).toEqual({ amountNaira: 50, provider: 'flutterwave', clientReference: expect.stringMatching(/^dep_[0-9a-f]{32}$/) });
});
