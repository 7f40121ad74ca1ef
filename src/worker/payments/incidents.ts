import { sha256Hex } from '../../server/crypto.ts';
import type { Connection } from '../../server/data/connection.ts';
import { asText, type Fields } from '../../server/values.ts';
import type { PaymentProvider } from '../../shared/wire/wallet.ts';

/**
 * - `second_payment`: another successful transaction for a deposit that was already credited.
 * - `payment_mismatch`: a successful payment whose amount, currency or metadata is not what was asked for.
 * - `deposit_closed`: a correct payment for a deposit that had already failed or been refunded.
 * - `refund`: the provider is refunding a payment, or failed to (see the status). A credited wallet is not debited, and an
 *   active plan stays active.
 */
export type IncidentKind = 'second_payment' | 'payment_mismatch' | 'deposit_closed' | 'refund';

interface Incident {
  provider: PaymentProvider;
  kind: IncidentKind;
  reference: string;
  userId: string | null;
  /** The provider's transaction or refund. Its `id`, `status`, `amount` (in kobo) and `currency` are recorded. */
  payment: Fields;
}

const shortText = (value: unknown): string => asText(value).slice(0, 100);

/**
 * Stores and logs, once, money that moved at a provider but not in the ledger, for an operator to settle by hand. A
 * failure is left to propagate, so that the provider redelivers its event.
 */
export async function recordPaymentIncident(db: Connection, { provider, kind, reference, userId, payment }: Incident): Promise<void> {
  const amount = Math.round(Number.parseFloat(shortText(payment.amount)));
  const incident = {
    provider,
    kind,
    reference: shortText(reference),
    user_id: userId,
    provider_transaction_id: shortText(payment.id),
    provider_status: shortText(payment.status),
    amount_kobo: Number.isSafeInteger(amount) ? amount : null,
    currency: shortText(payment.currency).toUpperCase(),
  };
  const summary = JSON.stringify(incident);
  const isNew = await db.changeOne(
    `INSERT INTO payment_incidents (id, ${Object.keys(incident).join(', ')}, created_at)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?) ON CONFLICT (id) DO NOTHING`,
    await sha256Hex(summary),
    ...Object.values(incident),
    Date.now(),
  );
  if (isNew) console.error('[KELUMI_PAYMENT_INCIDENT]', summary);
}
