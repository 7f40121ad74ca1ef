/*
 * Asks the payment providers about a member's pending deposits instead of waiting for a webhook,
 * and reports how many were checked, credited and left open. The settling function takes its time
 * budget from the caller, so the wallet summary can use a shorter one than the endpoint here. With
 * no configured provider able to verify, the endpoint answers 503, whereas the settling function
 * just finds no deposits.
 */
import type { FundingReconciliation } from '../../../shared/wire/wallet.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { applyPayment, DEPOSIT_COLUMNS, type DepositRow, noteUnpaid } from '../../payments/deposits.ts';
import { PROVIDER_TIMEOUT_MS } from '../../payments/provider.ts';
import { PROVIDERS } from '../../payments/providers.ts';
import { HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';

/**
 * Seven days in milliseconds. An older pending deposit is not looked up here any more.
 */
const MAX_DEPOSIT_AGE_MS = 604_800_000;
const MAX_DEPOSITS_CHECKED = 10;

const VERIFYING = PROVIDERS.filter(({ verify }) => verify);

/** Verifies the user's newest pending deposits with their providers, all under one deadline, credits the paid ones, and notes why others are not. */
export async function settlePendingDeposits({ env, db, userId }: MemberCall, timeoutMs: number): Promise<FundingReconciliation> {
  const providers = VERIFYING.filter((provider) => provider.isConfigured(env));
  const deposits = await db.list<DepositRow & { provider: string }>(
    `SELECT ${DEPOSIT_COLUMNS}, json_extract(metadata, '$.provider') AS provider FROM financial_transactions
     WHERE recipient_user_id = ? AND created_at >= ? AND transaction_type = 'deposit' AND status = 'pending'
       AND json_valid(metadata) AND json_extract(metadata, '$.provider') IN (SELECT value FROM json_each(?))
     ORDER BY created_at DESC, rowid DESC LIMIT ${MAX_DEPOSITS_CHECKED}`,
    userId,
    Date.now() - MAX_DEPOSIT_AGE_MS,
    JSON.stringify(providers.map(({ id }) => id)),
  );

  // One signal is shared by all checks, so the budget covers the whole batch and does not grow
  // with the number of deposits.
  const deadline = AbortSignal.timeout(timeoutMs);
  const credited = await Promise.all(
    deposits.map(async (deposit) => {
      const payment = await providers.find(({ id }) => id === deposit.provider)?.verify?.(env, deposit, deadline);
      // A string from `verify` is the reason why there is no payment, so it is noted. An empty
      // result leaves the deposit untouched.
      if (typeof payment === 'string') await noteUnpaid(db, deposit, payment);
      else if (payment) return (await applyPayment(db, deposit, payment)) === 'credited';
      return false;
    }),
  );
  const verified = credited.filter(Boolean).length;
  // `stillPending` is the remainder: with 3 checked and 1 credited by this call it is 2, whatever
  // `applyPayment` returned for the others.
  return { checked: deposits.length, verified, stillPending: deposits.length - verified };
}

export async function reconcileFunding(call: MemberCall): Promise<Response> {
  if (!VERIFYING.some((provider) => provider.isConfigured(call.env))) {
    const names = VERIFYING.map(({ name }) => name).join(' and ');
    throw new HttpError(503, 'PROVIDER_SECRET_MISSING', `${names} verification is not configured.`);
  }
  return successResponse(await settlePendingDeposits(call, PROVIDER_TIMEOUT_MS));
}
