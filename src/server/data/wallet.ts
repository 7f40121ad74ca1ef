import { KEY_ALREADY_USED, TRANSFER_OUTCOME_UNKNOWN } from '../../shared/transferErrors.ts';
import type { LedgerStatus } from '../../shared/wire/wallet.ts';
import type { PreparedStatement } from '../bindings.ts';
import { timedId } from '../ids.ts';
import { ledgerHasWalletIds } from '../legacySchema.ts';
import { Connection } from './connection.ts';

/** The user whose wallet collects the platform's fees. */
export const TREASURY_USER_ID = 'kelumi_treasury';

export interface WalletRow {
  user_id: string;
  currency: string;
  balance_kobo: number;
  pending_kobo: number;
  lifetime_earnings_kobo: number;
  /** All tips received, net of fees. */
  lifetime_tips_kobo: number;
  created_at: number;
  updated_at: number;
}

export interface LedgerHistoryRow {
  id: string;
  reference: string;
  source_wallet_id: string | null;
  destination_wallet_id: string;
  type: string;
  gross_amount_kobo: number;
  platform_fee_kobo: number;
  net_amount_kobo: number;
  status: LedgerStatus;
  paystack_reference: string | null;
  narration: string | null;
  metadata_json: string | null;
  created_at: number;
}

export interface TransferRequest {
  sourceUserId: string;
  destinationUserId: string;
  /** The gross amount debited from the payer, in whole kobo. */
  amountKobo: number;
  /** The part of the gross amount that goes to the treasury. */
  platformFeeKobo: number;
  type: string;
  reference: string;
  idempotencyKey: string;
  narration?: string;
  metadata?: Record<string, unknown>;
}

export interface TransferResult {
  success: boolean;
  error?: string;
  reference?: string;
}

interface KeyedRow {
  sender_user_id: string | null;
  recipient_user_id: string;
  amount_kobo: number;
  fee_kobo: number | null;
  transaction_type: string;
  status: string;
  reference: string;
}

/** Must match the index expression exactly, or the lookup scans the whole ledger. */
export const HAS_IDEMPOTENCY_KEY = `json_valid(metadata) AND json_extract(metadata, '$.idempotencyKey') = ?`;

const HISTORY_COLUMNS = `id, reference, sender_user_id AS source_wallet_id, recipient_user_id AS destination_wallet_id,
  transaction_type AS type, amount_kobo AS gross_amount_kobo, COALESCE(fee_kobo, 0) AS platform_fee_kobo,
  amount_kobo - COALESCE(fee_kobo, 0) AS net_amount_kobo,
  CASE WHEN status = 'completed' THEN 'successful' WHEN status IN ('pending', 'failed', 'reversed', 'successful') THEN status
    ELSE 'pending' END AS status,
  paystack_reference, narration, metadata AS metadata_json, created_at`;

/** Parameter order: payer, payee, payee, payer. */
const BLOCK_BETWEEN = 'SELECT 1 FROM user_blocks WHERE (blocker_id = ? AND blocked_id = ?) OR (blocker_id = ? AND blocked_id = ?)';

const failure = (error: string, reference?: string): TransferResult => ({ success: false, error, reference });

function invalidTransfer(request: TransferRequest): string | null {
  const { amountKobo, platformFeeKobo, sourceUserId, destinationUserId } = request;
  if (!Number.isSafeInteger(amountKobo) || amountKobo <= 0) return 'Transfer amount must be a positive whole number of kobo.';
  if (!Number.isSafeInteger(platformFeeKobo) || platformFeeKobo < 0 || platformFeeKobo > amountKobo)
    return 'Invalid platform fee deduction.';
  if (!sourceUserId || !destinationUserId || sourceUserId === destinationUserId) return 'A valid, different recipient is required.';
  if (!request.idempotencyKey || !request.reference) return 'Transaction reference and idempotency key are required.';
  return null;
}

/** The result for a request whose idempotency key is already in the ledger. */
function replay(row: KeyedRow, request: TransferRequest): TransferResult {
  const same =
    row.sender_user_id === request.sourceUserId &&
    row.recipient_user_id === request.destinationUserId &&
    row.amount_kobo === request.amountKobo &&
    (row.fee_kobo ?? 0) === request.platformFeeKobo &&
    row.transaction_type === request.type;
  if (!same) return failure(KEY_ALREADY_USED);
  const done = row.status === 'successful' || row.status === 'completed';
  return done ? { success: true, reference: row.reference } : failure('Transaction previously failed.', row.reference);
}

export class WalletData extends Connection {
  getWallet(userId: string): Promise<WalletRow | null> {
    return this.first('SELECT * FROM wallets WHERE user_id = ?', userId);
  }

  /** Returns the newest ledger rows in which the user is the payer or the recipient. */
  async getTransactionHistory(userId: string, limit = 20): Promise<LedgerHistoryRow[]> {
    const [selected, payer, payee] = (await ledgerHasWalletIds(this.db))
      ? ['*', 'source_wallet_id', 'destination_wallet_id']
      : [HISTORY_COLUMNS, 'sender_user_id', 'recipient_user_id'];
    // UNION ALL merges two index scans in order. An OR would sort the user's entire history.
    const rows = await this.list<LedgerHistoryRow & { position?: number }>(
      `SELECT ${selected}, rowid AS position FROM financial_transactions WHERE ${payer} = ?1
       UNION ALL
       SELECT ${selected}, rowid AS position FROM financial_transactions WHERE ${payee} = ?1 AND ${payer} IS NOT ?1
       ORDER BY created_at DESC, position DESC LIMIT ?2`,
      userId,
      limit,
    );
    return rows.map(({ position, ...row }) => row);
  }

  /**
   * The only way money moves between users: the ledger row and all balance changes commit together. A repeated key replays
   * the first result, even if one user has blocked the other since. Never throws.
   */
  async transferInternal(request: TransferRequest): Promise<TransferResult> {
    const invalid = invalidTransfer(request);
    if (invalid) return failure(invalid);

    let known: KeyedRow | null;
    try {
      known = await this.findByKey(request.idempotencyKey);
    } catch {
      return failure(
        'Wallet transfers are unavailable because the legacy transaction ledger could not be read safely. No transfer was made.',
      );
    }
    if (known) return replay(known, request);

    let failed = false;
    try {
      const [inserted] = await this.db.batch(this.transferStatements(request));
      if (inserted?.meta.changes === 1) return { success: true, reference: request.reference };
    } catch (error) {
      // The batch may have committed despite the error, so the ledger is checked below.
      failed = true;
      console.error('[KELUMI] Wallet transfer failed:', error);
    }
    const winner = await this.findByKey(request.idempotencyKey).catch(() => null);
    if (winner) return replay(winner, request);
    return failure(failed ? TRANSFER_OUTCOME_UNKNOWN : await this.failureReason(request));
  }

  private findByKey(idempotencyKey: string): Promise<KeyedRow | null> {
    return this.first(
      `SELECT sender_user_id, recipient_user_id, amount_kobo, fee_kobo, transaction_type, status, reference
       FROM financial_transactions WHERE ${HAS_IDEMPOTENCY_KEY} LIMIT 1`,
      idempotencyKey,
    );
  }

  /** The insert holds every precondition. Each balance update runs only if the previous statement changed a row. */
  private transferStatements(request: TransferRequest): PreparedStatement[] {
    const { sourceUserId, destinationUserId, amountKobo, platformFeeKobo, reference, idempotencyKey } = request;
    const now = Date.now();
    const netAmountKobo = amountKobo - platformFeeKobo;
    const metadata = {
      ...request.metadata,
      // A lone surrogate is encoded differently in JSON than in a bound value, so the key would never be found again.
      idempotencyKey: idempotencyKey.toWellFormed(),
      displayReference: reference,
      netAmountKobo,
      platformFeeKobo,
    };

    const insert = this.db
      .prepare(
        `INSERT INTO financial_transactions (id, sender_user_id, recipient_user_id, amount_kobo, fee_kobo, currency, transaction_type, status,
           reference, narration, metadata, created_at)
         SELECT ?, ?, ?, ?, ?, 'NGN', ?, 'successful', ?, ?, ?, ?
         WHERE NOT EXISTS (SELECT 1 FROM financial_transactions WHERE ${HAS_IDEMPOTENCY_KEY})
           AND EXISTS (SELECT 1 FROM wallets WHERE user_id = ? AND balance_kobo >= ?)
           AND EXISTS (SELECT 1 FROM wallets WHERE user_id = ?)
           AND (? = 0 OR EXISTS (SELECT 1 FROM wallets WHERE user_id = '${TREASURY_USER_ID}'))
           AND NOT EXISTS (${BLOCK_BETWEEN})`,
      )
      .bind(
        timedId('tx', 7, now),
        sourceUserId,
        destinationUserId,
        amountKobo,
        platformFeeKobo,
        request.type,
        reference,
        request.narration ?? null,
        JSON.stringify(metadata),
        now,
        idempotencyKey,
        sourceUserId,
        amountKobo,
        destinationUserId,
        platformFeeKobo,
        sourceUserId,
        destinationUserId,
        destinationUserId,
        sourceUserId,
      );
    const move = (userId: string, kobo: number, tipKobo = 0) =>
      this.db
        .prepare(
          `UPDATE wallets SET balance_kobo = balance_kobo + ?1, lifetime_tips_kobo = lifetime_tips_kobo + ?5, updated_at = ?2
           WHERE user_id = ?3 AND balance_kobo + ?1 >= 0 AND changes() = 1
             AND EXISTS (SELECT 1 FROM financial_transactions WHERE reference = ?4 AND status = 'successful')`,
        )
        .bind(kobo, now, userId, reference, tipKobo);
    const moves = [move(sourceUserId, -amountKobo), move(destinationUserId, netAmountKobo, request.type === 'tip' ? netAmountKobo : 0)];
    if (platformFeeKobo > 0) moves.push(move(TREASURY_USER_ID, platformFeeKobo));
    return [insert, ...moves];
  }

  /** Works out which precondition made the batch change nothing. */
  private async failureReason({ sourceUserId, destinationUserId, amountKobo, platformFeeKobo }: TransferRequest): Promise<string> {
    try {
      if (await this.first(BLOCK_BETWEEN, sourceUserId, destinationUserId, destinationUserId, sourceUserId))
        return 'You cannot send money to this account.';
      if (((await this.getWallet(sourceUserId))?.balance_kobo ?? -1) < amountKobo) return 'Insufficient authoritative wallet balance.';
      if (!(await this.getWallet(destinationUserId))) return 'Recipient wallet does not exist.';
      if (platformFeeKobo > 0 && !(await this.getWallet(TREASURY_USER_ID))) return 'Platform treasury wallet is not configured.';
    } catch (error) {
      console.error('[KELUMI] Refused transfer could not be explained:', error);
    }
    return 'Transfer could not be safely committed. No transfer was confirmed.';
  }
}
