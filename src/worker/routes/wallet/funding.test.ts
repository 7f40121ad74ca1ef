/*
 * Tests wallet funding through the HTTP API against a fake payment provider: opening a checkout,
 * rejecting bad requests, failing deposits and reconciling payments. The tests share one app, one
 * database and one provider, so each creates its own people and the hook after each test clears
 * the provider's replies and request log. A test that changes env has to restore it itself.
 * Amounts in requests are in naira, while stored amounts and balances are in kobo, 100 to the
 * naira.
 */
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { type DepositRow, FUNDING_PRODUCT } from '../../payments/deposits.ts';
import { createTestApp, type TestPerson } from '../../testing/api.ts';
import { type Reply, startTestProvider } from '../../testing/paymentProvider.ts';

const provider = await startTestProvider();
afterAll(provider.stop);
// Requests are checked by index and by count, so leftovers from an earlier test would shift them.
// Setting the length to 0 empties the same array that the provider writes to.
afterEach(() => {
  vi.restoreAllMocks();
  provider.reply = undefined;
  provider.requests.length = 0;
});

/**
 * The doubled slash in APP_URL is deliberate: the first test expects return URLs with exactly one
 * slash after the host.
 */
const { api, person, db, env } = createTestApp({
  ...provider.settings,
  APP_URL: 'https://app.test//',
  VITE_PLACEHOLDER_EMAIL_DOMAIN: 'none.test',
});
/**
 * The default of 50 naira is the smallest amount accepted, and fields in body override it.
 */
const fund = (user: TestPerson, body: Record<string, unknown> = {}) =>
  api('POST /api/wallet/fund/initialize', { ...user, body: { amountNaira: 50, ...body } });
const rowOf = (reference: string) => db.first<DepositRow>('SELECT * FROM financial_transactions WHERE reference = ?', reference);
const balance = async (user: TestPerson) => (await db.getWallet(user.id))?.balance_kobo;

test('each provider opens its hosted checkout for a pending deposit', async () => {
  const ada = await person('ada', { email: 'ada@mail.test' });
  const paystack = (await fund(ada, { provider: 'card', clientReference: ' dep_1 ' })).data;
  expect(paystack).toEqual({
    initialized: true,
    reference: expect.stringMatching(/^kld_[0-9a-f]{32}$/),
    amountNaira: 50,
    currency: 'NGN',
    provider: 'paystack',
    authorizationUrl: 'https://checkout.paystack.com/abc',
    accessCode: 'abc',
  });
  const { reference } = paystack;
  const metadata = { product: FUNDING_PRODUCT, userId: ada.id, internalReference: reference };
  // Paystack is sent kobo, so 50 naira arrives as 5000. Flutterwave is sent naira, so the deposit
  // of 100 below arrives as 100.
  expect(provider.requests[0]).toMatchObject({
    headers: { authorization: `Bearer ${provider.settings.PAYSTACK_SECRET_KEY}` },
    body: { email: 'ada@mail.test', amount: 5000, reference, currency: 'NGN', callback_url: 'https://app.test/', metadata },
  });
  expect(await rowOf(reference)).toMatchObject({
    status: 'pending',
    amount_kobo: 5000,
    paystack_reference: reference,
    sender_user_id: null,
  });

  // The amount is sent as text here, which is accepted like a number.
  const flutterwave = (await fund(ada, { provider: 'flutterwave', amountNaira: '100' })).data;
  expect(flutterwave).toMatchObject({ provider: 'flutterwave', reference: expect.stringMatching(/^klw_/), accessCode: null });
  expect(provider.requests[1]?.body).toMatchObject({
    tx_ref: flutterwave.reference,
    amount: 100,
    redirect_url: 'https://app.test/?payment=flutterwave',
    customer: { email: 'ada@mail.test', name: 'ada' },
    meta: { ...metadata, internalReference: flutterwave.reference },
  });
  // Without APP_URL the Paystack request leaves out its callback, while the Flutterwave request
  // still carries a full redirect URL.
  env.APP_URL = '';
  await fund(ada);
  await fund(ada, { provider: 'flutterwave' });
  env.APP_URL = 'https://app.test';
  expect(provider.requests[2]?.body).not.toHaveProperty('callback_url');
  expect(provider.requests[3]?.body.redirect_url).toBe('https://app.test/?payment=flutterwave');
});

test('invalid funding requests are rejected before anything is stored', async () => {
  const ben = await person('ben', { email: 'ben@mail.test' });
  // Each case breaks one rule. 1e15 is a whole number, but in kobo it would be 1e17, beyond the
  // largest safe integer of about 9e15.
  const cases: [TestPerson, Record<string, unknown>, number, string][] = [
    [ben, { amountNaira: 49 }, 400, 'INVALID_AMOUNT'],
    [ben, { amountNaira: 50.5 }, 400, 'INVALID_AMOUNT'],
    [ben, { amountNaira: 'abc' }, 400, 'INVALID_AMOUNT'],
    [ben, { amountNaira: 1e15 }, 400, 'INVALID_AMOUNT'],
    [await person('nomail'), {}, 400, 'EMAIL_REQUIRED'],
    [await person('placeholder', { email: 'p@none.test' }), {}, 400, 'EMAIL_REQUIRED'],
    [ben, { clientReference: 'r'.repeat(101) }, 400, 'INVALID_REFERENCE'],
  ];
  for (const [user, body, status, code] of cases) expect(await fund(user, body)).toMatchObject({ status, error: { code } });
  // Ben's empty history shows that the checks run before a deposit is stored.
  expect(await db.getTransactionHistory(ben.id)).toEqual([]);

  // One hundred characters is the longest reference allowed. Of two simultaneous requests with the
  // same reference one succeeds and the other gets 409, in either order, hence the sorting.
  const request = { clientReference: 'r'.repeat(100) };
  const statuses = (await Promise.all([fund(ben, request), fund(ben, request)])).map((response) => response.status);
  expect(statuses.sort()).toEqual([200, 409]);
  expect((await fund(ben, request)).error?.code).toBe('DUPLICATE_FUNDING_REQUEST');
  // Reusing a reference for another amount is a mismatch, not a duplicate.
  expect((await fund(ben, { ...request, amountNaira: 60 })).error?.code).toBe('REFERENCE_MISMATCH');

  env.FLUTTERWAVE_SECRET_HASH = '';
  expect((await fund(ben, { provider: 'flutterwave' })).error).toEqual({
    code: 'FUNDING_UNAVAILABLE',
    message: 'Flutterwave wallet funding is not configured on the production server.',
  });
  // env is shared, so later tests would find Flutterwave unavailable without this.
  env.FLUTTERWAVE_SECRET_HASH = provider.settings.FLUTTERWAVE_SECRET_HASH;
});

test('an untrusted checkout URL or an unreachable provider fails the deposit', async () => {
  const cleo = await person('cleo', { email: 'cleo@mail.test' });
  const paystack = (data: Record<string, unknown>) => ({ body: { status: true, data } });
  // A null reply stands for a provider that cannot be reached. The last case has a valid checkout
  // URL but names a reference other than the one sent.
  const cases: [Reply | null, string][] = [
    [null, 'PAYMENT_PROVIDER_UNAVAILABLE'],
    [{ body: '<html>' }, 'PAYMENT_INITIALIZATION_FAILED'],
    [paystack({ authorization_url: 'https://checkout.paystack.com/abc', reference: 'another' }), 'PAYMENT_INITIALIZATION_FAILED'],
  ];
  for (const [reply, code] of cases) {
    provider.reply = () => reply;
    expect(await fund(cleo)).toMatchObject({ status: 502, error: { code } });
  }
  // The links fail in turn for plain http, for a host that is really evil.test because the text
  // before the @ is only user information, for a foreign host and for not being text.
  for (const link of ['http://checkout.flutterwave.com/x', 'https://checkout.flutterwave.com@evil.test/x', 'https://evil.test/', 5]) {
    provider.reply = () => ({ body: { status: 'success', data: { link } } });
    expect((await fund(cleo, { provider: 'flutterwave' })).error?.code).toBe('PAYMENT_INITIALIZATION_FAILED');
  }
  const statuses = (await db.getTransactionHistory(cleo.id)).map((row) => row.status);
  // Three Paystack replies and four Flutterwave links make seven deposits, and each must end as
  // failed instead of staying pending.
  expect(statuses).toEqual(Array(7).fill('failed'));
});

/** Marks the deposit as paid at the fake provider. */
async function pay(user: TestPerson, reference: string, change: Record<string, unknown> = {}) {
  const metadata = { product: FUNDING_PRODUCT, userId: user.id, internalReference: reference };
  // change is spread last, so a test can override any field. The lower-case currency shows that
  // its case does not matter.
  provider.payments.set(reference, { status: 'success', reference, amount: 5000, fees: 0, currency: 'ngn', metadata, ...change });
}

test('reconciliation credits confirmed payments once, with the amount of the deposit', async () => {
  const dan = await person('dan', { email: 'dan@mail.test' });
  const references = [];
  for (let index = 0; index < 12; index++) references.push((await fund(dan)).data.reference);
  await fund(dan, { provider: 'flutterwave' });
  // The payer was charged 5075 including 75 in fees, yet the wallet gains the 5000 of the deposit.
  await pay(dan, references[11], { amount: 5075, fees: 75 });
  // The next four payments must not be credited: another user's id, another currency, one kobo too
  // little and an unfinished payment.
  await pay(dan, references[10], { metadata: { product: FUNDING_PRODUCT, userId: 'usr_other', internalReference: references[10] } });
  await pay(dan, references[9], { currency: 'USD' });
  await pay(dan, references[8], { amount: 4999 });
  await pay(dan, references[7], { status: 'abandoned' });
  await pay(dan, references[0]);

  const reconcile = async () => (await api('POST /api/wallet/fund/reconcile', dan)).data;
  // Both runs see the same paid deposit. A sum of 1 means that only one of them credited it,
  // whichever came first.
  const both = await Promise.all([reconcile(), reconcile()]);
  expect(both[0].verified + both[1].verified).toBe(1);
  expect(both[0].checked).toBe(10);
  expect(await balance(dan)).toBe(5000);
  const settled = await rowOf(references[11]);
  expect(settled?.status).toBe('successful');
  expect(JSON.parse(settled?.metadata ?? '')).toMatchObject({ provider: 'paystack', providerGrossAmountKobo: 5075, providerFeesKobo: 75 });

  // With one deposit settled, the second oldest enters the window of ten. The oldest, which is paid, does not.
  expect(await reconcile()).toEqual({ checked: 10, verified: 0, stillPending: 10 });
});

test.each([
  ['GET /api/wallet/me', 2000],
  ['POST /api/wallet/fund/reconcile', 5000],
])('%s verifies all deposits at once and waits at most %i ms', async (line, milliseconds) => {
  const emma = await person(`emma${milliseconds}`, { email: `emma${milliseconds}@mail.test` });
  provider.requests.length = 0;
  expect((await api('GET /api/wallet/me', emma)).data).toMatchObject({ availableKobo: 0, lockedKobo: 0, currency: 'NGN' });
  // With no pending deposits, reading the wallet does not contact the provider.
  expect(provider.requests).toEqual([]);
  for (let index = 0; index < 3; index++) await pay(emma, (await fund(emma)).data.reference);
  // Clears the initialization requests, because the reply below counts requests to decide which
  // verifications stay silent.
  provider.requests.length = 0;

  // The first two requests are never answered: the one deadline ends them after the third has succeeded.
  const deadline = new AbortController();
  // Hands out a signal that the test aborts itself, so that it need not wait for the real time
  // limit.
  const timeout = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(deadline.signal);
  provider.reply = () => (provider.requests.length < 3 ? 'silence' : undefined);
  const response = api(line, emma);
  // Aborting before the third deposit is credited could cut off that verification too.
  await vi.waitUntil(async () => (await balance(emma)) === 5000);
  deadline.abort();
  expect((await response).data).toMatchObject(
    line.startsWith('GET') ? { availableKobo: 5000 } : { checked: 3, verified: 1, stillPending: 2 },
  );
  // Exactly one call proves that the deposits share one deadline rather than waiting one after
  // another.
  expect(timeout).toHaveBeenCalledExactlyOnceWith(milliseconds);
  // The mocked signal is already aborted, so the requests below need the real timeout back.
  vi.restoreAllMocks();

  provider.reply = undefined;
  // Four parallel reads settle the two remaining deposits. The total of 150 naira, three times 50,
  // shows that none was credited twice.
  const summaries = await Promise.all(Array.from({ length: 4 }, () => api('GET /api/wallet/', emma)));
  expect(summaries.map(({ status }) => status)).toEqual([200, 200, 200, 200]);
  const { availableNaira, recentTransactions } = (await api('GET /api/wallet', emma)).data;
  expect(availableNaira).toBe(150);
  expect(recentTransactions[0]).toMatchObject({ type: 'deposit', direction: 'in', status: 'successful', amount: 50, person: null });
});
