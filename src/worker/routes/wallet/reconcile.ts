import type { KelumiDatabase } from '../../../server/db.ts';
import type { FundingReconciliation } from '../../../shared/wire/wallet.ts';
import type { RouteEnv } from '../../env.ts';
import { DEPOSIT_COLUMNS, type DepositRow, isKobo, paysDeposit, settleDeposit } from '../../payments/deposits.ts';
import { recordPaymentIncident } from '../../payments/incidents.ts';
import { asFields, providerDeadline, providerRequest } from '../../payments/provider.ts';
import { type Call, HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { viewerOf } from './access.ts';

const MAX_DEPOSIT_AGE_MS = 604_800_000;
const MAX_DEPOSITS_CHECKED = 10;

/**
 * Verifies the user's newest pending deposits with Paystack and credits the paid ones. With `failFast`, all requests share
 * one timeout and the first network failure ends the run.
 */
export async function reconcileDeposits(
  env: RouteEnv,
  db: KelumiDatabase,
  userId: string,
  { failFast = false } = {},
): Promise<FundingReconciliation> {
  const deposits = await db.list<DepositRow>(
    `SELECT ${DEPOSIT_COLUMNS} FROM financial_transactions
     WHERE recipient_user_id = ? AND created_at >= ? AND transaction_type = 'deposit' AND status = 'pending'
       AND json_valid(metadata) AND json_extract(metadata, '$.provider') = 'paystack'
     ORDER BY created_at DESC, rowid DESC LIMIT ${MAX_DEPOSITS_CHECKED}`,
    userId,
    Date.now() - MAX_DEPOSIT_AGE_MS,
  );

  const deadline = failFast ? providerDeadline() : undefined;
  let verified = 0;
  for (const deposit of deposits) {
    const response = await providerRequest(env, 'paystack', `/transaction/verify/${encodeURIComponent(deposit.reference)}`, { deadline });
    if (!response && failFast) break;
    const payment = asFields(response?.body.data);
    const fees = payment.fees ?? 0;
    if (!response?.ok || response.body.status !== true || payment.status !== 'success') continue;
    if (!isKobo(fees) || !paysDeposit(payment, deposit)) {
      await recordPaymentIncident(db, { provider: 'paystack', kind: 'payment_mismatch', reference: deposit.reference, userId, payment });
      continue;
    }
    const metadata = {
      providerStatus: 'success',
      providerVerifiedAt: Date.now(),
      providerGrossAmountKobo: payment.amount,
      providerFeesKobo: fees,
    };
    if (await settleDeposit(db.db, deposit, 'paystack', metadata)) verified++;
  }
  return { checked: deposits.length, verified, stillPending: deposits.length - verified };
}

export async function reconcileFunding(call: Call): Promise<Response> {
  if (!call.env.PAYSTACK_SECRET_KEY) throw new HttpError(503, 'PROVIDER_SECRET_MISSING', 'Paystack verification is not configured.');
  return successResponse(await reconcileDeposits(call.env, call.db, viewerOf(call)));
}
