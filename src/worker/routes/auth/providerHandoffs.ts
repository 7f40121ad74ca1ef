import { decryptJson } from '../../../server/crypto.ts';
import { generateOAuthHandoffCode, hashOAuthHandoffCode, type ProviderName } from '../../../server/data/providers.ts';
import type { UserRow } from '../../../server/data/users.ts';
import { ownerKey } from '../../../server/emailAddress.ts';
import { newId } from '../../../server/ids.ts';
import { asText } from '../../../server/values.ts';
import { listUnconfirmedAccounts, resolveOrLinkProviderUser } from '../../providerAuth/accounts.ts';
import { fromStored, toStored, type VerifiedProviderIdentity } from '../../providerAuth/identity.ts';
import { type Call, HttpError, readObject } from '../../router.ts';
import { authenticateToken, resolveJwtSecret } from '../../session.ts';
import { formatAuthUser } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { alreadyRegistered, registrationExpired } from './taken.ts';

const REGISTRATION_TTL_MS = 600_000;

/** Returns the body's hand-off code, or throws `invalid` if its length is implausible. */
async function readCode(request: Request, invalid: HttpError): Promise<string> {
  const code = asText((await readObject(request))?.code).trim();
  if (code.length < 20 || code.length > 256) throw invalid;
  return code;
}

/** Exchanges a hand-off code for the session created by a full-page sign-in. */
export async function exchangeHandoff(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const invalid = new HttpError(400, 'INVALID_OAUTH_HANDOFF', 'Invalid or missing authentication handoff code.');
  const code = await readCode(request, invalid);
  const handoff = await db.consumeOAuthHandoff(await hashOAuthHandoffCode(code, env.HANDOFF_HASH_PREFIX));
  const expired = new HttpError(401, 'INVALID_OAUTH_HANDOFF', 'This authentication handoff is invalid, expired, or has already been used.');
  if (!handoff) throw expired;
  const user = await db.findUserById(handoff.userId);
  if (!user) throw new HttpError(401, 'AUTH_ACCOUNT_NOT_FOUND', 'Authenticated Kelumi account could not be restored.');
  const token = await decryptJson<string>(handoff.token, resolveJwtSecret(env));
  // A password reset may have revoked the session since the hand-off was created.
  if (!(await authenticateToken(token, env, db))) throw expired;
  return successResponse({ token, user: formatAuthUser(user, call), isNewUser: handoff.isNewUser });
}

/** What the app learns about a provider identity that has no account yet. */
const describeIdentity = ({ displayName, email, firstName, lastName, avatarUrl }: VerifiedProviderIdentity, accounts: string[]) => ({
  name: displayName,
  email,
  firstName,
  lastName,
  avatarUrl,
  accounts,
});

export interface ProviderRegistration {
  registrationHandoffCode: string;
  provider: ProviderName;
  providerIdentity: ReturnType<typeof describeIdentity>;
}

/**
 * Stores the identity until the user has completed the sign-up form, or has signed in to one of `accounts`, which typed its
 * address.
 */
export async function startRegistration(
  { env, db }: Call,
  identity: VerifiedProviderIdentity,
  accounts: string[],
): Promise<ProviderRegistration> {
  const registrationHandoffCode = generateOAuthHandoffCode();
  await db.createOAuthRegistrationHandoff({
    ...toStored(identity),
    id: newId('oauth_reg'),
    codeHash: await hashOAuthHandoffCode(registrationHandoffCode, env.HANDOFF_HASH_PREFIX),
    expiresAt: Date.now() + REGISTRATION_TTL_MS,
  });
  return { registrationHandoffCode, provider: identity.provider, providerIdentity: describeIdentity(identity, accounts) };
}

/**
 * Links a stored identity to the account of a user who has just entered its password. Can be repeated after a lost response.
 * The account must have typed the identity's address: otherwise a link with a stranger's code could add the stranger's identity.
 */
export async function linkRegistration({ env, db }: Call, user: UserRow, passwordHash: string, code: string): Promise<UserRow> {
  const handoff = await db.getOAuthRegistrationHandoff(await hashOAuthHandoffCode(code, env.HANDOFF_HASH_PREFIX));
  if (!handoff) throw registrationExpired('has expired');
  const identity = fromStored(handoff);
  const { email, emailVerified } = identity;
  if (!email || !emailVerified || ownerKey(user.email ?? '') !== ownerKey(email)) throw registrationExpired('is for another email address');
  const linked = await resolveOrLinkProviderUser(db, identity, user.id, { passwordHash });
  if (linked.user.id !== user.id) throw alreadyRegistered(handoff);
  return linked.user;
}

/** Returns the identity to prefill the sign-up form. Only the registration itself consumes the code. */
export async function prepareRegistration({ request, env, db }: Call): Promise<Response> {
  const invalid = new HttpError(400, 'INVALID_OAUTH_REGISTRATION', 'Invalid or missing registration handoff code.');
  const code = await readCode(request, invalid);
  const handoff = await db.getOAuthRegistrationHandoff(await hashOAuthHandoffCode(code, env.HANDOFF_HASH_PREFIX));
  if (!handoff)
    throw new HttpError(
      401,
      'INVALID_OAUTH_REGISTRATION',
      'This registration has expired or was already completed. Please choose your sign-in provider again.',
    );
  const identity = fromStored(handoff);
  const accounts = await listUnconfirmedAccounts(db, identity);
  return successResponse({ registrationHandoffCode: code, providerIdentity: describeIdentity(identity, accounts) });
}
