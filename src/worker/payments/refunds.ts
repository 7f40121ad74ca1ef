import type { Connection } from '../../server/data/connection.ts';

const CLOSE_PENDING = [
  `UPDATE financial_transactions SET status = 'reversed' WHERE reference = ? AND transaction_type = 'deposit' AND status = 'pending'`,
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
 */
export async function closeRefundedPayment(db: Connection, reference: string): Promise<string | null> {
  await db.db.batch(CLOSE_PENDING.map((sql) => db.db.prepare(sql).bind(reference)));
  return (await db.first<{ id: string }>(PAYER, reference))?.id ?? null;
}
