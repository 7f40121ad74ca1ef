import type { KelumiDatabase } from '../../../server/db.ts';
import type { FundingReconciliation } from '../../../shared/wire/wallet.ts';
import type { RouteEnv } from '../../env.ts';
import { DEPOSIT_COLUMNS, type DepositRow, isKobo, paysDeposit, settleDeposit } from '../../payments/deposits.ts';
import { asFields, providerDeadline, providerRequest } from '../../payments/provider.ts';
import { type Call, HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { viewerOf } from './access.ts';

const EXAMINED_MS = 604_800_000;
const EXAMINED_DEPOSITS = 10;

/**
 * Asks Paystack about the user's newest unsettled deposits and credits the paid ones. `hurried` is for callers that
 * somebody waits for: all questions share the time of one, and a provider that does not answer once is not asked again.
 */
export async function reconcileDeposits(
  env: RouteEnv,
  db: KelumiDatabase,
  userId: string,
  { hurried = false } = {},
): Promise<FundingReconciliation> {
  const deposits = await db.list<DepositRow>(
    `SELECT ${DEPOSIT_COLUMNS} FROM financial_transactions
     WHERE recipient_user_id = ? AND created_at >= ? AND transaction_type = 'deposit' AND status = 'pending'
       AND json_valid(metadata) AND json_extract(metadata, '$.provider') = 'paystack'
     ORDER BY created_at DESC, rowid DESC LIMIT ${EXAMINED_DEPOSITS}`,
    userId,
    Date.now() - EXAMINED_MS,
  );

  const deadline = hurried ? providerDeadline() : undefined;
  let verified = 0;
  for (const deposit of deposits) {
    const answer = await providerRequest(env, 'paystack', `/transaction/verify/${encodeURIComponent(deposit.reference)}`, { deadline });
    if (!answer && hurried) break;
    const payment = asFields(answer?.body.data);
    const fees = payment.fees ?? 0;
    if (!answer?.ok || answer.body.status !== true || !isKobo(fees) || !paysDeposit(payment, deposit)) continue;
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
