/*
 * Starts a wallet deposit and returns the provider's checkout for it. The provider, amount, email
 * and client reference are checked first; then the deposit is stored, and only then is the
 * checkout opened. When the checkout cannot be opened, the stored deposit is marked as failed
 * before the error is sent. No balance changes here.
 */
import { newId } from '../../../server/ids.ts';
import { asText } from '../../../server/values.ts';
import type { FundingInitialization } from '../../../shared/wire/wallet.ts';
import { readFields } from '../../fieldLimits.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { FUNDING_PRODUCT, failDeposit, storeDeposit } from '../../payments/deposits.ts';
import { PROVIDERS } from '../../payments/providers.ts';
import { HttpError } from '../../router.ts';
import { isPlaceholderEmail } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';

const TEMPORARY_WALLET_FUNDING_MINIMUM_NAIRA = 50;
const REFERENCE_LENGTH = 100;

/**
 * Takes a number or its text and returns kobo, so '100' gives 10000. Fractions, amounts below the
 * minimum and amounts whose kobo value is not a safe integer throw.
 */
function readAmountKobo(amountNaira: unknown): number {
  const naira = Number(asText(amountNaira));
  if (Number.isInteger(naira) && naira >= TEMPORARY_WALLET_FUNDING_MINIMUM_NAIRA && Number.isSafeInteger(naira * 100)) return naira * 100;
  throw new HttpError(400, 'INVALID_AMOUNT', 'Enter a valid whole-naira funding amount of at least ₦50.');
}

export async function initializeFunding({ env, db, request, userId }: MemberCall): Promise<Response> {
  const body = await readFields(request, { strict: true });
  // An unknown or missing provider falls back to the first in the list instead of failing.
  const provider = PROVIDERS.find(({ id }) => id === body.provider) ?? PROVIDERS[0];
  if (!provider.isConfigured(env))
    throw new HttpError(503, 'FUNDING_UNAVAILABLE', `${provider.name} wallet funding is not configured on the production server.`);
  const amountKobo = readAmountKobo(body.amountNaira);
  const user = await db.getUserById(userId);
  if (!user?.email || isPlaceholderEmail(user.email, env))
    throw new HttpError(400, 'EMAIL_REQUIRED', 'Add an email address to your Kelumi account before funding your wallet.');
  const clientReference = asText(body.clientReference).trim();
  if (clientReference.length > REFERENCE_LENGTH) throw new HttpError(400, 'INVALID_REFERENCE', 'Invalid funding request reference.');

  const reference = newId(provider.referencePrefix);
  // Stored before the provider is contacted, so that a payment always has a deposit to match. The
  // client's reference makes a repeated request detectable; without one a random key is used, and
  // each request counts as new. toWellFormed replaces lone surrogates, which have no valid UTF-8
  // form.
  await storeDeposit(db, {
    userId,
    provider: provider.id,
    reference,
    amountKobo,
    idempotencyKey: clientReference.toWellFormed() || crypto.randomUUID(),
    metadata: provider.depositMetadata,
  });
  const checkout = await provider.openCheckout(env, {
    reference,
    amountKobo,
    customer: { email: user.email, name: user.display_name || user.username || 'Kelumi User' },
    metadata: { product: FUNDING_PRODUCT, userId, internalReference: reference },
  });
  // openCheckout reports failure as a string and success as an object whose fields are spread into
  // the reply. 'unreachable' has its own error; other strings mean that the provider's answer was
  // unusable.
  if (typeof checkout === 'string') {
    await failDeposit(db, reference);
    throw checkout === 'unreachable'
      ? new HttpError(
          502,
          'PAYMENT_PROVIDER_UNAVAILABLE',
          `Could not reach ${provider.name}. No wallet funds were added; please try again.`,
        )
      : new HttpError(
          502,
          'PAYMENT_INITIALIZATION_FAILED',
          `${provider.name} did not initialize a valid hosted checkout. No wallet funds were added.`,
        );
  }
  return successResponse({
    initialized: true,
    reference,
    amountNaira: amountKobo / 100,
    currency: 'NGN',
    provider: provider.id,
    ...checkout,
  } satisfies FundingInitialization);
}
