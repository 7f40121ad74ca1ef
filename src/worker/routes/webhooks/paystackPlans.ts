/*
 * Settles Paystack charges for plans against payments stored earlier. Both exported functions find
 * the row by reference and user, check the charged amount, compare the metadata with the row and
 * then share one activation step. That step also records the referral commission once the plan is
 * active. A null result tells the webhook that nothing was settled.
 */
import { afterCommit } from '../../../server/afterCommit.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import { asText } from '../../../server/values.ts';
import { recordGrowthCommissionForSettledPurchase } from '../../growthCommission.ts';
import { isKobo } from '../../payments/deposits.ts';
import { recordPaymentIncident } from '../../payments/incidents.ts';
import { activatePlan, type IdentityPayment, type PlanPayment } from '../../payments/plans.ts';
import { asFields, type Fields } from '../../payments/provider.ts';

/** Whether Paystack charged the stored amount; records an incident if it charged another. An event may omit the currency. */
async function checkAmount(db: KelumiDatabase, payment: Fields, row: PlanPayment | IdentityPayment): Promise<boolean> {
  if (payment.status !== 'success') return false;
  // A stored 150000 matches a charge of 150000 in NGN or with no currency. The same number in USD
  // is recorded as a mismatch.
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
  db: KelumiDatabase,
  payment: Fields,
  row: PlanPayment | IdentityPayment,
  { product, commissionType }: { product: string; commissionType: string },
): Promise<Fields> {
  const settledBefore = row.status === 'success';
  // A row first read as pending may turn out to be already handled when activation runs. That is
  // reported as a duplicate and leaves the commission alone, while a row read as `success` skips
  // activation and goes on to the commission.
  if (!settledBefore && !(await activatePlan(db.db, row))) return { processed: true, duplicate: true, product };
  const { fees } = payment;
  // The provider's fee is passed on as the direct cost: a 200000 kobo purchase with fees of 3000
  // sends both numbers. Without a valid fee no commission is recorded, but the plan stays active.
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
export async function settlePlan(db: KelumiDatabase, payment: Fields): Promise<Fields | null> {
  const { userId, productType, planId } = asFields(payment.metadata);
  const row = await db.first<PlanPayment>(
    `SELECT reference, user_id, product_type, plan_id, amount_kobo, status FROM kelumi_subscription_payments
     WHERE reference = ? AND user_id = ? AND status IN ('pending', 'success')`,
    asText(payment.reference),
    asText(userId),
  );
  // The amount is checked before the metadata, so a wrong amount leaves an incident even if the
  // product differs too. A right amount with the wrong product or plan returns null without one.
  if (!row || !(await checkAmount(db, payment, row)) || productType !== row.product_type || planId !== row.plan_id) return null;
  // Every product type other than `creator_tools` is treated as a Comment Creator subscription
  // here, so a new type needs its own case.
  const commissionType = row.product_type === 'creator_tools' ? 'creator_tools_subscription' : 'comment_creator_subscription';
  return settle(db, payment, row, { product: 'kelumi_platform_subscription', commissionType });
}

/** Settles a creator-interaction identity payment. Returns null if no stored payment matches. */
export async function settleIdentity(db: KelumiDatabase, payment: Fields): Promise<Fields | null> {
  const { userId, plan } = asFields(payment.metadata);
  const row = await db.first<IdentityPayment>(
    `SELECT reference, user_id, plan, amount_kobo, status FROM creator_interaction_payments
     WHERE user_id = ? AND reference = ? AND status IN ('pending', 'success')`,
    asText(userId),
    asText(payment.reference),
  );
  // The same order applies here: the amount check may record an incident before the plan is
  // compared.
  if (!row || !(await checkAmount(db, payment, row)) || plan !== row.plan) return null;
  return settle(db, payment, row, { product: 'creator_interaction_identity', commissionType: 'creator_interaction_subscription' });
}
