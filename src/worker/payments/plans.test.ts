/*
 * Sends Paystack events to the webhook endpoint of a test app and checks which plans, incidents
 * and commissions end up in its database. Each test first stores a pending payment and then
 * delivers a charge for it, because settlement acts only on a payment already on record. The tests
 * share one app and one provider, so each creates its own people and references to keep its rows
 * apart.
 */
import { afterAll, expect, test, vi } from 'vitest';
import type { Fields } from '../../server/values.ts';
import { createTestApp } from '../testing/api.ts';
import { startTestProvider } from '../testing/paymentProvider.ts';

const provider = await startTestProvider();
afterAll(provider.stop);
const { api, person, db } = createTestApp(provider.settings);
const DAY = 86_400_000;

const charge = async (data: Fields) => api('POST /api/webhooks/paystack', await provider.paystackEvent('charge.success', data));
/**
 * A precision of -4 accepts a difference below 10,000 / 2 = 5,000 ms, since the worker reads the
 * clock at a slightly different moment than the test.
 */
const near = (time: number) => expect.closeTo(time, -4);

/** Stores a pending payment and returns the event data that settles it. */
async function planPayment(userId: string, reference: string, planId = 'creator_pro'): Promise<Fields> {
  // The stored amount has to equal the event's `amount`, or `checkAmount` reports a mismatch. The
  // status is left to the column default, which must be 'pending' for a charge to settle the
  // payment.
  await db.change(
    `INSERT INTO kelumi_subscription_payments (reference, user_id, product_type, plan_id, amount_kobo) VALUES (?, ?, 'creator_tools', ?, 250000)`,
    reference,
    userId,
    planId,
  );
  // `settlePlan` finds the row by reference and `userId`, then compares `productType` and `planId`
  // with it, so these must repeat the stored values.
  const metadata = { product: 'kelumi_platform_subscription', userId, productType: 'creator_tools', planId };
  return { reference, status: 'success', amount: 250_000, fees: 3750, currency: 'NGN', metadata };
}

const planOf = (userId: string) =>
  db.first('SELECT plan_id, status, starts_at, expires_at, is_test FROM kelumi_product_subscriptions WHERE user_id = ?', userId);

test('a renewal extends an active plan and replaces a test period', async () => {
  const now = Date.now();
  // Each case holds a name, the existing period as [start, end, is_test] or null, and the expected
  // start and end, all in days from now. For 'running', the 10 days left are added to the new 30,
  // giving 40, and the start stays at -20. The expired and test periods do not count as running,
  // so theirs restart at 0 and end at 30.
  const cases: [string, [number, number, number] | null, number, number][] = [
    ['new', null, 0, 30],
    ['running', [-20, 10, 0], -20, 40],
    ['expired', [-40, -10, 0], 0, 30],
    ['test', [-1, 10, 1], 0, 30],
  ];
  for (const [name, period, starts, ends] of cases) {
    const { id } = await person(name);
    // The earlier plan is a different one, so finding `creator_pro` afterwards shows that the
    // upsert replaces the plan as well as the period.
    if (period)
      await db.change(
        `INSERT INTO kelumi_product_subscriptions (user_id, product_type, plan_id, starts_at, expires_at, updated_at, is_test)
         VALUES (?, 'creator_tools', 'creator_badge', ?, ?, 1, ?)`,
        id,
        now + period[0] * DAY,
        now + period[1] * DAY,
        period[2],
      );
    const payment = await planPayment(id, `subc_${name}`);
    expect((await charge(payment)).data).toEqual({
      received: true,
      event: 'charge.success',
      processed: true,
      product: 'kelumi_platform_subscription',
    });
    const plan = {
      plan_id: 'creator_pro',
      status: 'active',
      starts_at: near(now + starts * DAY),
      expires_at: near(now + ends * DAY),
      is_test: 0,
    };
    // The name is compared too, so that a failure tells which case it was.
    expect([name, await planOf(id)]).toEqual([name, plan]);
  }
});

test('two payments delivered in parallel are each applied once', async () => {
  const { id } = await person('twice');
  const payments = [await planPayment(id, 'subc_a'), await planPayment(id, 'subc_b')];
  // Four deliveries race for two payments. Several may read the same row as pending, but the
  // conditional UPDATE in `activatePlan` changes it for one of them only, and the plan statement
  // writes nothing unless that UPDATE changed a row.
  const responses = await Promise.all([...payments, ...payments].map(charge));
  expect(responses.filter((response) => response.data.duplicate)).toHaveLength(2);
  // The second payment extends the period of the first: 30 + 30 = 60 days. A duplicate that was
  // applied would give 90 or more.
  expect((await planOf(id))?.expires_at).toEqual(near(Date.now() + 60 * DAY));
});

test('a payment that is refunded before its charge arrives activates no plan, even if the refund then fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { id } = await person('refunded');
  const payment = await planPayment(id, 'subc_refunded');
  for (const event of ['refund.pending', 'refund.failed'])
    await api(
      'POST /api/webhooks/paystack',
      await provider.paystackEvent(event, { transaction_reference: 'subc_refunded', amount: 250_000 }),
    );
  // A payment marked 'refunded' is no longer found by `settlePlan`, which looks only for 'pending'
  // and 'success'.
  expect((await charge(payment)).data.processed).toBe(false);
  expect(await planOf(id)).toBeNull();
  expect(await db.list('SELECT provider_status AS status FROM payment_incidents WHERE user_id = ? ORDER BY rowid', id)).toEqual([
    { status: 'refund.pending' },
    { status: 'refund.failed' },
  ]);
  vi.restoreAllMocks();
});

test('a payment whose plan write fails stays pending for the next delivery', async () => {
  const { id } = await person('retry');
  const payment = await planPayment(id, 'subc_retry');
  // Without its table the plan write fails inside the batch, which also undoes the change of the
  // payment to 'success'.
  await db.db.exec('ALTER TABLE kelumi_product_subscriptions RENAME TO elsewhere');
  expect(await charge(payment)).toMatchObject({ status: 500, error: { code: 'WEBHOOK_ERROR' } });
  await db.db.exec('ALTER TABLE elsewhere RENAME TO kelumi_product_subscriptions');
  // A payment that was already settled would be answered with `duplicate`. Its absence shows that
  // the failed attempt left the payment pending.
  expect((await charge(payment)).data).not.toHaveProperty('duplicate');
  expect((await planOf(id))?.expires_at).toEqual(near(Date.now() + 30 * DAY));
});

test('a payment that does not match its record activates no plan', async () => {
  const { id } = await person('misfit');
  const payment = await planPayment(id, 'subc_misfit');
  const metadata = payment.metadata as Fields;
  // Each change is applied alone to the same pending payment, and for each one `settlePlan` has to
  // return null.
  const mismatches: Fields[] = [
    { amount: 1 },
    { currency: 'KES' },
    { status: 'failed' },
    { reference: 'subc_other' },
    { metadata: { ...metadata, planId: 'creator_elite' } },
    { metadata: { ...metadata, userId: 'usr_other' } },
  ];
  for (const change of mismatches)
    expect((await charge({ ...payment, ...change })).data).toMatchObject({
      processed: false,
      reason: 'dedicated_account_deposits_not_enabled',
    });
  expect(await planOf(id)).toBeNull();
  // Only the wrong amount and the wrong currency leave an incident. A failed charge returns before
  // that check, an unknown reference or user finds no row, and another plan is rejected after the
  // amount has matched.
  expect(await db.list('SELECT amount_kobo, currency FROM payment_incidents WHERE user_id = ? ORDER BY rowid', id)).toEqual([
    { amount_kobo: 1, currency: 'NGN' },
    { amount_kobo: 250_000, currency: 'KES' },
  ]);
});

test('a creator-interaction identity lasts a week or a month', async () => {
  const { id } = await person('likes');
  // The order matters: the monthly payment arrives while the weekly period is running, so it ends
  // after 7 + 30 = 37 days.
  for (const [plan, days] of [
    ['weekly', 7],
    ['monthly', 37],
  ] as const) {
    const reference = `cii_${plan}`;
    await db.change(
      'INSERT INTO creator_interaction_payments (reference, user_id, plan, amount_kobo) VALUES (?, ?, ?, 50000)',
      reference,
      id,
      plan,
    );
    const metadata = { product: 'creator_interaction_identity', userId: id, plan };
    // The event has no currency, which `checkAmount` takes as NGN.
    const { data } = await charge({ reference, status: 'success', amount: 50_000, metadata });
    expect(data).toMatchObject({ processed: true, product: 'creator_interaction_identity' });
    expect(await db.first('SELECT * FROM creator_interaction_subscriptions WHERE user_id = ?', id)).toMatchObject({
      plan,
      status: 'active',
      paystack_reference: reference,
      starts_at: near(Date.now()),
      expires_at: near(Date.now() + days * DAY),
    });
  }
});

test('a referred purchase earns a commission, and a refund reverses it', async () => {
  const [buyer, referrer] = [await person('buyer'), await person('referrer')];
  await db.change(`INSERT INTO growth_campaigns (id, status, participant_share_bps, holding_period_days) VALUES ('c', 'active', 1000, 14)`);
  await db.change(
    `INSERT INTO growth_participants (id, user_id, status, participant_type) VALUES ('p', ?, 'active', 'supporter')`,
    referrer.id,
  );
  await db.change(
    `INSERT INTO growth_attributions (id, campaign_id, participant_id, referred_user_id, status, attributed_at) VALUES ('a', 'c', 'p', ?, 'qualified', 1)`,
    buyer.id,
  );
  const payment = await planPayment(buyer.id, 'subc_referred');
  await charge(payment);
  // A redelivery of a settled payment tries the commission again, which must not add a second one.
  await charge(payment);
  const commission = () => db.first('SELECT commission_kobo, status, refund_status, hold_until FROM growth_commissions');
  // The share of 1000 basis points is taken after the provider's fee: (250,000 - 3,750) × 10% =
  // 24,625.
  expect(await commission()).toEqual({
    commission_kobo: 24_625,
    status: 'pending',
    refund_status: null,
    hold_until: near(Date.now() + 14 * DAY),
  });

  const refund = async (data: Fields) =>
    (await api('POST /api/webhooks/paystack', await provider.paystackEvent('refund.processed', data))).data;
  expect(await refund({ transaction_reference: ' ' })).toMatchObject({ processed: false, reason: 'missing_transaction_reference' });
  expect(await refund({ transaction_reference: 'subc_referred', amount: 250_000 })).toMatchObject({
    processed: true,
    affectedCommissions: 1,
  });
  expect(await commission()).toMatchObject({ status: 'reversed', refund_status: 'processed' });

  // A repeated charge makes up for a missing commission, but not after a refund.
  await db.change('DELETE FROM growth_commissions');
  // The payment was settled before the refund, and `closeRefundedPayment` closes only pending
  // ones.
  await charge(payment);
  expect(await commission()).toBeNull();
});
