import type { LedgerTransaction, WalletSummary } from '../../../shared/wire/wallet.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { successResponse } from '../../utils.ts';
import { reconcileDeposits } from './reconcile.ts';

/** Returns the balance and recent transactions, after reconciling the viewer's pending deposits. */
export async function showWallet(call: MemberCall): Promise<Response> {
  const { db, env } = call;
  const { userId } = call;
  try {
    await reconcileDeposits(env, db, userId, { failFast: true });
  } catch (error) {
    console.warn('[KELUMI] Pending deposits could not be checked:', error);
  }

  const [wallet, history] = await Promise.all([db.getWallet(userId), db.getTransactionHistory(userId, 20)]);
  const recentTransactions = history.map(
    (row): LedgerTransaction => ({
      id: row.id,
      reference: row.reference,
      type: row.type,
      direction: row.destination_wallet_id === userId ? 'in' : 'out',
      amount: row.gross_amount_kobo / 100,
      netAmount: row.net_amount_kobo / 100,
      platformFee: row.platform_fee_kobo / 100,
      status: row.status,
      date: new Date(row.created_at).toISOString(),
      narration: row.narration,
    }),
  );
  return successResponse({
    userId,
    availableKobo: wallet?.balance_kobo ?? 0,
    lockedKobo: wallet?.pending_kobo ?? 0,
    availableNaira: (wallet?.balance_kobo ?? 0) / 100,
    currency: 'NGN',
    recentTransactions,
  } satisfies WalletSummary);
}
