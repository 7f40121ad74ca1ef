/*
 * Receives Paystack events, verifies their signature and routes them by event name. A successful
 * charge goes to the settler for the product in its metadata, and a refund event is recorded
 * against its deposit and passed to the commission reconciliation. Each path returns plain fields,
 * which are merged into one success response. Other events are acknowledged with `processed:
 * false`, and a thrown error replaces the acknowledgement when a payment could not be applied.
 */
import { constantTimeEqual, hmacHex } from '../../../server/crypto.ts';
import { asText } from '../../../server/values.ts';
import { reconcileGrowthRefund } from '../../growthCommission.ts';
import { DEPOSIT_COLUMNS, type DepositRow, FUNDING_PRODUCT, paysDeposit, settleDeposit } from '../../payments/deposits.ts';
import { type IncidentKind, recordPaymentIncident } from '../../payments/incidents.ts';
import { asFields, type Fields } from '../../payments/provider.ts';
import { readBodyBytes } from '../../requestBody.ts';
import { type Call, HttpError, readJson } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { settleIdentity, settlePlan } from './paystackPlans.ts';

const REFUND_EVENTS = ['refund.pending', 'refund.processing', 'refund.needs-attention', 'refund.processed', 'refund.failed'];

/** Verifies the signature over the raw body bytes, then parses the event. */
async function readSignedEvent({ request, env }: Call): Promise<Fields> {
  const signature = request.headers.get('x-paystack-signature');
  // The signature covers the exact bytes sent, so the body is not parsed and serialised again for
  // the check. `readJson` uses the same request afterwards, so this read has to leave the body
  // available to it.
  const body = await readBodyBytes(request);
  const key = env.PAYSTACK_SECRET_KEY;
  if (!key) throw new HttpError(503, 'WEBHOOK_SECRET_MISSING', 'Paystack webhook verification is not configured.');
  if (!signature) throw new HttpError(401, 'UNAUTHORIZED_WEBHOOK', 'Missing x-paystack-signature header.');
  // The header is lowercased because hex digits mean the same in either case, while the comparison
  // is exact.
  if (!constantTimeEqual(await hmacHex('SHA-512', key, body), signature.toLowerCase()))
    throw new HttpError(403, 'INVALID_SIGNATURE', 'Invalid Paystack webhook signature.');
  return asFields(await readJson(request));
}

/**
 * `?1` binds one value to both conditions, so a deposit matches only if both of its reference
 * columns hold this reference.
 */
const findDeposit = ({ db }: Call, reference: string): Promise<DepositRow | null> =>
  db.first(
    `SELECT ${DEPOSIT_COLUMNS} FROM financial_transactions
     WHERE reference = ?1 AND paystack_reference = ?1 AND transaction_type = 'deposit'`,
    reference,
  );

const recordIncident = ({ db }: Call, kind: IncidentKind, deposit: DepositRow, payment: Fields) =>
  recordPaymentIncident(db, { provider: 'paystack', kind, reference: deposit.reference, userId: deposit.recipient_user_id, payment });

async function settleFunding(call: Call, payment: Fields): Promise<Fields> {
  const { userId, internalReference } = asFields(payment.metadata);
  // All three must be text that is not blank. `internalReference` is checked here just for
  // presence.
  const named = [payment.reference, userId, internalReference].every((text) => typeof text === 'string' && text.trim() !== '');
  if (!named) return { processed: false, walletCredited: false, reason: 'MISSING_FUNDING_REFERENCE_OR_USER' };

  const reference = asText(payment.reference);
  const row = await findDeposit(call, reference);
  if (!row) return { reference, processed: false, walletCredited: false, reason: 'NO_MATCHING_FUNDING_RECORD' };
  const mismatch = { reference, processed: false, walletCredited: false, reason: 'PAYMENT_DETAILS_MISMATCH' };
  if (!paysDeposit(payment, row)) {
    // An incident is recorded only if Paystack reports success, when money was paid that does not
    // fit the deposit. Any other status is refused without one.
    if (payment.status === 'success') await recordIncident(call, 'payment_mismatch', row, payment);
    return mismatch;
  }
  // This follows the check of the payment details, so a redelivery with different details is a
  // mismatch, not a duplicate. Both statuses count as already credited.
  if (row.status === 'successful' || row.status === 'completed')
    return { reference, processed: true, duplicate: true, walletCredited: true };
  if (row.status !== 'pending') {
    await recordIncident(call, 'deposit_closed', row, payment);
    return mismatch;
  }

  // `walletCredited: true` may be reported only after this succeeds. The error prevents a success
  // response for a wallet that was not credited.
  if (!(await settleDeposit(call.db.db, row, 'paystack', {})))
    throw new HttpError(
      500,
      'DEPOSIT_NOT_APPLIED',
      'The verified payment could not be applied to the wallet yet. Paystack may retry this webhook.',
    );
  return { reference, processed: true, walletCredited: true, amountKobo: row.amount_kobo, currency: 'NGN' };
}

async function applyRefund(call: Call, event: string, refund: Fields): Promise<Fields> {
  const reference = typeof refund.transaction_reference === 'string' ? refund.transaction_reference.trim() : '';
  if (!reference) return { processed: false, reason: 'missing_transaction_reference' };
  const deposit = await findDeposit(call, reference);
  // The event name replaces the refund's own status, so the incident shows the stage, such as
  // `refund.failed`. `refund_reference` stands in if the refund has no id.
  if (deposit) await recordIncident(call, 'refund', deposit, { ...refund, id: refund.id ?? refund.refund_reference, status: event });
  // A missing amount stays undefined, because `Number(null)` would give 0 and look like a refund
  // of nothing.
  const refundedKobo = refund.amount === undefined || refund.amount === null ? undefined : Number(refund.amount);
  // This runs even if no deposit was found, since the reference may belong to a plan purchase,
  // which is stored in another table.
  return { processed: true, affectedCommissions: await reconcileGrowthRefund(call.db.db, reference, event, Date.now(), refundedKobo) };
}

/**
 * Null means that the product is unknown or that a plan settler found no acceptable stored
 * payment. The caller gives both cases the same reason.
 */
async function settleCharge(call: Call, payment: Fields): Promise<Fields | null> {
  switch (asFields(payment.metadata).product) {
    case 'kelumi_platform_subscription':
      return settlePlan(call.db, payment);
    case 'creator_interaction_identity':
      return settleIdentity(call.db, payment);
    case FUNDING_PRODUCT:
      return settleFunding(call, payment);
    default:
      return null;
  }
}

export async function receivePaystack(call: Call): Promise<Response> {
  const { event, data } = await readSignedEvent(call);
  let outcome: Fields = { processed: false };
  if (event === 'charge.success')
    outcome = (await settleCharge(call, asFields(data))) ?? { processed: false, reason: 'dedicated_account_deposits_not_enabled' };
  else if (typeof event === 'string' && REFUND_EVENTS.includes(event)) outcome = await applyRefund(call, event, asFields(data));
  return successResponse({ received: true, event, ...outcome });
}
