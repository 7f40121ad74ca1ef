import type { KelumiDatabase } from '../../../server/db.ts';
import type { FundingReconciliation } from '../../../shared/wire/wallet.ts';
import type { RouteEnv } from '../../env.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { applyPayment, DEPOSIT_COLUMNS, type DepositRow } from '../../payments/deposits.ts';
import { providerDeadline } from '../../payments/provider.ts';
import { PROVIDERS } from '../../payments/providers.ts';
import { HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';

const MAX_DEPOSIT_AGE_MS = 604_800_000;
const MAX_DEPOSITS_CHECKED = 10;

const VERIFYING = PROVIDERS.filter(({ verify }) => verify);

/**
 * Verifies the user's newest pending deposits with their providers and credits the paid ones. With `failFast`, all requests
 * share one timeout and the first network failure ends the run. Returns null if no provider is configured.
 */
export async function reconcileDeposits(
  env: RouteEnv,
  db: KelumiDatabase,
  userId: string,
  { failFast = false } = {},
): Promise<FundingReconciliation | null> {
  const providers = VERIFYING.filter((provider) => provider.isConfigured(env));
  if (providers.length === 0) return null;
  const deposits = await db.list<DepositRow & { provider: string }>(
    `SELECT ${DEPOSIT_COLUMNS}, json_extract(metadata, '$.provider') AS provider FROM financial_transactions
     WHERE recipient_user_id = ? AND created_at >= ? AND transaction_type = 'deposit' AND status = 'pending'
       AND json_valid(metadata) AND json_extract(metadata, '$.provider') IN (SELECT value FROM json_each(?))
     ORDER BY created_at DESC, rowid DESC LIMIT ${MAX_DEPOSITS_CHECKED}`,
    userId,
    Date.now() - MAX_DEPOSIT_AGE_MS,
    JSON.stringify(providers.map(({ id }) => id)),
  );

  const deadline = failFast ? providerDeadline() : undefined;
  let verified = 0;
  for (const deposit of deposits) {
    const payment = await providers.find(({ id }) => id === deposit.provider)?.verify?.(env, deposit, deadline);
    if (payment === 'unreachable' && failFast) break;
    if (typeof payment === 'object' && (await applyPayment(db, deposit, payment)) === 'credited') verified++;
  }
  return { checked: deposits.length, verified, stillPending: deposits.length - verified };
}

export async function reconcileFunding({ env, db, userId }: MemberCall): Promise<Response> {
  const result = await reconcileDeposits(env, db, userId);
  if (result) return successResponse(result);
  const names = VERIFYING.map(({ name }) => name).join(' and ');
  throw new HttpError(503, 'PROVIDER_SECRET_MISSING', `${names} verification is not configured.`);
}
