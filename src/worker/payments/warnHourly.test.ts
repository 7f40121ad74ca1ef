/*
 * Provokes four key problems through the app's own endpoints and compares the exact console lines,
 * which therefore cannot contain a key. `warnHourly` remembers its messages for the whole module,
 * so the test controls the date to decide when an hour has passed.
 */
import { afterAll, expect, test, vi } from 'vitest';
import { createTestApp } from '../testing/api.ts';
import { startTestProvider } from '../testing/paymentProvider.ts';

const provider = await startTestProvider();
afterAll(provider.stop);

test('wrong and missing payment keys are logged once an hour, without the keys', async () => {
  const log = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Other tests may have caused the same lines in this hour.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_600_000 });
  const { api, person } = createTestApp(provider.settings);
  const ada = await person('ada', { email: 'ada@mail.test' });
  // Without provider settings there is no Paystack key, which gives a different message than a
  // wrong signature.
  const unconfigured = createTestApp();
  const causeAll = async () => {
    provider.reply = () => ({ status: 401, body: { status: false, message: 'Invalid key' } });
    expect((await api('POST /api/wallet/fund/initialize', { ...ada, body: { amountNaira: 50 } })).status).toBe(502);
    await api('POST /api/webhooks/paystack', { body: {}, headers: { 'x-paystack-signature': 'wrong' } });
    await api('POST /api/webhooks/flutterwave', { body: {}, headers: { 'verif-hash': 'wrong' } });
    await unconfigured.api('POST /api/webhooks/paystack');
  };
  const lines = [
    `[KELUMI_PAYMENT] ${new URL(provider.settings.PAYSTACK_API_BASE_URL).host} responded with 401. Check its secret key.`,
    '[KELUMI_PAYMENT] A webhook event of Paystack was refused: Invalid Paystack webhook signature.',
    '[KELUMI_PAYMENT] A webhook event of Flutterwave was refused: Invalid Flutterwave webhook signature.',
    '[KELUMI_PAYMENT] A webhook event of Paystack was refused: Paystack webhook verification is not configured.',
  ];
  await causeAll();
  // The second round falls within the same hour and must add no line.
  await causeAll();
  expect(log.mock.calls.flat()).toEqual(lines);
  // The faked date stands still between calls, so exactly 3,600,000 ms have passed. `warnHourly`
  // stays quiet only below that, so each message is due again.
  vi.setSystemTime(Date.now() + 3_600_000);
  await causeAll();
  expect(log.mock.calls.flat()).toEqual([...lines, ...lines]);
  vi.useRealTimers();
  vi.restoreAllMocks();
});
