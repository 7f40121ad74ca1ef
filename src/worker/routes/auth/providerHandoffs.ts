import { hashOAuthHandoffCode } from '../../../server/data/providers.ts';
import { asText } from '../../../server/values.ts';
import { decryptMailPayload } from '../../../services/mailCore.ts';
import { type Call, HttpError, readObject } from '../../router.ts';
import { resolveJwtSecret } from '../../session.ts';
import { formatAuthUser } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';

/** The body's hand-off code, or the refusal of one that cannot be ours. */
async function readCode(request: Request, refusal: HttpError): Promise<string> {
  const code = asText((await readObject(request))?.code).trim();
  if (code.length < 20 || code.length > 256) throw refusal;
  return code;
}

/** Gives the app the session that a sign-in in the whole window opened. */
export async function exchangeHandoff({ request, env, db }: Call): Promise<Response> {
  const refusal = new HttpError(400, 'INVALID_OAUTH_HANDOFF', 'Invalid or missing authentication handoff code.');
  const code = await readCode(request, refusal);
  const handoff = await db.consumeOAuthHandoff(await hashOAuthHandoffCode(code, env.HANDOFF_HASH_PREFIX));
  if (!handoff)
    throw new HttpError(401, 'INVALID_OAUTH_HANDOFF', 'This authentication handoff is invalid, expired, or has already been used.');
  const user = await db.findUserById(handoff.userId);
  if (!user) throw new HttpError(401, 'AUTH_ACCOUNT_NOT_FOUND', 'Authenticated Kelumi account could not be restored.');
  const token = await decryptMailPayload<string>(handoff.token, resolveJwtSecret(env));
  return successResponse({ token, user: formatAuthUser(user, env), isNewUser: handoff.isNewUser });
}

/** Shows the sign-up form whom it is for; the registration itself spends the code. */
export async function prepareRegistration({ request, env, db }: Call): Promise<Response> {
  const refusal = new HttpError(400, 'INVALID_OAUTH_REGISTRATION', 'Invalid or missing registration handoff code.');
  const code = await readCode(request, refusal);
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
