import type { Connection } from '../../server/data/connection.ts';

const CLOSE_DEPOSIT = `UPDATE financial_transactions SET status = 'reversed',
    metadata = CASE WHEN json_valid(metadata) THEN json_patch(metadata, ?) ELSE metadata END
  WHERE reference = ? AND transaction_type = 'deposit' AND status IN ('pending', 'reversed')`;

const CLOSE_PLANS = [
  `UPDATE kelumi_subscription_payments SET status = 'refunded' WHERE reference = ? AND status = 'pending'`,
  `UPDATE creator_interaction_payments SET status = 'refunded' WHERE reference = ? AND status = 'pending'`,
];

const PAYER = `SELECT recipient_user_id AS id FROM financial_transactions WHERE reference = ?1 AND transaction_type = 'deposit'
  UNION ALL SELECT user_id FROM kelumi_subscription_payments WHERE reference = ?1
  UNION ALL SELECT user_id FROM creator_interaction_payments WHERE reference = ?1`;

/**
 * Closes a payment whose refund is reported before its charge: the charge then neither credits the wallet nor activates the
 * plan. Events arrive in any order, so a failed refund does not reopen it. Returns the payer's id, or null for a payment that
 * is not ours.
 *
 * Flutterwave allows several transactions for one reference. With the refunded `transactionId`, another one still pays the deposit.
 */
export async function closeRefundedPayment(db: Connection, reference: string, transactionId = ''): Promise<string | null> {
  const metadata = JSON.stringify({ refundedTransactions: { [transactionId]: true } });
  await db.db.batch([
    db.db.prepare(CLOSE_DEPOSIT).bind(metadata, reference),
    ...CLOSE_PLANS.map((sql) => db.db.prepare(sql).bind(reference)),
  ]);
  return (await db.first<{ id: string }>(PAYER, reference))?.id ?? null;
}
