/*
 * Takes wallet deposits through Flutterwave: it opens a hosted checkout and turns webhook events
 * into ledger changes. An event must first carry the configured hash. For a charge, only the
 * transaction id is then used, and status, amount and reference come from Flutterwave's API. The
 * reference leads to the stored deposit, whose metadata must name this provider and the same user
 * before applyPayment decides the outcome. Refund events close the deposit and leave an incident.
 * Conditions that a later delivery may resolve are thrown as 503, while final outcomes are
 * acknowledged.
 */
import { constantTimeEqual } from '../../server/crypto.ts';
import { asFields, asText, type Fields, parseJson } from '../../server/values.ts';
import type { Settings } from '../env.ts';
import { type Call, HttpError, readObject } from '../router.ts';
import { appHostname, successResponse } from '../utils.ts';
import {
  applyPayment,
  creditedTransaction,
  DEPOSIT_COLUMNS,
  type DepositRow,
  FUNDING_PRODUCT,
  failDeposit,
  noteUnpaid,
} from './deposits.ts';
import { recordPaymentIncident } from './incidents.ts';
import { isHostedCheckout, type Provider, type ProviderRequest, providerRequest } from './provider.ts';
import { closeRefundedPayment } from './refunds.ts';

/** The share of each payment that Flutterwave holds in reserve, and for how long. */
const RESERVE = { providerReserveRateBps: 1000, providerReserveHoldDays: 180 };

const callApi = (env: Settings, path: string, request?: ProviderRequest) =>
  providerRequest(env.FLUTTERWAVE_API_BASE_URL || 'https://api.flutterwave.com', env.FLUTTERWAVE_SECRET_KEY, path, request);

/** Flutterwave reports naira. */
const toKobo = (naira: unknown): number => Number.parseFloat(asText(naira)) * 100;

const acknowledge = (fields: Fields) => successResponse({ received: true, provider: 'flutterwave', ...fields });

/**
 * The header holds the shared hash itself and does not depend on the body. It therefore vouches
 * for the sender but not for the contents, which is why fetchTransaction asks the API for the
 * details.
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
  // "." and ".." survive URL encoding and would change the endpoint.
  if (['', '.', '..'].includes(transactionId))
    throw new HttpError(400, 'INVALID_WEBHOOK_PAYLOAD', 'Flutterwave event is missing a transaction ID.');
  if (!env.FLUTTERWAVE_SECRET_KEY)
    throw new HttpError(503, 'PROVIDER_SECRET_MISSING', 'Flutterwave transaction verification is not configured.');
  const verification = await callApi(env, `/v3/transactions/${encodeURIComponent(transactionId)}/verify`);
  if (!verification)
    throw new HttpError(
      503,
      'PROVIDER_VERIFICATION_UNAVAILABLE',
      'Could not verify the Flutterwave transaction. The event can be retried.',
    );
  // This status tells whether the lookup worked, not whether the customer paid. The payment has
  // its own status inside data, which receiveEvent checks.
  if (!verification.ok || verification.body.status !== 'success' || !verification.body.data)
    throw new HttpError(503, 'PROVIDER_VERIFICATION_FAILED', 'Flutterwave transaction verification failed. The event can be retried.');
  return asFields(verification.body.data);
}

/**
 * The lookup does not filter by provider, so a deposit made through another one can be found.
 * receiveEvent rules that out from the row's metadata.
 */
const findDeposit = ({ db }: Call, reference: string): Promise<DepositRow | null> =>
  db.first(`SELECT ${DEPOSIT_COLUMNS} FROM financial_transactions WHERE reference = ? AND transaction_type = 'deposit'`, reference);

/** Flutterwave only takes deposits, so every refund is recorded, even one that names neither our reference nor the transaction. */
async function applyRefund(call: Call, event: string, refund: Fields): Promise<void> {
  // A refund that names only the transaction needs a lookup to learn our reference. If that lookup
  // fails, it throws before anything is closed or recorded, so a repeated event starts afresh.
  const refunded = refund.tx_ref || !refund.tx_id ? refund : await fetchTransaction(call, refund.tx_id);
  const reference = asText(refunded.tx_ref);
  const userId = await closeRefundedPayment(call.db, reference, asText(refund.tx_id));
  // The order of the spread matters: the event name is used as status only if the refund has none,
  // while the converted amount has to come last to replace the naira value.
  const payment = { status: event, ...refund, amount: toKobo(refund.amount_refunded ?? refund.amount) };
  await recordPaymentIncident(call.db, { provider: 'flutterwave', kind: 'refund', reference, userId, payment });
}

async function receiveEvent(call: Call): Promise<Response> {
  requireSecretHash(call);
  const event = await readObject(call.request);
  if (!event) throw new HttpError(400, 'INVALID_WEBHOOK_PAYLOAD', 'Invalid Flutterwave webhook payload.');
  const name = asText(event.event);
  // A refund event also reaches the next check, so once handled it is answered with the same
  // acknowledgement as event types that are not used here.
  if (name.startsWith('refund.')) await applyRefund(call, name, asFields(event.data));
  if (name !== 'charge.completed') return acknowledge({ ignored: true });
  const transaction = await fetchTransaction(call, asFields(event.data).id);
  const reference = asText(transaction.tx_ref);
  if (!reference) throw new HttpError(400, 'INVALID_PROVIDER_TRANSACTION', 'Verified Flutterwave transaction has no reference.');

  const { db } = call;
  const row = await findDeposit(call, reference);
  if (!row) return acknowledge({ processed: false, reason: 'no_matching_kelumi_deposit' });
  // storeDeposit wrote these three fields. Metadata that cannot be parsed becomes an empty object,
  // so the comparison below fails and nothing is credited.
  const { provider, product, userId } = asFields(parseJson<unknown>(row.metadata, {}));
  if (provider !== 'flutterwave' || product !== FUNDING_PRODUCT || userId !== row.recipient_user_id)
    return acknowledge({ processed: false, reason: 'provider_or_user_mismatch' });

  // This copy in kobo is for incidents. The amount check below reads the untouched transaction,
  // which is still in naira.
  const payment = { ...transaction, amount: toKobo(transaction.amount) };
  const providerTransactionId = asText(transaction.id);
  const mismatch = () => acknowledge({ processed: false, reason: 'verified_transaction_mismatch' });
  // An unsuccessful transaction never reaches applyPayment. The id must be non-empty in the test
  // below, because creditedTransaction returns an empty string for an uncredited row and two empty
  // strings would match.
  if (transaction.status !== 'successful') {
    // The transaction that was credited is no longer successful, so its money went back.
    if (providerTransactionId && creditedTransaction(row) === providerTransactionId)
      await recordPaymentIncident(db, { provider, kind: 'refund', reference, userId, payment });
    if (transaction.status === 'failed') await noteUnpaid(db, row, 'failed');
    return mismatch();
  }

  // The comparison is exact and in naira: a row of 250050 kobo needs an amount of 2500.5, and 2501
  // is a mismatch even though it is more.
  const matches =
    asText(transaction.currency).toUpperCase() === 'NGN' && row.currency === 'NGN' && Number(transaction.amount) === row.amount_kobo / 100;
  // Merged into the row when it is credited. creditedTransaction later reads providerTransactionId
  // to tell a repeated event from a second payment for the same deposit.
  const metadata = {
    providerTransactionId,
    providerReference: asText(transaction.flw_ref),
    providerStatus: 'successful',
    providerVerifiedAt: Date.now(),
    ...RESERVE,
  };
  switch (await applyPayment(db, row, { provider, payment, matches, metadata })) {
    case 'credited':
      return acknowledge({ processed: true, reference, amountNaira: row.amount_kobo / 100, currency: 'NGN' });
    case 'duplicate':
      return acknowledge({ processed: true, duplicate: true, reference });
    case 'mismatch':
      // applyPayment leaves a mismatched deposit as it was, so it is failed here. Only a row that
      // is still pending changes.
      await failDeposit(db, reference, { verificationFailure: 'status_amount_or_currency_mismatch', providerTransactionId });
      return mismatch();
    case 'closed':
      return acknowledge({ processed: false, reason: 'deposit_not_pending' });
    // Throwing instead of acknowledging asks for another delivery, which reads the row again and
    // finds either a finished credit or an open deposit.
    case 'unsettled':
      throw new HttpError(
        503,
        'DEPOSIT_RECONCILIATION_PENDING',
        'The verified Flutterwave deposit could not be fully reconciled. The event can be retried.',
      );
  }
}

export const flutterwave: Provider = {
  id: 'flutterwave',
  name: 'Flutterwave',
  referencePrefix: 'klw',
  depositMetadata: RESERVE,
  // Both values are needed before checkout is offered: the key opens payments and verifies them,
  // and without the hash every webhook that should credit them would be rejected.
  isConfigured: (env) => Boolean(env.FLUTTERWAVE_SECRET_KEY && env.FLUTTERWAVE_SECRET_HASH),

  async openCheckout(env, { reference, amountKobo, customer, metadata }) {
    // Trailing slashes are removed because the redirect path adds its own. An unset or empty
    // address falls back to the app's host name.
    const appUrl = env.APP_URL?.replace(/\/+$/, '') || `https://${appHostname(env)}`;
    // The reference sent as tx_ref comes back on the verified transaction and is how the deposit
    // is found. The amount is converted to naira, so 150000 kobo is sent as 1500.
    const response = await callApi(env, '/v3/payments', {
      method: 'POST',
      body: {
        tx_ref: reference,
        amount: amountKobo / 100,
        currency: 'NGN',
        redirect_url: `${appUrl}/?payment=flutterwave`,
        customer,
        customizations: { title: 'Kelumi Wallet', description: 'Wallet funding' },
        configurations: { session_duration: 30, max_retry_attempt: 3 },
        meta: metadata,
      },
    });
    if (!response) return 'unreachable';
    const { link } = asFields(response.body.data);
    const isHosted = isHostedCheckout(link, env.VITE_FLUTTERWAVE_CHECKOUT_HOST || 'checkout.flutterwave.com');
    // A successful answer is still refused if its link is not on the expected checkout host, so
    // the user is not sent elsewhere.
    const accepted = response.ok && response.body.status === 'success' && isHosted;
    return accepted ? { authorizationUrl: link, accessCode: null } : 'refused';
  },

  receiveEvent,
};
