/*
 * Records the commission a referrer earns on a referred user's settled purchase, and adjusts it
 * when refund events arrive. Recording computes the net revenue, finds the buyer's newest
 * attribution and stores a `pending` row under the transaction reference. Refund events find that
 * row by the same reference and move it between `pending`, `available`, `disputed` and `reversed`.
 * Both paths must trim and cut the reference alike, or a refund would miss its commission.
 */
import type { DatabaseBinding, SqlValue } from '../server/bindings.ts';
import { campaignOpenSql } from '../server/campaignWindow.ts';
import { Connection } from '../server/data/connection.ts';

const GROWTH_ELIGIBLE_PRODUCT_TYPES = [
  'creator_subscription',
  'creator_tools_subscription',
  'creator_interaction_subscription',
  'comment_creator_subscription',
  'paid_content',
  'digital_product',
] as const;

export interface SettledPurchase {
  /** Set by the caller once the provider has confirmed the payment. */
  settlementVerified: boolean;
  transactionReference: string;
  purchaserUserId: string;
  productType: string;
  grossAmountKobo: number;
  creatorShareKobo: number;
  directCostsKobo: number;
}

/**
 * For a transaction that already has a commission, `recorded` is false but the amount and status
 * are those of the stored row. A null status means that there is no commission.
 */
export interface CommissionRecordResult {
  recorded: boolean;
  commissionKobo: number;
  status: string | null;
}

const DAY_MS = 86_400_000;
/**
 * Stored rows hold references cut to this length. With another value, refunds for longer
 * references would no longer match them.
 */
const REFERENCE_LENGTH = 180;

/** The participant's share of net revenue, rounded down. Uses BigInt so that large amounts stay exact. */
export function calculateGrowthCommissionKobo(eligibleNetRevenueKobo: number, participantShareBps: number): number {
  // Comes before the check of the share, so revenue of zero or less gives 0 even with an invalid
  // share.
  if (!Number.isSafeInteger(eligibleNetRevenueKobo) || eligibleNetRevenueKobo <= 0) return 0;
  if (!Number.isInteger(participantShareBps) || participantShareBps < 0 || participantShareBps > 10_000)
    throw new Error('Participant share must be between 0 and 10,000 basis points.');
  // BigInt division drops the fraction: 999 at 1500 points is 149.85 and gives 149. The share is
  // at most 10,000 points, so the result never exceeds the revenue and converts back to a number
  // exactly.
  return Number((BigInt(eligibleNetRevenueKobo) * BigInt(participantShareBps)) / 10_000n);
}

const NOT_RECORDED: CommissionRecordResult = { recorded: false, commissionKobo: 0, status: null };

function eligibleNetKobo({ grossAmountKobo, creatorShareKobo, directCostsKobo }: SettledPurchase): number {
  const amounts = [grossAmountKobo, creatorShareKobo, directCostsKobo];
  const valid = amounts.every((kobo) => Number.isSafeInteger(kobo) && kobo >= 0);
  // `valid` must be tested first, because `BigInt` throws its own error for a fraction. The sum
  // uses BigInt since two safe integers can add up to an unsafe one.
  if (!valid || BigInt(creatorShareKobo) + BigInt(directCostsKobo) > BigInt(grossAmountKobo))
    throw new Error('Purchase revenue values are invalid.');
  return grossAmountKobo - creatorShareKobo - directCostsKobo;
}

interface Attribution {
  id: string;
  campaign_id: string;
  participant_id: string;
  referrer_id: string;
  participant_share_bps: number;
  holding_period_days: number | null;
  campaign_open: number;
}

interface StoredCommission {
  commission_kobo: number;
  status: string;
}

/** Records the referrer's commission, once per settled transaction and only if no refund was reported before. */
export async function recordGrowthCommissionForSettledPurchase(
  binding: DatabaseBinding,
  purchase: SettledPurchase,
): Promise<CommissionRecordResult> {
  if (purchase.settlementVerified !== true) throw new Error('Only verified settled purchases can be commissioned.');
  // Other products end here before their amounts and reference are checked, so they return
  // normally even where an eligible purchase would throw.
  if (!GROWTH_ELIGIBLE_PRODUCT_TYPES.some((type) => type === purchase.productType)) return NOT_RECORDED;
  const net = eligibleNetKobo(purchase);
  if (net === 0) return NOT_RECORDED;
  const reference = purchase.transactionReference.trim().slice(0, REFERENCE_LENGTH);
  if (!reference) throw new Error('A settled transaction reference is required.');

  const db = new Connection(binding);
  const find = () =>
    db.first<StoredCommission>('SELECT commission_kobo, status FROM growth_commissions WHERE transaction_reference = ?', reference);
  const known = await find();
  if (known) return { recorded: false, commissionKobo: known.commission_kobo, status: known.status };

  const now = Date.now();
  // Whether the campaign is open is selected, not filtered. As a condition in the WHERE clause it
  // would let an older attribution step in when the newest one's campaign is closed. For equal
  // times the row inserted last wins.
  const attribution = await db.first<Attribution>(
    `SELECT a.id, a.campaign_id, a.participant_id, p.user_id AS referrer_id, c.participant_share_bps, c.holding_period_days,
       ${campaignOpenSql('c', '?2')} AS campaign_open
     FROM growth_attributions a JOIN growth_participants p ON p.id = a.participant_id JOIN growth_campaigns c ON c.id = a.campaign_id
     WHERE a.referred_user_id = ?1 AND a.status = 'qualified' AND p.status = 'active'
     ORDER BY a.attributed_at DESC, a.rowid DESC LIMIT 1`,
    purchase.purchaserUserId,
    now,
  );
  // Covers a buyer without an attribution, a closed campaign and buyers who referred themselves.
  if (!attribution?.campaign_open || attribution.referrer_id === purchase.purchaserUserId) return NOT_RECORDED;
  const commissionKobo = calculateGrowthCommissionKobo(net, attribution.participant_share_bps);
  if (commissionKobo === 0) return NOT_RECORDED;

  // The check for a refund is part of the insert, so a refund stored since the reads above still
  // prevents the commission. The hold ends after the campaign's days: 7 days add 604,800,000 ms,
  // while null or a negative number adds nothing.
  await db.change(
    `INSERT OR IGNORE INTO growth_commissions (id, campaign_id, participant_id, attribution_id, transaction_reference, product_type,
       gross_amount_kobo, creator_share_kobo, direct_costs_kobo, eligible_net_revenue_kobo, participant_share_bps, commission_kobo,
       status, hold_until, created_at, updated_at)
     SELECT ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, 'pending', ?, ?, ?
     WHERE NOT EXISTS (SELECT 1 FROM payment_incidents WHERE reference = ? AND kind = 'refund')`,
    crypto.randomUUID(),
    attribution.campaign_id,
    attribution.participant_id,
    attribution.id,
    reference,
    purchase.productType,
    purchase.grossAmountKobo,
    purchase.creatorShareKobo,
    purchase.directCostsKobo,
    net,
    attribution.participant_share_bps,
    commissionKobo,
    now + Math.max(0, attribution.holding_period_days ?? 0) * DAY_MS,
    now,
    now,
    reference,
  );
  // The insert may have stored nothing, so the row itself decides the result. It is null if a
  // refund was known.
  const stored = await find();
  return { recorded: stored !== null, commissionKobo: stored?.commission_kobo ?? 0, status: stored?.status ?? null };
}

/** Events for refunds that are not final yet. They mark the commission as disputed. */
const OPEN_REFUNDS: Record<string, string> = {
  'refund.pending': 'pending',
  'refund.processing': 'processing',
  'refund.needs-attention': 'needs_attention',
};

/** Applies a refund event to the purchase's commissions and returns how many changed. No balance changes. */
export async function reconcileGrowthRefund(
  binding: DatabaseBinding,
  transactionReference: string,
  event: string,
  now = Date.now(),
  refundedAmountKobo?: number,
): Promise<number> {
  // The full reference is kept for the lookup in the payment tables, while commissions are found
  // by the cut one.
  const purchase = transactionReference.trim();
  const reference = purchase.slice(0, REFERENCE_LENGTH);
  if (!reference) return 0;
  // `changes` and `condition` become SQL text and must stay fixed strings from this function.
  // Outside data goes through `value`, bound as `?3`.
  const update = (changes: string, condition: string, value: SqlValue) =>
    new Connection(binding).change(
      `UPDATE growth_commissions SET updated_at = ?1, ${changes} WHERE transaction_reference = ?2 AND ${condition}`,
      now,
      reference,
      value,
    );

  const openRefund = OPEN_REFUNDS[event];
  // A commission that is already disputed, paid or reversed keeps its state, including its earlier
  // `refund_status`.
  if (openRefund) return update(`status = 'disputed', refund_status = ?3`, `status IN ('pending', 'available')`, openRefund);
  if (event === 'refund.processed') {
    // -1 stands for an unknown amount. It can never count as a full refund, so the commission
    // becomes disputed instead of reversed.
    const refunded = Number.isSafeInteger(refundedAmountKobo) ? (refundedAmountKobo ?? -1) : -1;
    // SQLite evaluates the CASE on the old row, so `refund_status` there is the value before this
    // update. A repeated event therefore leaves a commission disputed after a processed refund,
    // even if it now reports the full amount.
    return update(
      `refund_status = 'processed', status = CASE
         WHEN status = 'paid' OR (status = 'disputed' AND refund_status = 'processed') THEN 'disputed'
         WHEN ?3 >= 0 AND ?3 >= gross_amount_kobo THEN 'reversed' ELSE 'disputed' END`,
      `status IN ('pending', 'available', 'disputed', 'paid')`,
      refunded,
    );
  }
  // Releases a disputed commission only if its refund was still open and a payment with this
  // reference succeeded. It becomes `available` when the hold has ended, at the exact end time
  // too, and otherwise returns to `pending`.
  return update(
    `refund_status = 'failed', status = CASE WHEN hold_until <= ?1 THEN 'available' ELSE 'pending' END`,
    `status = 'disputed' AND refund_status IN ('pending', 'processing', 'needs_attention')
       AND (EXISTS (SELECT 1 FROM financial_transactions WHERE reference = ?3 AND status = 'successful')
         OR EXISTS (SELECT 1 FROM kelumi_subscription_payments WHERE reference = ?3 AND status = 'success')
         OR EXISTS (SELECT 1 FROM creator_interaction_payments WHERE reference = ?3 AND status = 'success'))`,
    purchase,
  );
}
