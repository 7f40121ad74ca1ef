import { constantTimeEqual, hmacHex } from '../../../server/crypto.ts';
import { asText } from '../../../server/values.ts';
import { reconcileGrowthRefund } from '../../growthCommission.ts';
import { DEPOSIT_COLUMNS, type DepositRow, FUNDING_PRODUCT, paysDeposit, settleDeposit } from '../../payments/deposits.ts';
import { asFields, type Fields } from '../../payments/provider.ts';
import { type Call, HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { settleIdentity, settlePlan } from './paystackPlans.ts';

const REFUND_EVENTS = ['refund.pending', 'refund.processing', 'refund.needs-attention', 'refund.processed', 'refund.failed'];

/** The event, once its signature has been found right over the very bytes that arrived. */
async function readSignedEvent({ request, env }: Call): Promise<Fields> {
  const signature = request.headers.get('x-paystack-signature');
  const body = new Uint8Array(await request.arrayBuffer());
  const key = env.PAYSTACK_SECRET_KEY;
  if (!key) throw new HttpError(503, 'WEBHOOK_SECRET_MISSING', 'Paystack webhook verification is not configured.');
  if (!signature) throw new HttpError(401, 'UNAUTHORIZED_WEBHOOK', 'Missing x-paystack-signature header.');
  if (!constantTimeEqual(await hmacHex('SHA-512', key, body), signature.toLowerCase()))
    throw new HttpError(403, 'INVALID_SIGNATURE', 'Invalid Paystack webhook signature.');
  return asFields(JSON.parse(new TextDecoder().decode(body)));
}

async function settleFunding({ db }: Call, payment: Fields): Promise<Fields> {
  const { userId, internalReference } = asFields(payment.metadata);
  const named = [payment.reference, userId, internalReference].every((text) => typeof text === 'string' && text.trim() !== '');
  if (!named) return { processed: false, walletCredited: false, reason: 'MISSING_FUNDING_REFERENCE_OR_USER' };

  const reference = asText(payment.reference);
  const row = await db.first<DepositRow>(
    `SELECT ${DEPOSIT_COLUMNS} FROM financial_transactions
     WHERE reference = ?1 AND paystack_reference = ?1 AND transaction_type = 'deposit'`,
    reference,
  );
  if (!row) return { reference, processed: false, walletCredited: false, reason: 'NO_MATCHING_FUNDING_RECORD' };
  const mismatch = { reference, processed: false, walletCredited: false, reason: 'PAYMENT_DETAILS_MISMATCH' };
  if (!paysDeposit(payment, row)) return mismatch;
  if (row.status === 'successful' || row.status === 'completed')
    return { reference, processed: true, duplicate: true, walletCredited: true };
  if (row.status !== 'pending') return mismatch;

  if (!(await settleDeposit(db.db, row, 'paystack', {})))
    throw new HttpError(
      500,
      'DEPOSIT_NOT_APPLIED',
      'The verified payment could not be applied to the wallet yet. Paystack may retry this webhook.',
    );
  return { reference, processed: true, walletCredited: true, amountKobo: row.amount_kobo, currency: 'NGN' };
}

async function applyRefund({ db }: Call, event: string, refund: Fields): Promise<Fields> {
  const reference = typeof refund.transaction_reference === 'string' ? refund.transaction_reference.trim() : '';
  if (!reference) return { processed: false, reason: 'missing_transaction_reference' };
  const refundedKobo = refund.amount === undefined || refund.amount === null ? undefined : Number(refund.amount);
  return { processed: true, affectedCommissions: await reconcileGrowthRefund(db.db, reference, event, Date.now(), refundedKobo) };
}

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
