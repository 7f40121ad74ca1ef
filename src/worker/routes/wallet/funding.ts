import { HAS_IDEMPOTENCY_KEY } from '../../../server/data/wallet.ts';
import { newId } from '../../../server/ids.ts';
import { asText } from '../../../server/values.ts';
import type { FundingInitialization, PaymentProvider } from '../../../shared/wire/wallet.ts';
import type { RouteEnv } from '../../env.ts';
import { FLUTTERWAVE_RESERVE, FUNDING_PRODUCT, failDeposit } from '../../payments/deposits.ts';
import { asFields, isHostedCheckout, providerName, providerRequest } from '../../payments/provider.ts';
import { type Call, HttpError } from '../../router.ts';
import { isPlaceholderEmail } from '../../userRecords.ts';
import { appHostname, successResponse } from '../../utils.ts';
import { readFields, viewerOf } from './access.ts';

const TEMPORARY_WALLET_FUNDING_MINIMUM_NAIRA = 50;
const REFERENCE_LENGTH = 100;

const OWN_DEPOSIT_WITH_KEY = `recipient_user_id = ? AND transaction_type = 'deposit' AND ${HAS_IDEMPOTENCY_KEY}`;

const duplicateRequest = () =>
  new HttpError(
    409,
    'DUPLICATE_FUNDING_REQUEST',
    'This funding request already exists. Refresh your wallet before starting another payment.',
  );

function requireConfigured(env: RouteEnv, provider: PaymentProvider): void {
  const ready = provider === 'paystack' ? env.PAYSTACK_SECRET_KEY : env.FLUTTERWAVE_SECRET_KEY && env.FLUTTERWAVE_SECRET_HASH;
  if (ready) return;
  const message = `${providerName(provider)} wallet funding is not configured on the production server.`;
  throw new HttpError(503, 'FUNDING_UNAVAILABLE', message);
}

function readAmountKobo(amountNaira: unknown): number {
  const naira = Number(asText(amountNaira));
  if (Number.isInteger(naira) && naira >= TEMPORARY_WALLET_FUNDING_MINIMUM_NAIRA && Number.isSafeInteger(naira * 100)) return naira * 100;
  throw new HttpError(400, 'INVALID_AMOUNT', 'Enter a valid whole-naira funding amount of at least ₦50.');
}

interface Deposit {
  userId: string;
  provider: PaymentProvider;
  reference: string;
  amountKobo: number;
  idempotencyKey: string;
}

/** Stores the deposit as pending, once per user and idempotency key. */
async function storeDeposit({ db }: Call, deposit: Deposit): Promise<void> {
  const { userId, provider, reference, amountKobo, idempotencyKey } = deposit;
  const known = await db.first<{ amount_kobo: number }>(
    `SELECT amount_kobo FROM financial_transactions WHERE ${OWN_DEPOSIT_WITH_KEY} LIMIT 1`,
    userId,
    idempotencyKey,
  );
  if (known && known.amount_kobo !== amountKobo)
    throw new HttpError(409, 'REFERENCE_MISMATCH', 'This request reference was already used for a different funding amount.');
  if (known) throw duplicateRequest();

  const metadata = {
    provider,
    product: FUNDING_PRODUCT,
    userId,
    currency: 'NGN',
    idempotencyKey,
    ...(provider === 'flutterwave' ? FLUTTERWAVE_RESERVE : {}),
  };
  const stored = await db.changeOne(
    `INSERT INTO financial_transactions (id, sender_user_id, recipient_user_id, amount_kobo, fee_kobo, currency, transaction_type, status,
       reference, paystack_reference, narration, metadata, created_at)
     SELECT ?, NULL, ?, ?, 0, 'NGN', 'deposit', 'pending', ?, ?, 'Kelumi wallet funding', ?, ?
     WHERE NOT EXISTS (SELECT 1 FROM financial_transactions WHERE ${OWN_DEPOSIT_WITH_KEY})`,
    newId('tx'),
    userId,
    amountKobo,
    reference,
    provider === 'paystack' ? reference : null,
    JSON.stringify(metadata),
    Date.now(),
    userId,
    idempotencyKey,
  );
  if (!stored) throw duplicateRequest();
}

interface Customer {
  email: string;
  name: string;
}

interface Checkout {
  authorizationUrl: string;
  accessCode: string | null;
}

/** Requests a hosted checkout from the provider. Returns failures instead of throwing them. */
async function openCheckout(env: RouteEnv, deposit: Deposit, customer: Customer): Promise<Checkout | 'unreachable' | 'refused'> {
  const { provider, reference, amountKobo, userId } = deposit;
  const appOrigin = env.APP_URL?.replace(/\/+$/, '');
  const metadata = { product: FUNDING_PRODUCT, userId, internalReference: reference };

  if (provider === 'flutterwave') {
    const response = await providerRequest(env, provider, '/v3/payments', {
      method: 'POST',
      body: {
        tx_ref: reference,
        amount: amountKobo / 100,
        currency: 'NGN',
        redirect_url: `${appOrigin || `https://${appHostname(env)}`}/?payment=flutterwave`,
        customer,
        customizations: { title: 'Kelumi Wallet', description: 'Wallet funding' },
        configurations: { session_duration: 30, max_retry_attempt: 3 },
        meta: metadata,
      },
    });
    if (!response) return 'unreachable';
    const { link } = asFields(response.body.data);
    const accepted = response.ok && response.body.status === 'success' && isHostedCheckout(env, provider, link);
    return accepted ? { authorizationUrl: link, accessCode: null } : 'refused';
  }

  const response = await providerRequest(env, provider, '/transaction/initialize', {
    method: 'POST',
    body: {
      email: customer.email,
      amount: amountKobo,
      reference,
      currency: 'NGN',
      callback_url: appOrigin ? `${appOrigin}/` : undefined,
      metadata,
    },
  });
  if (!response) return 'unreachable';
  const { authorization_url: checkoutUrl, access_code: accessCode, reference: echoed } = asFields(response.body.data);
  const accepted = response.ok && response.body.status === true && isHostedCheckout(env, provider, checkoutUrl) && echoed === reference;
  return accepted ? { authorizationUrl: checkoutUrl, accessCode: asText(accessCode) || null } : 'refused';
}

export async function initializeFunding(call: Call): Promise<Response> {
  const { env, db } = call;
  const userId = viewerOf(call);
  const body = await readFields(call.request);
  const provider: PaymentProvider = body.provider === 'flutterwave' ? 'flutterwave' : 'paystack';
  requireConfigured(env, provider);
  const amountKobo = readAmountKobo(body.amountNaira);
  const user = await db.getUserById(userId);
  if (!user?.email || isPlaceholderEmail(user.email, env))
    throw new HttpError(400, 'EMAIL_REQUIRED', 'Add an email address to your Kelumi account before funding your wallet.');
  const clientReference = asText(body.clientReference).trim();
  if (clientReference.length > REFERENCE_LENGTH) throw new HttpError(400, 'INVALID_REFERENCE', 'Invalid funding request reference.');

  const reference = newId(provider === 'paystack' ? 'kld' : 'klw');
  const deposit = { userId, provider, reference, amountKobo, idempotencyKey: clientReference.toWellFormed() || crypto.randomUUID() };
  await storeDeposit(call, deposit);
  const checkout = await openCheckout(env, deposit, { email: user.email, name: user.display_name || user.username || 'Kelumi User' });
  if (typeof checkout === 'string') {
    await failDeposit(db.db, reference);
    const name = providerName(provider);
    throw checkout === 'unreachable'
      ? new HttpError(502, 'PAYMENT_PROVIDER_UNAVAILABLE', `Could not reach ${name}. No wallet funds were added; please try again.`)
      : new HttpError(
          502,
          'PAYMENT_INITIALIZATION_FAILED',
          `${name} did not initialize a valid hosted checkout. No wallet funds were added.`,
        );
  }
  return successResponse({
    initialized: true,
    reference,
    amountNaira: amountKobo / 100,
    currency: 'NGN',
    provider,
    ...checkout,
  } satisfies FundingInitialization);
}
