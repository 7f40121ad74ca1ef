/*
 * Connects Paystack to the wallet, to plans and to identity payments: it opens checkouts, looks up
 * a payment on request and handles signed webhooks. A webhook's signature is checked before its
 * event is acted on. A successful charge is then routed by the product in its metadata, and wallet
 * funding goes through paysDeposit and applyPayment. The lookup applies the same matching rule but
 * returns its finding without changing the ledger. Refund events close the payment and adjust
 * commissions. Amounts are in kobo throughout, so nothing is converted.
 */
import { constantTimeEqual, hmacHex } from '../../server/crypto.ts';
import { asFields, asText, type Fields } from '../../server/values.ts';
import type { Settings } from '../env.ts';
import { reconcileGrowthRefund } from '../growthCommission.ts';
import { readBodyBytes } from '../requestBody.ts';
import { type Call, HttpError, readJson } from '../router.ts';
import { successResponse } from '../utils.ts';
import { withErrorCode } from '../withErrorCode.ts';
import { applyPayment, DEPOSIT_COLUMNS, type DepositRow, FUNDING_PRODUCT, isKobo, type UnpaidStatus } from './deposits.ts';
import { recordPaymentIncident } from './incidents.ts';
import { settleIdentity, settlePlan } from './plans.ts';
import { isHostedCheckout, type Provider, type ProviderRequest, providerRequest } from './provider.ts';
import { closeRefundedPayment } from './refunds.ts';

/**
 * Each stage of a refund is handled, including failure. The event name becomes the incident's
 * status, so different stages of one refund are stored as separate incidents.
 */
const REFUND_EVENTS = ['refund.pending', 'refund.processing', 'refund.needs-attention', 'refund.processed', 'refund.failed'];

/** The statuses of a payment that is no longer being made. */
const UNPAID: UnpaidStatus[] = ['failed', 'abandoned', 'reversed'];

const callApi = (env: Settings, path: string, request?: ProviderRequest) =>
  providerRequest(env.PAYSTACK_API_BASE_URL || 'https://api.paystack.co', env.PAYSTACK_SECRET_KEY, path, request);

/** Whether a successful payment matches the deposit. The customer may have paid Paystack's fees on top. */
function paysDeposit(payment: Fields, row: DepositRow): boolean {
  // With a row of 100000 kobo, an amount of 100000 matches, and so does 101500 with fees of 1500.
  // An amount of 101500 without fees does not. The amount must be a number, since a numeric string
  // fails both tests.
  const { amount, fees } = payment;
  const metadata = asFields(payment.metadata);
  const charge = fees ?? 0;
  return (
    payment.reference === row.reference &&
    String(payment.currency).toUpperCase() === 'NGN' &&
    row.currency.toUpperCase() === 'NGN' &&
    (amount === row.amount_kobo || (isKobo(amount) && isKobo(charge) && amount - charge === row.amount_kobo)) &&
    metadata.product === FUNDING_PRODUCT &&
    metadata.userId === row.recipient_user_id &&
    metadata.internalReference === row.reference
  );
}

/** Verifies the signature over the raw body bytes, then parses the event. */
async function readSignedEvent({ request, env }: Call): Promise<Fields> {
  const signature = request.headers.get('x-paystack-signature');
  // The signature covers the exact bytes received. Parsing and serializing the event first could
  // change spacing or escapes and make a genuine signature fail.
  const body = await readBodyBytes(request);
  const key = env.PAYSTACK_SECRET_KEY;
  if (!key) throw new HttpError(503, 'WEBHOOK_SECRET_MISSING', 'Paystack webhook verification is not configured.');
  if (!signature) throw new HttpError(401, 'UNAUTHORIZED_WEBHOOK', 'Missing x-paystack-signature header.');
  if (!constantTimeEqual(await hmacHex('SHA-512', key, body), signature.toLowerCase()))
    throw new HttpError(403, 'INVALID_SIGNATURE', 'Invalid Paystack webhook signature.');
  return asFields(await readJson(request));
}

/**
 * Both columns must hold the reference. storeDeposit leaves paystack_reference null for other
 * providers, so their deposits are not found here.
 */
const findDeposit = ({ db }: Call, reference: string): Promise<DepositRow | null> =>
  db.first(
    `SELECT ${DEPOSIT_COLUMNS} FROM financial_transactions
     WHERE reference = ?1 AND paystack_reference = ?1 AND transaction_type = 'deposit'`,
    reference,
  );

async function settleFunding(call: Call, payment: Fields): Promise<Fields> {
  const { userId, internalReference } = asFields(payment.metadata);
  // Blank strings count as missing, so an incomplete payload is answered with its own reason
  // before the ledger is queried.
  const named = [payment.reference, userId, internalReference].every((text) => typeof text === 'string' && text.trim() !== '');
  if (!named) return { processed: false, walletCredited: false, reason: 'MISSING_FUNDING_REFERENCE_OR_USER' };

  const reference = asText(payment.reference);
  const row = await findDeposit(call, reference);
  if (!row) return { reference, processed: false, walletCredited: false, reason: 'NO_MATCHING_FUNDING_RECORD' };
  // For any status but success the outcome is false and applyPayment is not called, so no incident
  // is recorded.
  const outcome =
    payment.status === 'success' &&
    (await applyPayment(call.db, row, { provider: 'paystack', payment, matches: paysDeposit(payment, row) }));
  switch (outcome) {
    case 'credited':
      return { reference, processed: true, walletCredited: true, amountKobo: row.amount_kobo, currency: 'NGN' };
    case 'duplicate':
      return { reference, processed: true, duplicate: true, walletCredited: true };
    // The error makes the webhook fail so that it can be delivered again, by which time a parallel
    // change to the row has finished.
    case 'unsettled':
      throw new HttpError(
        500,
        'DEPOSIT_NOT_APPLIED',
        'The verified payment could not be applied to the wallet yet. Paystack may retry this webhook.',
      );
    // Covers a payment that did not succeed, a mismatch and a closed deposit. They share one
    // reason here; for the last two, the incident stored by applyPayment tells them apart.
    default:
      return { reference, processed: false, walletCredited: false, reason: 'PAYMENT_DETAILS_MISMATCH' };
  }
}

async function applyRefund(call: Call, event: string, refund: Fields): Promise<Fields> {
  const reference = typeof refund.transaction_reference === 'string' ? refund.transaction_reference.trim() : '';
  if (!reference) return { processed: false, reason: 'missing_transaction_reference' };
  const userId = await closeRefundedPayment(call.db, reference);
  // Without a user there is no incident, but the commissions below are still reconciled.
  if (userId) {
    const payment = { ...refund, id: refund.id ?? refund.refund_reference, status: event };
    await recordPaymentIncident(call.db, { provider: 'paystack', kind: 'refund', reference, userId, payment });
  }
  // A missing amount has to stay undefined: Number(null) is 0, which would read as a refund of
  // nothing.
  const refundedKobo = refund.amount === undefined || refund.amount === null ? undefined : Number(refund.amount);
  return { processed: true, affectedCommissions: await reconcileGrowthRefund(call.db.db, reference, event, Date.now(), refundedKobo) };
}

/**
 * Null means that no known product claimed the charge. receiveEvent then acknowledges it with a
 * reason instead of failing, as a repeat would end the same way.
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

async function receiveEvent(call: Call): Promise<Response> {
  const { event, data } = await readSignedEvent(call);
  let outcome: Fields = { processed: false };
  if (event === 'charge.success')
    outcome = (await settleCharge(call, asFields(data))) ?? { processed: false, reason: 'dedicated_account_deposits_not_enabled' };
  else if (typeof event === 'string' && REFUND_EVENTS.includes(event)) outcome = await applyRefund(call, event, asFields(data));
  return successResponse({ received: true, event, ...outcome });
}

export const paystack: Provider = {
  id: 'paystack',
  name: 'Paystack',
  referencePrefix: 'kld',
  // One key is enough here, because it both authorizes API calls and signs the webhooks.
  isConfigured: (env) => Boolean(env.PAYSTACK_SECRET_KEY),

  async openCheckout(env, { reference, amountKobo, customer, metadata }) {
    const response = await callApi(env, '/transaction/initialize', {
      method: 'POST',
      body: {
        email: customer.email,
        amount: amountKobo,
        reference,
        currency: 'NGN',
        callback_url: env.APP_URL ? `${env.APP_URL.replace(/\/+$/, '')}/` : undefined,
        metadata,
      },
    });
    if (!response) return 'unreachable';
    const { authorization_url: checkoutUrl, access_code: accessCode, reference: echoed } = asFields(response.body.data);
    const isHosted = isHostedCheckout(checkoutUrl, env.VITE_PAYSTACK_CHECKOUT_HOST || 'checkout.paystack.com');
    // The echoed reference must be ours, because webhooks and verify find the deposit by it. A
    // payment under another reference could not be matched to the row.
    const accepted = response.ok && response.body.status === true && isHosted && echoed === reference;
    return accepted ? { authorizationUrl: checkoutUrl, accessCode: asText(accessCode) || null } : 'refused';
  },

  // Gives one of three answers: null if Paystack gave no usable reply, a status if the deposit is
  // unpaid, or the payment with its match result, in the form that applyPayment takes.
  async verify(env, deposit, deadline) {
    const response = await callApi(env, `/transaction/verify/${encodeURIComponent(deposit.reference)}`, { deadline });
    const payment = asFields(response?.body.data);
    if (!response?.ok || response.body.status !== true) return null;
    // A status outside the list counts as pending, so an unfamiliar one does not end the deposit.
    if (payment.status !== 'success') return UNPAID.find((status) => status === payment.status) ?? 'pending';
    const fees = payment.fees ?? 0;
    const metadata = {
      providerStatus: 'success',
      providerVerifiedAt: Date.now(),
      providerGrossAmountKobo: payment.amount,
      providerFeesKobo: fees,
    };
    // The fees are checked here as well because paysDeposit ignores them when the amount already
    // equals the deposit. A malformed fee is therefore a mismatch and is not merged into the
    // ledger's metadata.
    return { provider: 'paystack', payment, matches: isKobo(fees) && paysDeposit(payment, deposit), metadata };
  },

  receiveEvent: withErrorCode('WEBHOOK_ERROR', 'Error processing webhook.', receiveEvent),
};
