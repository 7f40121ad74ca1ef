import type { DatabaseBinding, PreparedStatement } from '../../server/bindings.ts';

const DAY_MS = 86_400_000;

/** A payment for a platform plan: creator tools or Comment Creator. */
export interface PlanPayment {
  reference: string;
  user_id: string;
  product_type: string;
  plan_id: string;
  amount_kobo: number;
  status: string;
}

/** A payment for a weekly or monthly creator-interaction identity (a custom like). */
export interface IdentityPayment {
  reference: string;
  user_id: string;
  plan: string;
  amount_kobo: number;
  status: string;
}

/**
 * The SET clause for a plan upsert. An active paid period keeps its start and is extended. Otherwise the new period starts
 * now, replacing any test period.
 */
function periodSql(table: string): string {
  const running = `${table}.status = 'active' AND COALESCE(${table}.is_test, 0) = 0 AND ${table}.expires_at > excluded.starts_at`;
  return `status = 'active', is_test = 0, updated_at = excluded.updated_at,
    starts_at = CASE WHEN ${running} THEN MIN(${table}.starts_at, excluded.starts_at) ELSE excluded.starts_at END,
    expires_at = excluded.expires_at + CASE WHEN ${running} THEN ${table}.expires_at - excluded.starts_at ELSE 0 END`;
}

function planStatement(db: DatabaseBinding, payment: PlanPayment, now: number): PreparedStatement {
  return db
    .prepare(
      `INSERT INTO kelumi_product_subscriptions (user_id, product_type, plan_id, status, starts_at, expires_at, updated_at, is_test)
       SELECT ?1, ?2, ?3, 'active', ?4, ?5, ?4, 0 WHERE changes() = 1
       ON CONFLICT (user_id, product_type) DO UPDATE SET plan_id = excluded.plan_id, ${periodSql('kelumi_product_subscriptions')}`,
    )
    .bind(payment.user_id, payment.product_type, payment.plan_id, now, now + 30 * DAY_MS);
}

function identityStatement(db: DatabaseBinding, payment: IdentityPayment, now: number): PreparedStatement {
  const days = payment.plan === 'monthly' ? 30 : 7;
  return db
    .prepare(
      `INSERT INTO creator_interaction_subscriptions
         (user_id, status, plan, amount_kobo, currency, paystack_reference, starts_at, expires_at, updated_at, is_test)
       SELECT ?1, 'active', ?2, ?3, 'NGN', ?4, ?5, ?6, ?5, 0 WHERE changes() = 1
       ON CONFLICT (user_id) DO UPDATE SET plan = excluded.plan, amount_kobo = excluded.amount_kobo, currency = excluded.currency,
         paystack_reference = excluded.paystack_reference, ${periodSql('creator_interaction_subscriptions')}`,
    )
    .bind(payment.user_id, payment.plan, payment.amount_kobo, payment.reference, now, now + days * DAY_MS);
}

/**
 * Marks the payment as settled and activates its plan in one batch, so a failed plan write leaves the payment pending for
 * the provider's retry. Returns true only for the call that did so.
 */
export async function activatePlan(db: DatabaseBinding, payment: PlanPayment | IdentityPayment, now = Date.now()): Promise<boolean> {
  const platformPlan = 'product_type' in payment;
  const table = platformPlan ? 'kelumi_subscription_payments' : 'creator_interaction_payments';
  const [settled] = await db.batch([
    db
      .prepare(`UPDATE ${table} SET status = 'success', verified_at = ? WHERE reference = ? AND user_id = ? AND status = 'pending'`)
      .bind(now, payment.reference, payment.user_id),
    platformPlan ? planStatement(db, payment, now) : identityStatement(db, payment, now),
  ]);
  return settled?.meta.changes === 1;
}
