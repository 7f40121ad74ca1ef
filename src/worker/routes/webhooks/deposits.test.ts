/*
 * Creates deposits through the API and settles them with webhook events built by a local test
 * provider. That provider also answers lookups from its `payments` map, counts the requests it
 * gets, and can have its answer replaced through `reply`. The tests check that an event needs
 * proof of its sender, that a deposit is credited once however its news arrives, and that a
 * Flutterwave event only leads to a lookup whose result decides.
 */
import { afterAll, afterEach, expect, test } from 'vitest';
import { FUNDING_PRODUCT } from '../../payments/deposits.ts';
import type { Fields } from '../../payments/provider.ts';
import { createTestApp, type TestPerson } from '../../testing/api.ts';
import { startTestProvider } from '../../testing/paymentProvider.ts';

const provider = await startTestProvider();
afterAll(provider.stop);
// A replaced answer would otherwise leak into the next test if an expectation fails before it is
// reset.
afterEach(() => {
  provider.reply = undefined;
});

const { api, person, db } = createTestApp(provider.settings);
const balance = async (who: TestPerson) => (await db.getWallet(who.id))?.balance_kobo;
const statusOf = async (reference: string) =>
  (await db.first('SELECT status FROM financial_transactions WHERE reference = ?', reference))?.status;

async function deposit(who: TestPerson, name: 'paystack' | 'flutterwave'): Promise<string> {
  return (await api('POST /api/wallet/fund/initialize', { ...who, body: { amountNaira: 5000, provider: name } })).data.reference;
}

const paystack = async (event: string, data: Fields) => api('POST /api/webhooks/paystack', await provider.paystackEvent(event, data));

test('only events that prove their sender are heard', async () => {
  // The non-ASCII text makes sure that the signature is checked over the same UTF-8 bytes that
  // were sent.
  const signed = await provider.paystackEvent('transfer.success', { note: 'ünïcödé' });
  const signature = signed.headers['x-paystack-signature'];
  const send = (body: string, value?: string) =>
    api('POST /api/webhooks/paystack/', { body, headers: value ? { 'x-paystack-signature': value } : {} });
  // The hex signature is accepted in upper case, and the path with a trailing slash. An event type
  // that needs no action is still acknowledged.
  expect((await send(signed.body, signature.toUpperCase())).data).toEqual({ received: true, event: 'transfer.success', processed: false });
  expect(await send(signed.body)).toMatchObject({ status: 401, error: { code: 'UNAUTHORIZED_WEBHOOK' } });
  // The same JSON, written with one more blank.
  expect(await send(signed.body.replace(':', ': '), signature)).toMatchObject({ status: 403, error: { code: 'INVALID_SIGNATURE' } });

  const flutterwave = (headers: Record<string, string>) => api('POST /api/webhooks/flutterwave', { body: {}, headers });
  expect((await flutterwave({})).status).toBe(401);
  expect((await flutterwave({ 'verif-hash': 'wrong' })).status).toBe(403);
  // This app has no provider settings. The missing secret is reported before the missing
  // signature, so these requests get 503 and not 401.
  const bare = createTestApp();
  for (const name of ['paystack', 'flutterwave'])
    expect(await bare.api(`POST /api/webhooks/${name}`)).toMatchObject({ status: 503, error: { code: 'WEBHOOK_SECRET_MISSING' } });
  expect((await api('GET /api/webhooks/paystack')).error?.message).toBe('Route not found: GET /api/webhooks/paystack');
});

test('a Paystack deposit is credited once, however often and by whomever it is told', async () => {
  const ada = await person('ada', { email: 'ada@mail.test' });
  const reference = await deposit(ada, 'paystack');
  const metadata = { product: FUNDING_PRODUCT, userId: ada.id, internalReference: reference };
  // The customer paid 507,500 kobo including 7,500 in fees, which leaves the 500,000 of the
  // deposit.
  const payment = { reference, status: 'success', amount: 507_500, fees: 7500, currency: 'NGN', metadata };
  const charge = async (change: Fields = {}) => (await paystack('charge.success', { ...payment, ...change })).data;

  // Each entry changes one part of the valid payment. With 500,001 kobo paid, only 492,501 would
  // remain after the fees.
  const refused: [Fields, string][] = [
    [{ metadata: { ...metadata, userId: ' ' } }, 'MISSING_FUNDING_REFERENCE_OR_USER'],
    [{ reference: 'kld_other' }, 'NO_MATCHING_FUNDING_RECORD'],
    [{ amount: 500_001 }, 'PAYMENT_DETAILS_MISMATCH'],
    [{ currency: 'USD' }, 'PAYMENT_DETAILS_MISMATCH'],
    [{ status: 'failed' }, 'PAYMENT_DETAILS_MISMATCH'],
    [{ metadata: { ...metadata, userId: 'usr_other' } }, 'PAYMENT_DETAILS_MISMATCH'],
    [{ metadata: {} }, 'dedicated_account_deposits_not_enabled'],
  ];
  for (const [change, reason] of refused) expect(await charge(change)).toMatchObject({ processed: false, reason });
  // A refused event must not close the deposit, because the right payment below still has to
  // settle it.
  expect(await statusOf(reference)).toBe('pending');

  provider.payments.set(reference, payment);
  // Three webhooks and a reconcile request compete for the same deposit, and just one of them may
  // credit it.
  await Promise.all([charge(), charge(), api('POST /api/wallet/fund/reconcile', ada), charge()]);
  expect(await balance(ada)).toBe(500_000);
  expect(await charge()).toEqual({
    received: true,
    event: 'charge.success',
    reference,
    processed: true,
    duplicate: true,
    walletCredited: true,
  });
  expect(await balance(ada)).toBe(500_000);
});

test('a Flutterwave deposit is settled by what the provider itself says', async () => {
  const ben = await person('ben', { email: 'ben@mail.test' });
  const reference = await deposit(ben, 'flutterwave');
  const paid = { id: 11, tx_ref: reference, flw_ref: 'FLW-1', status: 'successful', currency: 'NGN', amount: 5000 };
  // Two payment attempts belong to the same deposit: 10 was declined and 11 went through.
  provider.payments.set('10', { ...paid, id: 10, status: 'failed' });
  provider.payments.set('11', paid);
  const tell = (id: unknown) => api('POST /api/webhooks/flutterwave', provider.flutterwaveEvent(id));

  // The count is taken first to show that an irrelevant event type and malformed ids are turned
  // away without asking the provider.
  const asked = provider.requests.length;
  expect((await api('POST /api/webhooks/flutterwave', provider.flutterwaveEvent(11, 'transfer.completed'))).data.ignored).toBe(true);
  for (const id of [undefined, '..', '11/../10', -1])
    expect(await tell(id)).toMatchObject({ status: 400, error: { code: 'INVALID_WEBHOOK_PAYLOAD' } });
  expect(provider.requests).toHaveLength(asked);
  // A payment unknown to the provider and an unusable answer from it give different codes.
  expect((await tell(99)).error?.code).toBe('PROVIDER_VERIFICATION_FAILED');
  provider.reply = () => null;
  expect((await tell(11)).error?.code).toBe('PROVIDER_VERIFICATION_UNAVAILABLE');
  provider.reply = undefined;

  // A declined card leaves the deposit open for the next attempt of the same checkout.
  expect((await tell(10)).data).toMatchObject({ processed: false, reason: 'verified_transaction_mismatch' });
  // The id may arrive as a number or as a string, and the overlapping events still credit 500,000
  // kobo once.
  await Promise.all([tell(11), tell('11'), tell(11)]);
  expect(await balance(ben)).toBe(500_000);
  expect((await tell(11)).data).toEqual({ received: true, provider: 'flutterwave', processed: true, duplicate: true, reference });

  const second = await deposit(ben, 'flutterwave');
  // A successful payment of the wrong amount, 5000.5 instead of 5000, closes the deposit as
  // failed, unlike a declined card. The matching payment 13 then comes too late and is refused.
  provider.payments.set('12', { ...paid, id: 12, tx_ref: second, amount: 5000.5 });
  provider.payments.set('13', { ...paid, id: 13, tx_ref: second });
  expect((await tell(12)).data.reason).toBe('verified_transaction_mismatch');
  expect(await statusOf(second)).toBe('failed');
  expect((await tell(13)).data.reason).toBe('deposit_not_pending');
  provider.payments.set('14', { ...paid, tx_ref: 'klw_unknown' });
  expect((await tell(14)).data.reason).toBe('no_matching_kelumi_deposit');
  // Only the first deposit was ever credited.
  expect(await balance(ben)).toBe(500_000);
});
