/*
 * Handles a Flutterwave webhook: it checks a shared secret header, fetches the named transaction
 * from the provider and compares it with the stored deposit before crediting it. For a charge, the
 * event supplies just the transaction id, and the fetched copy decides everything else; a refund
 * is recorded from the event itself. Results that are final for this event are acknowledged with
 * `processed: false` and a reason, while a failed lookup or settlement throws a 503, so the event
 * can be delivered again.
 */
import { constantTimeEqual } from '../../../server/crypto.ts';
import { asText, parseJson } from '../../../server/values.ts';
import {
  DEPOSIT_COLUMNS,
  type DepositRow,
  FLUTTERWAVE_RESERVE,
  FUNDING_PRODUCT,
  failDeposit,
  settleDeposit,
} from '../../payments/deposits.ts';
import { type IncidentKind, recordPaymentIncident } from '../../payments/incidents.ts';
import { asFields, type Fields, providerRequest } from '../../payments/provider.ts';
import { type Call, HttpError, readObject } from '../../router.ts';
import { successResponse } from '../../utils.ts';

const acknowledge = (fields: Fields) => successResponse({ received: true, provider: 'flutterwave', ...fields });

/**
 * The header carries the secret itself, not a digest of the body, so this check can run before the
 * body is read. A missing setting gives a 503, which separates a server problem from a bad caller.
 */
function requireSecretHash({ request, env }: Call): void {
  const expected = env.FLUTTERWAVE_SECRET_HASH;
  if (!expected) throw new HttpError(503, 'WEBHOOK_SECRET_MISSING', 'Flutterwave webhook verification is not configured.');
  const sent = request.headers.get('verif-hash');
  if (!sent) throw new HttpError(401, 'UNAUTHORIZED_WEBHOOK', 'Missing Flutterwave verif-hash header.');
  if (!constantTimeEqual(sent, expected)) throw new HttpError(403, 'INVALID_SIGNATURE', 'Invalid Flutterwave webhook signature.');
}

/** Fetches the transaction from Flutterwave. Only the id is taken from the event. */
async function fetchTransaction({ env }: Call, id: unknown): Promise<Fields> {
  const transactionId = asText(id);
  // Only digits may enter the path: ".." would survive URL encoding and change the endpoint.
  if (!/^\d+$/.test(transactionId)) throw new HttpError(400, 'INVALID_WEBHOOK_PAYLOAD', 'Flutterwave event is missing a transaction ID.');
  if (!env.FLUTTERWAVE_SECRET_KEY)
    throw new HttpError(503, 'PROVIDER_SECRET_MISSING', 'Flutterwave transaction verification is not configured.');
  const verification = await providerRequest(env, 'flutterwave', `/v3/transactions/${transactionId}/verify`);
  // A falsy result means there is no answer to inspect. An answer that reports failure is handled
  // next under its own code, and both give a 503.
  if (!verification)
    throw new HttpError(
      503,
      'PROVIDER_VERIFICATION_UNAVAILABLE',
      'Could not verify the Flutterwave transaction. The event can be retried.',
    );
  if (!verification.ok || verification.body.status !== 'success' || !verification.body.data)
    throw new HttpError(503, 'PROVIDER_VERIFICATION_FAILED', 'Flutterwave transaction verification failed. The event can be retried.');
  return asFields(verification.body.data);
}

/**
 * The status is not filtered, so settled and closed deposits come back too. The receiver needs
 * them to recognise duplicates and second payments.
 */
const findDeposit = ({ db }: Call, reference: string): Promise<DepositRow | null> =>
  db.first(`SELECT ${DEPOSIT_COLUMNS} FROM financial_transactions WHERE reference = ? AND transaction_type = 'deposit'`, reference);

/** Flutterwave only takes deposits, so every refund is recorded, even one that does not name our reference. */
async function recordRefund(call: Call, refund: Fields): Promise<void> {
  const reference = asText(refund.tx_ref);
  const userId = (await findDeposit(call, reference))?.recipient_user_id ?? null;
  // The refunded amount replaces the charge amount: with `amount` 5000 and `amount_refunded` 2000,
  // the incident holds 2000. The override has to follow the spread to win.
  const payment = { ...refund, amount: refund.amount_refunded ?? refund.amount };
  await recordPaymentIncident(call.db, { provider: 'flutterwave', kind: 'refund', reference, userId, payment });
}

export async function receiveFlutterwave(call: Call): Promise<Response> {
  requireSecretHash(call);
  const event = await readObject(call.request);
  if (!event) throw new HttpError(400, 'INVALID_WEBHOOK_PAYLOAD', 'Invalid Flutterwave webhook payload.');
  // A refund event also reaches the next line and is acknowledged as ignored, but by then its
  // incident is stored. If storing it throws, no acknowledgement is sent.
  if (asText(event.event).startsWith('refund.')) await recordRefund(call, asFields(event.data));
  if (event.event !== 'charge.completed') return acknowledge({ ignored: true });
  const transaction = await fetchTransaction(call, asFields(event.data).id);
  const reference = asText(transaction.tx_ref);
  if (!reference) throw new HttpError(400, 'INVALID_PROVIDER_TRANSACTION', 'Verified Flutterwave transaction has no reference.');

  const { db } = call;
  const row = await findDeposit(call, reference);
  if (!row) return acknowledge({ processed: false, reason: 'no_matching_kelumi_deposit' });
  const metadata = asFields(parseJson<unknown>(row.metadata, {}));
  // The stored metadata has to agree with the row: the same provider, the funding product and the
  // same user. A deposit started with another provider cannot be credited from here.
  if (metadata.provider !== 'flutterwave' || metadata.product !== FUNDING_PRODUCT || metadata.userId !== row.recipient_user_id)
    return acknowledge({ processed: false, reason: 'provider_or_user_mismatch' });

  const mismatch = () => acknowledge({ processed: false, reason: 'verified_transaction_mismatch' });
  const record = (kind: IncidentKind) =>
    recordPaymentIncident(db, { provider: 'flutterwave', kind, reference, userId: row.recipient_user_id, payment: transaction });
  const providerTransactionId = asText(transaction.id);
  // The id of the transaction that already paid this deposit, or an empty string while the deposit
  // has not succeeded. The checks below use it to tell a redelivery from a second payment.
  const creditedId = row.status === 'successful' ? asText(metadata.providerTransactionId) : '';
  if (transaction.status !== 'successful') {
    // The transaction that was credited is no longer successful, so its money went back.
    if (creditedId && creditedId === providerTransactionId) await record('refund');
    // A pending deposit stays open: the checkout allows another attempt after a declined card.
    return mismatch();
  }
  // The row stores kobo and Flutterwave reports naira, so a row of 250000 matches an amount of
  // 2500. Both currencies have to be NGN.
  const paid =
    asText(transaction.currency).toUpperCase() === 'NGN' && row.currency === 'NGN' && Number(transaction.amount) === row.amount_kobo / 100;
  if (!paid) {
    // The incident is stored before the deposit is failed. If storing it throws, the deposit is
    // still unchanged when the event comes again.
    await record('payment_mismatch');
    await failDeposit(db.db, reference, { verificationFailure: 'status_amount_or_currency_mismatch', providerTransactionId });
    return mismatch();
  }
  // If transaction 111 was credited, an event for 222 is a second payment and another event for
  // 111 is a duplicate. A successful row with no stored transaction id also counts as a duplicate.
  const isSecondPayment = creditedId !== '' && creditedId !== providerTransactionId;
  if (row.status === 'successful' && !isSecondPayment) return acknowledge({ processed: true, duplicate: true, reference });
  // A successful row gets this far only with a second payment. Any other status here means that
  // money arrived for a deposit that is no longer open, so it is recorded, not credited.
  if (row.status !== 'pending') {
    await record(isSecondPayment ? 'second_payment' : 'deposit_closed');
    return acknowledge({ processed: false, reason: 'deposit_not_pending' });
  }

  const settled = await settleDeposit(db.db, row, 'flutterwave', {
    providerTransactionId,
    providerReference: asText(transaction.flw_ref),
    providerStatus: 'successful',
    providerVerifiedAt: Date.now(),
    ...FLUTTERWAVE_RESERVE,
  });
  // Without this error the event would be acknowledged as processed although the deposit was not
  // fully settled.
  if (!settled)
    throw new HttpError(
      503,
      'DEPOSIT_RECONCILIATION_PENDING',
      'The verified Flutterwave deposit could not be fully reconciled. The event can be retried.',
    );
  return acknowledge({ processed: true, reference, amountNaira: row.amount_kobo / 100, currency: 'NGN' });
}
