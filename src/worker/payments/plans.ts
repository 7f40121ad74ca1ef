import { afterCommit } from '../../server/afterCommit.ts';
import type { DatabaseBinding, PreparedStatement } from '../../server/bindings.ts';
import type { Connection } from '../../server/data/connection.ts';
import { asFields, asText, type Fields } from '../../server/values.ts';
import { recordGrowthCommissionForSettledPurchase } from '../growthCommission.ts';
import { isKobo } from './deposits.ts';
import { recordPaymentIncident } from './incidents.ts';

const DAY_MS = 86_400_000;

/** A payment for a platform plan: creator tools or Comment Creator. */
interface PlanPayment {
  reference: string;
  user_id: string;
  product_type: string;
  plan_id: string;
  amount_kobo: number;
  status: string;
}

/** A payment for a weekly or monthly creator-interaction identity (a custom like). */
interface IdentityPayment {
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
async function activatePlan(db: DatabaseBinding, payment: PlanPayment | IdentityPayment, now = Date.now()): Promise<boolean> {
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

/** Whether Paystack charged the stored amount; records an incident if it charged another. An event may omit the currency. */
async function checkAmount(db: Connection, payment: Fields, row: PlanPayment | IdentityPayment): Promise<boolean> {
  if (payment.status !== 'success') return false;
  if (Number(payment.amount) === row.amount_kobo && (asText(payment.currency) || 'NGN').toUpperCase() === 'NGN') return true;
  await recordPaymentIncident(db, {
    provider: 'paystack',
    kind: 'payment_mismatch',
    reference: row.reference,
    userId: row.user_id,
    payment,
  });
  return false;
}

/** Activates the plan once. A redelivery retries the referral commission, which is idempotent. */
async function settle(
  db: Connection,
  payment: Fields,
  row: PlanPayment | IdentityPayment,
  { product, commissionType }: { product: string; commissionType: string },
): Promise<Fields> {
  const settledBefore = row.status === 'success';
  if (!settledBefore && !(await activatePlan(db.db, row))) return { processed: true, duplicate: true, product };
  const { fees } = payment;
  if (isKobo(fees))
    await afterCommit('Referral commission', () =>
      recordGrowthCommissionForSettledPurchase(db.db, {
        settlementVerified: true,
        transactionReference: row.reference,
        purchaserUserId: row.user_id,
        productType: commissionType,
        grossAmountKobo: row.amount_kobo,
        creatorShareKobo: 0,
        directCostsKobo: fees,
      }),
    );
  return settledBefore ? { processed: true, duplicate: true, product } : { processed: true, product };
}

/** Settles a creator tools or Comment Creator payment. Returns null if no stored payment matches. */
export async function settlePlan(db: Connection, payment: Fields): Promise<Fields | null> {
  const { userId, productType, planId } = asFields(payment.metadata);
  const row = await db.first<PlanPayment>(
    `SELECT reference, user_id, product_type, plan_id, amount_kobo, status FROM kelumi_subscription_payments
     WHERE reference = ? AND user_id = ? AND status IN ('pending', 'success')`,
    asText(payment.reference),
    asText(userId),
  );
  if (!row || !(await checkAmount(db, payment, row)) || productType !== row.product_type || planId !== row.plan_id) return null;
  const commissionType = row.product_type === 'creator_tools' ? 'creator_tools_subscription' : 'comment_creator_subscription';
  return settle(db, payment, row, { product: 'kelumi_platform_subscription', commissionType });
}

/** Settles a creator-interaction identity payment. Returns null if no stored payment matches. */
export async function settleIdentity(db: Connection, payment: Fields): Promise<Fields | null> {
  const { userId, plan } = asFields(payment.metadata);
  const row = await db.first<IdentityPayment>(
    `SELECT reference, user_id, plan, amount_kobo, status FROM creator_interaction_payments
     WHERE user_id = ? AND reference = ? AND status IN ('pending', 'success')`,
    asText(userId),
    asText(payment.reference),
  );
  if (!row || !(await checkAmount(db, payment, row)) || plan !== row.plan) return null;
  return settle(db, payment, row, { product: 'creator_interaction_identity', commissionType: 'creator_interaction_subscription' });
}
