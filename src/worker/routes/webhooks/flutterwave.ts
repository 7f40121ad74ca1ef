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
import { asFields, type Fields, providerRequest } from '../../payments/provider.ts';
import { type Call, HttpError, readObject } from '../../router.ts';
import { successResponse } from '../../utils.ts';

const answer = (fields: Fields) => successResponse({ received: true, provider: 'flutterwave', ...fields });

function requireSender({ request, env }: Call): void {
  const expected = env.FLUTTERWAVE_SECRET_HASH;
  if (!expected) throw new HttpError(503, 'WEBHOOK_SECRET_MISSING', 'Flutterwave webhook verification is not configured.');
  const sent = request.headers.get('verif-hash');
  if (!sent) throw new HttpError(401, 'UNAUTHORIZED_WEBHOOK', 'Missing Flutterwave verif-hash header.');
  if (!constantTimeEqual(sent, expected)) throw new HttpError(403, 'INVALID_SIGNATURE', 'Invalid Flutterwave webhook signature.');
}

/** The transaction as Flutterwave itself tells it: nothing else in the event is trusted. */
async function fetchTransaction({ env }: Call, id: unknown): Promise<Fields> {
  const transactionId = asText(id);
  // Only digits may enter the path: ".." would survive the encoding and lead elsewhere.
  if (!/^\d+$/.test(transactionId)) throw new HttpError(400, 'INVALID_WEBHOOK_PAYLOAD', 'Flutterwave event is missing a transaction ID.');
  if (!env.FLUTTERWAVE_SECRET_KEY)
    throw new HttpError(503, 'PROVIDER_SECRET_MISSING', 'Flutterwave transaction verification is not configured.');
  const verification = await providerRequest(env, 'flutterwave', `/v3/transactions/${transactionId}/verify`);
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

export async function receiveFlutterwave(call: Call): Promise<Response> {
  requireSender(call);
  const event = await readObject(call.request);
  if (!event) throw new HttpError(400, 'INVALID_WEBHOOK_PAYLOAD', 'Invalid Flutterwave webhook payload.');
  if (event.event !== 'charge.completed') return answer({ ignored: true });
  const transaction = await fetchTransaction(call, asFields(event.data).id);
  const reference = asText(transaction.tx_ref);
  if (!reference) throw new HttpError(400, 'INVALID_PROVIDER_TRANSACTION', 'Verified Flutterwave transaction has no reference.');

  const { db } = call;
  const row = await db.first<DepositRow>(
    `SELECT ${DEPOSIT_COLUMNS} FROM financial_transactions WHERE reference = ? AND transaction_type = 'deposit'`,
    reference,
  );
  if (!row) return answer({ processed: false, reason: 'no_matching_kelumi_deposit' });
  const metadata = asFields(parseJson<unknown>(row.metadata, {}));
  if (metadata.provider !== 'flutterwave' || metadata.product !== FUNDING_PRODUCT || metadata.userId !== row.recipient_user_id)
    return answer({ processed: false, reason: 'provider_or_user_mismatch' });

  const mismatch = () => answer({ processed: false, reason: 'verified_transaction_mismatch' });
  // The checkout allows several attempts: after a declined card the next one may still pay.
  if (transaction.status !== 'successful') return mismatch();
  const providerTransactionId = asText(transaction.id);
  const paid =
    asText(transaction.currency).toUpperCase() === 'NGN' && row.currency === 'NGN' && Number(transaction.amount) === row.amount_kobo / 100;
  if (!paid) {
    await failDeposit(db.db, reference, { verificationFailure: 'status_amount_or_currency_mismatch', providerTransactionId });
    return mismatch();
  }
  if (row.status === 'successful') return answer({ processed: true, duplicate: true, reference });
  if (row.status !== 'pending') return answer({ processed: false, reason: 'deposit_not_pending' });

  const settled = await settleDeposit(db.db, row, 'flutterwave', {
    providerTransactionId,
    providerReference: asText(transaction.flw_ref),
    providerStatus: 'successful',
    providerVerifiedAt: Date.now(),
    ...FLUTTERWAVE_RESERVE,
  });
  if (!settled)
    throw new HttpError(
      503,
      'DEPOSIT_RECONCILIATION_PENDING',
      'The verified Flutterwave deposit could not be fully reconciled. The event can be retried.',
    );
  return answer({ processed: true, reference, amountNaira: row.amount_kobo / 100, currency: 'NGN' });
}
