import { decryptJson } from '../../../server/crypto.ts';
import { hashOAuthHandoffCode } from '../../../server/data/providers.ts';
import { asText } from '../../../server/values.ts';
import { type Call, HttpError, readObject } from '../../router.ts';
import { authenticateToken, resolveJwtSecret } from '../../session.ts';
import { formatAuthUser } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';

/** Returns the body's hand-off code, or throws `invalid` if its length is implausible. */
async function readCode(request: Request, invalid: HttpError): Promise<string> {
  const code = asText((await readObject(request))?.code).trim();
  if (code.length < 20 || code.length > 256) throw invalid;
  return code;
}

/** Exchanges a hand-off code for the session created by a full-page sign-in. */
export async function exchangeHandoff({ request, env, db }: Call): Promise<Response> {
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
  return successResponse({ token, user: formatAuthUser(user, env), isNewUser: handoff.isNewUser });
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
  const { profileName, firstName, lastName, avatarUrl } = handoff;
  return successResponse({ registrationHandoffCode: code, providerIdentity: { name: profileName, firstName, lastName, avatarUrl } });
}
