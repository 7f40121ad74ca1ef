/*
 * Checks the commission arithmetic, the choice of the attribution that earns a commission, and the
 * effect of refund events on a stored commission. The tests share one database with one buyer and
 * one referrer, and rows stay from test to test. That works because each new attribution is newer
 * than those before it and so decides the next purchase.
 */
import { expect, test } from 'vitest';
import {
  calculateGrowthCommissionKobo,
  reconcileGrowthRefund,
  recordGrowthCommissionForSettledPurchase,
  type SettledPurchase,
} from './growthCommission.ts';
import { createTestApp } from './testing/api.ts';

const { person, db } = createTestApp();
const [buyer, referrer] = [await person('buyer'), await person('referrer')];
const nothing = { recorded: false, commissionKobo: 0, status: null };

/**
 * The random reference makes each purchase a new transaction unless a test passes its own. With no
 * costs or creator share, the whole 10,000 kobo is net revenue.
 */
const purchase = (change: Partial<SettledPurchase> = {}): SettledPurchase => ({
  settlementVerified: true,
  transactionReference: crypto.randomUUID(),
  purchaserUserId: buyer.id,
  productType: 'digital_product',
  grossAmountKobo: 10_000,
  creatorShareKobo: 0,
  directCostsKobo: 0,
  ...change,
});
const record = (change?: Partial<SettledPurchase>) => recordGrowthCommissionForSettledPurchase(db.db, purchase(change));

/** Adds a campaign and makes it the buyer's newest attribution. */
async function attribute(
  id: string,
  campaign: { starts?: number; ends?: number; status?: string; days?: number } = {},
  userId = referrer.id,
) {
  // 1500 basis points are 15%, so the default purchase earns 1,500 kobo. The campaign, participant
  // and attribution use the same id, each in its own table.
  await db.change(
    'INSERT INTO growth_campaigns (id, status, participant_share_bps, holding_period_days, starts_at, ends_at) VALUES (?, ?, 1500, ?, ?, ?)',
    id,
    campaign.status ?? 'active',
    campaign.days ?? null,
    campaign.starts ?? null,
    campaign.ends ?? null,
  );
  await db.change(
    `INSERT INTO growth_participants (id, user_id, status, participant_type) VALUES (?, ?, 'active', 'supporter')`,
    id,
    userId,
  );
  // The number of existing attributions serves as the time: 0 for the first, 1 for the second and
  // so on. The newest is thus certain even when two are added within a millisecond.
  await db.change(
    `INSERT INTO growth_attributions (id, campaign_id, participant_id, referred_user_id, status, attributed_at)
     SELECT ?1, ?1, ?1, ?2, 'qualified', COUNT(*) FROM growth_attributions`,
    id,
    buyer.id,
  );
}

test('commissions are exact and never more than the share', () => {
  // Each case is net revenue, share in basis points and expected commission. 999 at 1 point is
  // 0.0999 and rounds down to 0. The case with 9999 points has a product far beyond the safe
  // integers, so ordinary number arithmetic could lose its last digits.
  const cases = [
    [492_500, 1000, 49_250],
    [999, 1, 0],
    [Number.MAX_SAFE_INTEGER, 10_000, Number.MAX_SAFE_INTEGER],
    [Number.MAX_SAFE_INTEGER, 9999, 9_006_298_534_815_516],
    [-5, 1000, 0],
  ] as const;
  for (const [net, share, commission] of cases) expect(calculateGrowthCommissionKobo(net, share)).toBe(commission);
  for (const share of [-1, 10_001, 0.5])
    expect(() => calculateGrowthCommissionKobo(100, share)).toThrow('Participant share must be between 0 and 10,000 basis points.');
});

test('only the newest attribution counts, while its campaign is open', async () => {
  // A start and end of 0 leave the campaign open. The negative holding period counts as zero days,
  // so the commission is free at its creation time.
  await attribute('open', { starts: 0, ends: 0, days: -3 });
  // The reference is trimmed before it is cut: 200 letters remain without the spaces, and 180 of
  // them are stored.
  const { commissionKobo } = await record({ transactionReference: ` ${'r'.repeat(200)} ` });
  expect(commissionKobo).toBe(1500);
  expect(await db.first('SELECT length(transaction_reference) AS length, hold_until = created_at AS free FROM growth_commissions')).toEqual(
    { length: 180, free: 1 },
  );
  // The refund passes all 200 letters and still finds the row, because it cuts the reference in
  // the same way.
  expect(await reconcileGrowthRefund(db.db, 'r'.repeat(200), 'refund.pending')).toBe(1);

  expect(await record({ productType: 'tip' })).toEqual(nothing);
  expect(await record({ directCostsKobo: 10_000 })).toEqual(nothing);
  await expect(record({ directCostsKobo: 10_001 })).rejects.toThrow('Purchase revenue values are invalid.');
  await expect(record({ settlementVerified: false })).rejects.toThrow('Only verified settled purchases can be commissioned.');
  await expect(record({ transactionReference: ' ' })).rejects.toThrow('A settled transaction reference is required.');

  // Each attribution below hides the one before it. The campaign `open` would still pay, but it is
  // no longer the newest, so nothing is recorded.
  const now = Date.now();
  await attribute('over', { ends: now - 1 });
  expect(await record()).toEqual(nothing);
  await attribute('later', { starts: now + 60_000 });
  expect(await record()).toEqual(nothing);
  await attribute('paused', { status: 'paused' });
  expect(await record()).toEqual(nothing);
  await attribute('self', {}, buyer.id);
  expect(await record()).toEqual(nothing);
});

test("refund events change a commission's status depending on its current one", async () => {
  const reference = 'subc_refund';
  await attribute('refunds');
  // This successful payment is what lets a failed refund release the commission again.
  await db.change(
    `INSERT INTO kelumi_subscription_payments (reference, user_id, product_type, plan_id, amount_kobo, status) VALUES (?, ?, 'creator_tools', 'x', 10000, 'success')`,
    reference,
    buyer.id,
  );
  await record({ transactionReference: reference });
  const now = Date.now();
  // Each case gives the stored state, the event with its refunded amount, the number of changed
  // rows and the state afterwards. The purchase was 10,000 kobo, so 9999 is a partial refund and
  // ends as disputed, while 10,000 reverses a commission that is not paid yet. An absent amount is
  // treated like a partial refund.
  const cases: [
    from: string,
    refund: string | null,
    event: string,
    amount: number | undefined,
    changed: number,
    to: string,
    then: string | null,
  ][] = [
    ['pending', null, 'refund.needs-attention', undefined, 1, 'disputed', 'needs_attention'],
    ['disputed', 'pending', 'refund.pending', undefined, 0, 'disputed', 'pending'],
    ['pending', null, 'refund.processed', 9999, 1, 'disputed', 'processed'],
    ['available', null, 'refund.processed', 10_000, 1, 'reversed', 'processed'],
    ['pending', null, 'refund.processed', undefined, 1, 'disputed', 'processed'],
    ['paid', null, 'refund.processed', 10_000, 1, 'disputed', 'processed'],
    ['disputed', 'processed', 'refund.processed', 10_000, 1, 'disputed', 'processed'],
    ['disputed', 'processing', 'refund.failed', undefined, 1, 'available', 'failed'],
    ['disputed', 'processed', 'refund.failed', undefined, 0, 'disputed', 'processed'],
    ['reversed', 'processed', 'refund.pending', undefined, 0, 'reversed', 'processed'],
  ];
  for (const [from, refund, event, amount, changed, to, then] of cases) {
    // Sets the state directly, so no case depends on the outcome of the previous one.
    await db.change('UPDATE growth_commissions SET status = ?, refund_status = ? WHERE transaction_reference = ?', from, refund, reference);
    // The time lies after the end of the hold, which is why a failed refund leads to `available`
    // and not to `pending`.
    expect(await reconcileGrowthRefund(db.db, ` ${reference} `, event, now + 1000, amount)).toBe(changed);
    const after = await db.first('SELECT status, refund_status FROM growth_commissions WHERE transaction_reference = ?', reference);
    // The starting state and event are compared with themselves only to show in a failure message
    // which case it was.
    expect([from, event, after]).toEqual([from, event, { status: to, refund_status: then }]);
  }
  // The commission could be released in this state, but no successful payment backs it any more,
  // so the event changes nothing.
  await db.change(`UPDATE growth_commissions SET status = 'disputed', refund_status = 'pending'`);
  await db.change(`UPDATE kelumi_subscription_payments SET status = 'pending'`);
  expect(await reconcileGrowthRefund(db.db, reference, 'refund.failed')).toBe(0);
});
