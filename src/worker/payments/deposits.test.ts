/*
 * Drives deposits end to end through the app's own API, against a local payment provider whose
 * answers each test scripts. A deposit is opened first, then a transaction is registered in
 * `provider.payments`, and a webhook, a reconciliation or a wallet read makes the app notice it.
 * The checks read the wallet, the ledger and the incident table afterwards. Paystack amounts are
 * in kobo and Flutterwave amounts in naira, so 500,000 and 5,000 are the same deposit.
 */
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import type { Fields } from '../../server/values.ts';
import { createTestApp, type TestPerson } from '../testing/api.ts';
import { startTestProvider } from '../testing/paymentProvider.ts';
import { FUNDING_PRODUCT } from './deposits.ts';

/**
 * Has to be running before the app is created below, because the app is configured with its
 * settings.
 */
const provider = await startTestProvider();
afterAll(provider.stop);
// The provider is shared, so a scripted reply or a silenced `console.error` would otherwise leak
// into the next test.
afterEach(() => {
  provider.reply = undefined;
  vi.restoreAllMocks();
});

/**
 * The tests share this app and its database. Each test with deposits therefore creates its own
 * person and uses transaction ids that no other test uses.
 */
const { api, person, db } = createTestApp(provider.settings);
const balance = async (user: TestPerson) => (await db.getWallet(user.id))?.balance_kobo;
/**
 * Reads the ledger directly, because loading the wallet through the API also asks the provider and
 * could change the status being checked.
 */
const statusOf = async (reference: string) =>
  (await db.first('SELECT status FROM financial_transactions WHERE reference = ?', reference))?.status;

/**
 * Only opens the deposit, for 500,000 kobo, and returns its reference. Nothing is paid until a
 * test reports a payment with that reference.
 */
async function deposit(user: TestPerson, name: 'paystack' | 'flutterwave'): Promise<string> {
  return (await api('POST /api/wallet/fund/initialize', { ...user, body: { amountNaira: 5000, provider: name } })).data.reference;
}

const paystack = async (event: string, data: Fields) => api('POST /api/webhooks/paystack', await provider.paystackEvent(event, data));

test('webhooks are accepted only with a valid signature', async () => {
  // The accented letters take more bytes than characters, so the signature matches only if both
  // sides encode the body in the same way.
  const signed = await provider.paystackEvent('transfer.success', { note: 'ünïcödé' });
  const signature = signed.headers['x-paystack-signature'];
  const send = (body: string, value?: string) =>
    api('POST /api/webhooks/paystack/', { body, headers: value ? { 'x-paystack-signature': value } : {} });
  // Neither the upper-case hex digits nor the trailing slash of the path may matter. The event
  // itself is authentic but moves no deposit, hence `processed: false`.
  expect((await send(signed.body, signature.toUpperCase())).data).toEqual({ received: true, event: 'transfer.success', processed: false });
  // A missing signature gives 401, and one that does not match gives 403.
  expect(await send(signed.body)).toMatchObject({ status: 401, error: { code: 'UNAUTHORIZED_WEBHOOK' } });
  // The same JSON with one extra space.
  expect(await send(signed.body.replace(':', ': '), signature)).toMatchObject({ status: 403, error: { code: 'INVALID_SIGNATURE' } });

  const flutterwave = (headers: Record<string, string>) => api('POST /api/webhooks/flutterwave', { body: {}, headers });
  expect((await flutterwave({})).status).toBe(401);
  expect((await flutterwave({ 'verif-hash': 'wrong' })).status).toBe(403);
  // An app without provider settings answers 503 even though these requests carry no signature, so
  // the missing secret is reported before the missing header.
  const bare = createTestApp();
  for (const name of ['paystack', 'flutterwave'])
    expect(await bare.api(`POST /api/webhooks/${name}`)).toMatchObject({ status: 503, error: { code: 'WEBHOOK_SECRET_MISSING' } });
  expect((await api('GET /api/webhooks/paystack')).error?.message).toBe('Route not found: GET /api/webhooks/paystack');
});

test('a Paystack deposit is credited once across repeated webhooks and reconciliation', async () => {
  const ada = await person('ada', { email: 'ada@mail.test' });
  const reference = await deposit(ada, 'paystack');
  const metadata = { product: FUNDING_PRODUCT, userId: ada.id, internalReference: reference };
  // The customer paid the fee on top: 507,500 - 7,500 = 500,000 kobo, which is the amount asked
  // for and the amount credited.
  const payment = { reference, status: 'success', amount: 507_500, fees: 7500, currency: 'NGN', metadata };
  const charge = async (change: Fields = {}) => (await paystack('charge.success', { ...payment, ...change })).data;

  // Each row spoils one part of an otherwise valid payment, so the reason can only come from that
  // part.
  const rejected: [Fields, string][] = [
    [{ metadata: { ...metadata, userId: ' ' } }, 'MISSING_FUNDING_REFERENCE_OR_USER'],
    [{ reference: 'kld_other' }, 'NO_MATCHING_FUNDING_RECORD'],
    [{ amount: 500_001 }, 'PAYMENT_DETAILS_MISMATCH'],
    [{ currency: 'USD' }, 'PAYMENT_DETAILS_MISMATCH'],
    [{ status: 'failed' }, 'PAYMENT_DETAILS_MISMATCH'],
    [{ metadata: { ...metadata, userId: 'usr_other' } }, 'PAYMENT_DETAILS_MISMATCH'],
    [{ metadata: {} }, 'dedicated_account_deposits_not_enabled'],
  ];
  for (const [change, reason] of rejected) expect(await charge(change)).toMatchObject({ processed: false, reason });
  // None of the rejected events may close the deposit, or the valid charge below could no longer
  // be credited.
  expect(await statusOf(reference)).toBe('pending');

  // Reconciliation takes the payment from the provider rather than from an event, so it has to be
  // registered there too.
  provider.payments.set(reference, payment);
  // Three webhooks and a reconciliation race for the same deposit. Crediting it twice would show
  // as 1,000,000 kobo.
  await Promise.all([charge(), charge(), api('POST /api/wallet/fund/reconcile', ada), charge()]);
  expect(await balance(ada)).toBe(500_000);
  // A late repeat still counts as processed, and `duplicate` tells that an earlier delivery did
  // the crediting.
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

test('a Flutterwave deposit is settled from the verified transaction, not from the event', async () => {
  const ben = await person('ben', { email: 'ben@mail.test' });
  const reference = await deposit(ben, 'flutterwave');
  const paid = { id: 11, tx_ref: reference, flw_ref: 'FLW-1', status: 'successful', currency: 'NGN', amount: 5000 };
  provider.payments.set('10', { ...paid, id: 10, status: 'failed' });
  provider.payments.set('11', paid);
  const deliverEvent = (id: unknown) => api('POST /api/webhooks/flutterwave', provider.flutterwaveEvent(id));

  // Remembered to show that the foreign event type and the unusable ids below are turned away
  // without a request to the provider.
  const requestCount = provider.requests.length;
  expect((await api('POST /api/webhooks/flutterwave', provider.flutterwaveEvent(11, 'transfer.completed'))).data.ignored).toBe(true);
  // URL encoding leaves periods as they are, so "." and ".." would change the path of the
  // verification request instead of naming a transaction.
  for (const id of [undefined, '.', '..'])
    expect(await deliverEvent(id)).toMatchObject({ status: 400, error: { code: 'INVALID_WEBHOOK_PAYLOAD' } });
  expect(provider.requests).toHaveLength(requestCount);
  // These ids do reach the provider, which knows none of them. Unencoded, the first would resolve
  // to the path of transaction 10.
  for (const id of ['11/../10', -1, 99])
    expect(await deliverEvent(id)).toMatchObject({ status: 503, error: { code: 'PROVIDER_VERIFICATION_FAILED' } });
  // Each of the three ids caused one request, so the third from the end belongs to the first id.
  // Its slashes are escaped, which keeps it a single path segment.
  expect(provider.requests.at(-3)?.path).toBe('/v3/transactions/11%2F..%2F10/verify');
  provider.reply = () => null;
  expect((await deliverEvent(11)).error?.code).toBe('PROVIDER_VERIFICATION_UNAVAILABLE');
  provider.reply = undefined;

  // A declined card leaves the deposit open for the next attempt of the same checkout.
  expect((await deliverEvent(10)).data).toMatchObject({ processed: false, reason: 'verified_transaction_mismatch' });
  // The id may arrive as a number or as text. Both forms have to lead to the same transaction, and
  // only one of the parallel deliveries may credit it.
  await Promise.all([deliverEvent(11), deliverEvent('11'), deliverEvent(11)]);
  expect(await balance(ben)).toBe(500_000);
  expect((await deliverEvent(11)).data).toEqual({ received: true, provider: 'flutterwave', processed: true, duplicate: true, reference });

  const second = await deposit(ben, 'flutterwave');
  // Half a naira too much. Unlike a declined card, a successful payment of the wrong amount closes
  // the deposit, so the correct payment 13 is then refused.
  provider.payments.set('12', { ...paid, id: 12, tx_ref: second, amount: 5000.5 });
  provider.payments.set('13', { ...paid, id: 13, tx_ref: second });
  expect((await deliverEvent(12)).data.reason).toBe('verified_transaction_mismatch');
  expect(await statusOf(second)).toBe('failed');
  expect((await deliverEvent(13)).data.reason).toBe('deposit_not_pending');
  provider.payments.set('txn_14', { ...paid, tx_ref: 'klw_unknown' });
  expect((await deliverEvent('txn_14')).data.reason).toBe('no_matching_kelumi_deposit');
  expect(await balance(ben)).toBe(500_000);
});

/**
 * Sorted by insertion, so the expected lists below also check the order in which incidents were
 * recorded.
 */
const incidents = (user: TestPerson) =>
  db.list(
    'SELECT kind, provider_transaction_id AS id, amount_kobo AS kobo FROM payment_incidents WHERE user_id = ? ORDER BY rowid',
    user.id,
  );

test('a Flutterwave payment that cannot be credited is recorded and logged once, and changes no wallet', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const cleo = await person('cleo', { email: 'cleo@mail.test' });
  const [paid, failed] = [await deposit(cleo, 'flutterwave'), await deposit(cleo, 'flutterwave')];
  // Delivers the same transaction twice, so that anything recorded per delivery rather than per
  // incident would show up double. Returns whether each delivery counted as processed.
  const deliverTwice = async (id: number, change: Fields) => {
    provider.payments.set(String(id), { id, status: 'successful', currency: 'NGN', amount: 5000, ...change });
    const deliver = () => api('POST /api/webhooks/flutterwave', provider.flutterwaveEvent(id));
    return [await deliver(), await deliver()].map(({ data }) => data.processed);
  };
  expect(await deliverTwice(21, { tx_ref: paid })).toEqual([true, true]);
  // Another transaction for a deposit that is already paid: the money arrived, but may not be
  // credited again.
  expect(await deliverTwice(22, { tx_ref: paid })).toEqual([false, false]);
  // A failed attempt brought no money, so it leaves no incident, and 23 is absent from the list
  // below.
  await deliverTwice(23, { tx_ref: paid, status: 'failed' });
  // 49.99 naira is 4,999 kobo. The mismatch closes this deposit, so the full payment 25 comes too
  // late and is recorded as `deposit_closed`.
  await deliverTwice(24, { tx_ref: failed, amount: 49.99 });
  await deliverTwice(25, { tx_ref: failed });
  await deliverTwice(21, { tx_ref: paid, status: 'refunded' });
  // The response calls the event ignored, yet its refund is recorded: 100 naira, or 10,000 kobo.
  // The helper supplies just the headers here, as `body` is replaced.
  const refund = { event: 'refund.completed', data: { id: 26, tx_ref: paid, amount_refunded: 100 } };
  expect((await api('POST /api/webhooks/flutterwave', { ...provider.flutterwaveEvent(26), body: refund })).data.ignored).toBe(true);

  expect(await incidents(cleo)).toEqual([
    { kind: 'second_payment', id: '22', kobo: 500_000 },
    { kind: 'payment_mismatch', id: '24', kobo: 4999 },
    { kind: 'deposit_closed', id: '25', kobo: 500_000 },
    { kind: 'refund', id: '21', kobo: 500_000 },
    { kind: 'refund', id: '26', kobo: 10_000 },
  ]);
  // Thirteen deliveries led to five incidents, and each was logged once.
  expect(log).toHaveBeenCalledTimes(5);
  expect(log.mock.calls[0]).toEqual(['[KELUMI_PAYMENT_INCIDENT]', expect.stringContaining(paid)]);
  // Recording a refund takes nothing back from the wallet, and the history still holds just the
  // two deposits.
  expect(await balance(cleo)).toBe(500_000);
  expect(await db.getTransactionHistory(cleo.id)).toHaveLength(2);
});

test('a Flutterwave refund that names only the transaction closes the deposit before its charge arrives', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const eve = await person('eve', { email: 'eve@mail.test' });
  const reference = await deposit(eve, 'flutterwave');
  provider.payments.set('41', { id: 41, tx_ref: reference, status: 'successful', currency: 'NGN', amount: 5000 });
  // 42 is the refund's own id and `tx_id` the payment's. Without a `tx_ref`, the deposit has to be
  // found through transaction 41.
  const refund = { event: 'refund.completed', data: { id: 42, tx_id: 41, amount_refunded: 5000 } };
  await api('POST /api/webhooks/flutterwave', { ...provider.flutterwaveEvent(41), body: refund });
  // The provider still reports 41 as successful, so only the earlier refund keeps it from being
  // credited.
  expect((await api('POST /api/webhooks/flutterwave', provider.flutterwaveEvent(41))).data.reason).toBe('deposit_not_pending');
  expect([await statusOf(reference), await balance(eve)]).toEqual(['reversed', 0]);
});

test('after the refund of a first attempt, the next one is credited once, unless it is refunded too', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const fay = await person('fay', { email: 'fay@mail.test' });
  // Adding 100 keeps the refund's id apart from the id of the transaction it returns.
  const refund = (tx_id: number, tx_ref: string) =>
    api('POST /api/webhooks/flutterwave', {
      ...provider.flutterwaveEvent(tx_id),
      body: { event: 'refund.completed', data: { id: tx_id + 100, tx_id, tx_ref, amount_refunded: 5000 } },
    });
  const charge = async (id: number, tx_ref: string, status = 'successful') => {
    provider.payments.set(String(id), { id, tx_ref, status, currency: 'NGN', amount: 5000 });
    return (await api('POST /api/webhooks/flutterwave', provider.flutterwaveEvent(id))).data.processed;
  };
  const [retried, refundedTwice] = [await deposit(fay, 'flutterwave'), await deposit(fay, 'flutterwave')];
  await charge(51, retried, 'failed');
  await refund(51, retried);
  // The refund of 51 does not stop 52, whose repeat counts as processed without a second credit.
  // 51 stays refused even when it is reported as successful later.
  expect([await charge(52, retried), await charge(52, retried), await charge(51, retried)]).toEqual([true, true, false]);

  // Both refunds arrive before the provider knows either transaction, so `tx_ref` is what links
  // them to the deposit.
  for (const id of [61, 62]) await refund(id, refundedTwice);
  expect([await charge(61, refundedTwice), await charge(62, refundedTwice)]).toEqual([false, false]);
  expect([await statusOf(retried), await statusOf(refundedTwice), await balance(fay)]).toEqual(['successful', 'reversed', 500_000]);
});

/** The newest deposit's status in the ledger, and why it is unpaid. */
const newest = async (user: TestPerson) => {
  // Loading the wallet is itself a check with the provider: it can settle the newest deposit
  // before showing it.
  const { status, unpaid } = (await api('GET /api/wallet/me', user)).data.recentTransactions[0];
  return unpaid ? `${status}, ${unpaid}` : status;
};

test('the wallet shows why Paystack has no money, and credits what is paid later', async () => {
  const gus = await person('gus', { email: 'gus@mail.test' });
  const reference = await deposit(gus, 'paystack');
  const metadata = { product: FUNDING_PRODUCT, userId: gus.id, internalReference: reference };
  // Sends no webhook. Whatever changes is found by the wallet request alone.
  const report = async (status: string) => {
    provider.payments.set(reference, { reference, status, amount: 500_000, currency: 'NGN', metadata });
    return newest(gus);
  };
  const reports = ['ongoing', 'abandoned', 'pending', 'failed'];
  const shown = [];
  // One after another, since each report replaces the previous one for the same reference.
  for (const status of reports) shown.push(await report(status));
  // The reason follows the latest report: it disappears when the payment is pending again after
  // being abandoned.
  expect(shown).toEqual(['pending', 'pending, abandoned', 'pending', 'pending, failed']);
  // Without a usable answer, the wallet keeps the last known reason, although the registered
  // payment is already successful.
  provider.reply = () => null;
  expect(await report('success')).toBe('pending, failed');
  provider.reply = undefined;
  // The wallet has to be read first, because that request credits the deposit whose balance is
  // checked next.
  expect([await report('success'), await balance(gus)]).toEqual(['successful', 500_000]);

  const returned = await deposit(gus, 'paystack');
  provider.payments.set(returned, { status: 'reversed' });
  expect(await newest(gus)).toBe('reversed');
});

test('a deposit that Flutterwave reports as failed, or that nobody has paid, ends for the user, and can still be paid', async () => {
  const hal = await person('hal', { email: 'hal@mail.test' });
  // Backdates a deposit, so that the time limit can be tested without waiting.
  const age = (reference: string, minutes: number) =>
    db.change('UPDATE financial_transactions SET created_at = ? WHERE reference = ?', Date.now() - minutes * 60_000, reference);
  const pay = async (reference: string, id: number, status: string) => {
    provider.payments.set(String(id), { id, tx_ref: reference, status, currency: 'NGN', amount: 5000 });
    await api('POST /api/webhooks/flutterwave', provider.flutterwaveEvent(id));
    return newest(hal);
  };
  const declined = await deposit(hal, 'flutterwave');
  expect([await pay(declined, 71, 'failed'), await pay(declined, 72, 'successful')]).toEqual(['pending, failed', 'successful']);

  const left = await deposit(hal, 'flutterwave');
  // Keeps the paid deposit older than the backdated one, which would otherwise no longer be the
  // newest entry.
  await age(declined, 300);
  // 179 and 181 minutes lie on either side of the three hours after which an unpaid deposit is
  // shown as abandoned.
  await age(left, 179);
  expect(await newest(hal)).toBe('pending');
  await age(left, 181);
  expect(await newest(hal)).toBe('pending, abandoned');
  // Being shown as abandoned does not close the deposit. A late payment brings the wallet to 2 ×
  // 500,000 kobo.
  expect([await pay(left, 74, 'successful'), await balance(hal)]).toEqual(['successful', 1_000_000]);
});

test('a wrong Paystack amount and a refunded deposit are recorded once, whether the webhook or reconciliation finds them', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const dan = await person('dan', { email: 'dan@mail.test' });
  const reference = await deposit(dan, 'paystack');
  const metadata = { product: FUNDING_PRODUCT, userId: dan.id, internalReference: reference };
  const payment = { id: 31, reference, status: 'success', amount: 100, currency: 'NGN', metadata };
  provider.payments.set(reference, payment);
  // Reconciliation finds the wrong amount first, so the webhook for the same payment 31 below must
  // not record it again.
  await api('POST /api/wallet/fund/reconcile', dan);
  expect(await incidents(dan)).toHaveLength(1);
  // A repeat of 31, a second wrong payment and a correct one. The wrong amounts leave this deposit
  // open, so 33 is still credited.
  for (const change of [{}, { id: 32 }, { id: 33, amount: 500_000 }]) await paystack('charge.success', { ...payment, ...change });
  // The repeated refund counts once, and the last reference belongs to no deposit, so it adds
  // nothing here. The amount arrives as text and is stored as a number.
  for (const transaction_reference of [reference, reference, 'a plan payment'])
    await paystack('refund.processed', { id: 34, transaction_reference, amount: '500000' });

  expect(await incidents(dan)).toEqual([
    { kind: 'payment_mismatch', id: '31', kobo: 100 },
    { kind: 'payment_mismatch', id: '32', kobo: 100 },
    { kind: 'refund', id: '34', kobo: 500_000 },
  ]);
  // Payment 33 was credited, and the recorded refund did not reduce the balance.
  expect(await balance(dan)).toBe(500_000);
});
