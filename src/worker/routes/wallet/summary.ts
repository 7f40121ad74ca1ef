/*
 * Answers with the member's balance and up to 20 recent ledger entries. Pending deposits first get
 * a short chance to settle, and only then are wallet and history read, so money credited during
 * this request already shows. The people on the other side are loaded with one query and joined to
 * the rows in memory.
 */
import { avatarSql } from '../../../server/data/avatar.ts';
import { type LedgerHistoryRow, TREASURY_USER_ID } from '../../../server/data/wallet.ts';
import { LOGO_URL } from '../../../shared/logo.ts';
import type { LedgerTransaction, WalletPerson, WalletSummary } from '../../../shared/wire/wallet.ts';
import { getFeedAvatarUrl } from '../../avatarUrl.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { unpaidOutcome } from '../../payments/deposits.ts';
import { successResponse } from '../../utils.ts';
import { settlePendingDeposits } from './reconcile.ts';

/** Shorter than for `reconcileFunding`, because every screen with a balance waits for it. */
const SETTLE_TIMEOUT_MS = 2000;

/**
 * In SQLite, CROSS JOIN fixes the join order, so the few ids drive the lookup in `users`. The
 * treasury is left out, which makes `person` null for payments to the platform.
 */
const PEOPLE_SQL = `SELECT u.id, u.username, u.display_name AS name, ${avatarSql('u')} AS avatar
  FROM (SELECT DISTINCT value FROM json_each(?)) j CROSS JOIN users u ON u.id = j.value
  WHERE u.id <> '${TREASURY_USER_ID}'`;

/** Returns the balance and the newest transactions. A deposit that has been paid counts, even if its webhook was lost. */
export async function showWallet(call: MemberCall): Promise<Response> {
  const { db, userId, url } = call;
  // This must finish before the reads below. A failure or timeout is only logged, because the
  // stored balance can be shown without it.
  await settlePendingDeposits(call, SETTLE_TIMEOUT_MS).catch((error) => console.warn('[KELUMI] Pending deposits were not checked:', error));
  const [wallet, history] = await Promise.all([db.getWallet(userId), db.getTransactionHistory(userId, 20)]);
  // The result may be null, which the map's key type allows. Such a row matches no user and gets
  // no person.
  const otherId = (row: LedgerHistoryRow) => (row.source_wallet_id === userId ? row.destination_wallet_id : row.source_wallet_id);
  const people = new Map<string | null, WalletPerson>();
  for (const person of await db.list<WalletPerson>(PEOPLE_SQL, JSON.stringify(history.map(otherId))))
    people.set(person.id, { ...person, avatar: getFeedAvatarUrl(person.avatar, person.id, url.origin, LOGO_URL) });

  const recentTransactions = history.map(
    (row): LedgerTransaction => ({
      id: row.id,
      reference: row.reference,
      type: row.type,
      direction: row.destination_wallet_id === userId ? 'in' : 'out',
      person: people.get(otherId(row)) ?? null,
      amount: row.gross_amount_kobo / 100,
      netAmount: row.net_amount_kobo / 100,
      platformFee: row.platform_fee_kobo / 100,
      status: row.status,
      unpaid: unpaidOutcome(row),
      date: new Date(row.created_at).toISOString(),
      narration: row.narration,
    }),
  );
  // A member without a wallet row gets zeros instead of an error.
  return successResponse({
    userId,
    availableKobo: wallet?.balance_kobo ?? 0,
    lockedKobo: wallet?.pending_kobo ?? 0,
    availableNaira: (wallet?.balance_kobo ?? 0) / 100,
    tipsReceivedKobo: wallet?.lifetime_tips_kobo ?? 0,
    currency: 'NGN',
    recentTransactions,
  } satisfies WalletSummary);
}
