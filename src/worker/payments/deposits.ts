import type { DatabaseBinding } from '../../server/bindings.ts';
import type { PaymentProvider } from '../../shared/wire/wallet.ts';
import { asFields, type Fields } from './provider.ts';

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

/** The share of each payment that Flutterwave holds in reserve, and for how long. */
export const FLUTTERWAVE_RESERVE = { providerReserveRateBps: 1000, providerReserveHoldDays: 180 };

export const isKobo = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) >= 0;

/** Whether a Paystack payment matches the deposit. The customer may have paid the provider's fees on top. */
export function paysDeposit(payment: Fields, row: DepositRow): boolean {
  const { amount, fees } = payment;
  const metadata = asFields(payment.metadata);
  const charge = fees ?? 0;
  return (
    payment.status === 'success' &&
    payment.reference === row.reference &&
    String(payment.currency).toUpperCase() === 'NGN' &&
    row.currency.toUpperCase() === 'NGN' &&
    (amount === row.amount_kobo || (isKobo(amount) && isKobo(charge) && amount - charge === row.amount_kobo)) &&
    metadata.product === FUNDING_PRODUCT &&
    metadata.userId === row.recipient_user_id &&
    metadata.internalReference === row.reference
  );
}

/**
 * Credits the amount on the ledger row and marks the row successful, in one batch. Returns true only for the call that did
 * so: a parallel delivery or reconciliation no longer finds a pending row.
 */
export async function settleDeposit(db: DatabaseBinding, row: DepositRow, provider: PaymentProvider, metadata: Fields): Promise<boolean> {
  const pending = `reference = ? AND paystack_reference IS ? AND transaction_type = 'deposit' AND status = 'pending'
    AND recipient_user_id = ? AND amount_kobo = ? AND currency = 'NGN'`;
  const values = [row.reference, provider === 'paystack' ? row.reference : null, row.recipient_user_id, row.amount_kobo];
  const [credited, closed] = await db.batch([
    db
      .prepare(
        `UPDATE wallets SET balance_kobo = balance_kobo + ?, updated_at = ?
         WHERE user_id = ? AND EXISTS (SELECT 1 FROM financial_transactions WHERE ${pending})`,
      )
      .bind(row.amount_kobo, Date.now(), row.recipient_user_id, ...values),
    db
      .prepare(
        `UPDATE financial_transactions SET status = 'successful',
           metadata = CASE WHEN json_valid(metadata) THEN json_patch(metadata, ?) ELSE metadata END
         WHERE changes() = 1 AND ${pending}`,
      )
      .bind(JSON.stringify(metadata), ...values),
  ]);
  return credited?.meta.changes === 1 && closed?.meta.changes === 1;
}

/** Marks a still pending deposit as failed and merges the reason into its metadata. */
export async function failDeposit(db: DatabaseBinding, reference: string, metadata: Fields = {}): Promise<void> {
  await db
    .prepare(
      `UPDATE financial_transactions SET status = 'failed',
         metadata = CASE WHEN json_valid(metadata) THEN json_patch(metadata, ?) ELSE metadata END
       WHERE reference = ? AND transaction_type = 'deposit' AND status = 'pending'`,
    )
    .bind(JSON.stringify(metadata), reference)
    .run();
}
