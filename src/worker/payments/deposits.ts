import type { Connection } from '../../server/data/connection.ts';
import { HAS_IDEMPOTENCY_KEY, type LedgerHistoryRow } from '../../server/data/wallet.ts';
import { newId } from '../../server/ids.ts';
import { asFields, asText, type Fields, parseJson } from '../../server/values.ts';
import type { PaymentProvider, UnpaidOutcome } from '../../shared/wire/wallet.ts';
import { HttpError } from '../router.ts';
import { type IncidentKind, recordPaymentIncident } from './incidents.ts';
import { closeRefundedPayment } from './refunds.ts';

export interface DepositRow {
  reference: string;
  recipient_user_id: string;
  amount_kobo: number;
  currency: string;
  status: string;
  metadata: string | null;
}

export const DEPOSIT_COLUMNS = 'reference, recipient_user_id, amount_kobo, currency, status, metadata';

/** Marks a payment as wallet funding, in provider metadata and in the ledger. */
export const FUNDING_PRODUCT = 'kelumi_wallet_funding';

const OWN_DEPOSIT_WITH_KEY = `recipient_user_id = ? AND transaction_type = 'deposit' AND ${HAS_IDEMPOTENCY_KEY}`;

export const isKobo = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) >= 0;

/** The ledger's `paystack_reference` column, which is null for deposits through any other provider. */
const paystackReference = (provider: PaymentProvider, reference: string) => (provider === 'paystack' ? reference : null);

const duplicateRequest = () =>
  new HttpError(
    409,
    'DUPLICATE_FUNDING_REQUEST',
    'This funding request already exists. Refresh your wallet before starting another payment.',
  );

interface NewDeposit {
  userId: string;
  provider: PaymentProvider;
  reference: string;
  amountKobo: number;
  idempotencyKey: string;
  metadata?: Fields;
}

/** Stores a deposit as pending, once per user and idempotency key. */
export async function storeDeposit(db: Connection, deposit: NewDeposit): Promise<void> {
  const { userId, provider, reference, amountKobo, idempotencyKey } = deposit;
  const known = await db.first<{ amount_kobo: number }>(
    `SELECT amount_kobo FROM financial_transactions WHERE ${OWN_DEPOSIT_WITH_KEY} LIMIT 1`,
    userId,
    idempotencyKey,
  );
  if (known && known.amount_kobo !== amountKobo)
    throw new HttpError(409, 'REFERENCE_MISMATCH', 'This request reference was already used for a different funding amount.');
  if (known) throw duplicateRequest();

  const metadata = { provider, product: FUNDING_PRODUCT, userId, currency: 'NGN', idempotencyKey, ...deposit.metadata };
  const stored = await db.changeOne(
    `INSERT INTO financial_transactions (id, sender_user_id, recipient_user_id, amount_kobo, fee_kobo, currency, transaction_type, status,
       reference, paystack_reference, narration, metadata, created_at)
     SELECT ?, NULL, ?, ?, 0, 'NGN', 'deposit', 'pending', ?, ?, 'Kelumi wallet funding', ?, ?
     WHERE NOT EXISTS (SELECT 1 FROM financial_transactions WHERE ${OWN_DEPOSIT_WITH_KEY})`,
    newId('tx'),
    userId,
    amountKobo,
    reference,
    paystackReference(provider, reference),
    JSON.stringify(metadata),
    Date.now(),
    userId,
    idempotencyKey,
  );
  if (!stored) throw duplicateRequest();
}

/** A successful payment for a deposit, as its provider reports it. */
export interface DepositPayment {
  provider: PaymentProvider;
  /** The provider's record with the amount in kobo, for incidents. */
  payment: Fields;
  /** Whether the payment is the one that was asked for. */
  matches: boolean;
  /** Merged into the deposit's metadata when it is credited. */
  metadata?: Fields;
}

/** The provider's id of the transaction that was credited, or "" if there is none or the provider's deposits do not store it. */
export const creditedTransaction = (row: DepositRow): string =>
  row.status === 'successful' ? asText(asFields(parseJson<unknown>(row.metadata, {})).providerTransactionId) : '';

/** Whether a deposit can be credited: it is pending, or only other transactions than this one were refunded. */
function isOpen(row: DepositRow, transactionId: string): boolean {
  if (row.status !== 'reversed') return row.status === 'pending';
  const refunded = Object.keys(asFields(asFields(parseJson<unknown>(row.metadata, {})).refundedTransactions));
  // An empty id means that a refund did not name its transaction.
  return refunded.length > 0 && !refunded.includes(transactionId) && !refunded.includes('');
}

/**
 * Credits a successful payment to the wallet, once, or records why it cannot be credited.
 * - `duplicate`: this payment was credited before.
 * - `mismatch`: it is not what was asked for. The deposit is left as it was.
 * - `closed`: the deposit has failed or was refunded, or another payment was credited.
 * - `unsettled`: a parallel delivery or refund got there first, or the wallet is missing. A retry tells which.
 */
export async function applyPayment(
  db: Connection,
  row: DepositRow,
  { provider, payment, matches, metadata = {} }: DepositPayment,
): Promise<'credited' | 'duplicate' | 'mismatch' | 'closed' | 'unsettled'> {
  const record = (kind: IncidentKind) =>
    recordPaymentIncident(db, { provider, kind, reference: row.reference, userId: row.recipient_user_id, payment });
  if (!matches) {
    await record('payment_mismatch');
    return 'mismatch';
  }
  const creditedId = creditedTransaction(row);
  const isSecondPayment = creditedId !== '' && creditedId !== asText(payment.id);
  if ((row.status === 'successful' || row.status === 'completed') && !isSecondPayment) return 'duplicate';
  if (!isOpen(row, asText(payment.id))) {
    await record(isSecondPayment ? 'second_payment' : 'deposit_closed');
    return 'closed';
  }
  return (await settleDeposit(db, row, provider, metadata)) ? 'credited' : 'unsettled';
}

/**
 * Credits the amount on the ledger row and marks the row successful, in one batch. Returns true only for the call that did
 * so: after a parallel delivery, reconciliation or refund, the row is no longer as it was read.
 */
async function settleDeposit({ db }: Connection, row: DepositRow, provider: PaymentProvider, metadata: Fields): Promise<boolean> {
  const unchanged = `reference = ? AND paystack_reference IS ? AND transaction_type = 'deposit' AND status = ? AND metadata IS ?
    AND recipient_user_id = ? AND amount_kobo = ? AND currency = 'NGN'`;
  const { reference, status, recipient_user_id: userId, amount_kobo: amountKobo } = row;
  const values = [reference, paystackReference(provider, reference), status, row.metadata, userId, amountKobo];
  const [credited, closed] = await db.batch([
    db
      .prepare(
        `UPDATE wallets SET balance_kobo = balance_kobo + ?, updated_at = ?
         WHERE user_id = ? AND EXISTS (SELECT 1 FROM financial_transactions WHERE ${unchanged})`,
      )
      .bind(amountKobo, Date.now(), userId, ...values),
    db
      .prepare(
        `UPDATE financial_transactions SET status = 'successful',
           metadata = CASE WHEN json_valid(metadata) THEN json_patch(metadata, ?) ELSE metadata END
         WHERE changes() = 1 AND ${unchanged}`,
      )
      .bind(JSON.stringify({ ...metadata, unpaid: null }), ...values),
  ]);
  return credited?.meta.changes === 1 && closed?.meta.changes === 1;
}

/** Marks a still pending deposit as failed and merges the reason into its metadata. */
export async function failDeposit(db: Connection, reference: string, metadata: Fields = {}): Promise<void> {
  await db.change(
    `UPDATE financial_transactions SET status = 'failed',
       metadata = CASE WHEN json_valid(metadata) THEN json_patch(metadata, ?) ELSE metadata END
     WHERE reference = ? AND transaction_type = 'deposit' AND status = 'pending'`,
    JSON.stringify(metadata),
    reference,
  );
}

/** What a provider reports about a deposit without a successful payment. "abandoned" also means that the user may still be paying. */
export type UnpaidStatus = 'pending' | 'failed' | 'abandoned' | 'reversed';

const readUnpaid = (metadata: string | null): unknown => asFields(parseJson<unknown>(metadata, {})).unpaid ?? 'pending';

/**
 * Notes for the user why a deposit is unpaid. The ledger keeps it pending, unless the payment went back: the checkout allows another
 * attempt after a declined card, and money that arrives later is credited.
 */
export async function noteUnpaid(db: Connection, row: DepositRow, status: UnpaidStatus): Promise<void> {
  if (status === 'reversed') {
    await closeRefundedPayment(db, row.reference);
    return;
  }
  // A parallel credit has to be retried if the row changes, so it changes only with the status.
  if (readUnpaid(row.metadata) === status) return;
  await db.change(
    `UPDATE financial_transactions SET metadata = json_patch(metadata, ?)
     WHERE reference = ? AND transaction_type = 'deposit' AND status = 'pending' AND json_valid(metadata)`,
    JSON.stringify({ unpaid: status }),
    row.reference,
  );
}

/** By then, checkouts have closed, and providers have repeated the webhooks that were lost. */
const MAX_PENDING_MS = 3 * 3_600_000;

/** How a pending deposit ended for its user, if it did. */
export function unpaidOutcome({ type, status, metadata_json, created_at }: LedgerHistoryRow): UnpaidOutcome | undefined {
  if (type !== 'deposit' || status !== 'pending') return undefined;
  const unpaid = readUnpaid(metadata_json);
  if (unpaid === 'failed' || unpaid === 'abandoned') return unpaid;
  return Date.now() - created_at > MAX_PENDING_MS ? 'abandoned' : undefined;
}
