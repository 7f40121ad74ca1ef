/*
 * Signs a user in with a passkey in two requests. The first returns options with a new challenge
 * and saves that challenge. The second consumes it, finds the credential, verifies the response
 * against the stored key and issues a session token. The saved challenge links the two requests,
 * and carries a user id if the username was known.
 */
import { type AuthenticationResponseJSON, generateAuthenticationOptions, verifyAuthenticationResponse } from '@simplewebauthn/server';
import { asText, parseJson } from '../../../server/values.ts';
import { type Call, HttpError } from '../../router.ts';
import { issueAuthSession, resolveJwtSecret } from '../../session.ts';
import { formatAuthUser } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { credentialReference, NOT_VERIFIED, readCeremonyResponse, relyingParty, saveChallenge, verifying } from './ceremony.ts';

/** Without a known username there is no allow list, so the device may use any of its passkeys for this app. */
export async function signInOptions(call: Call): Promise<Response> {
  const user = await call.db.findUserByUsername(call.url.searchParams.get('username')?.trim() ?? '');
  const options = await generateAuthenticationOptions({
    rpID: relyingParty(call).id,
    userVerification: 'preferred',
    allowCredentials: user ? (await call.db.listPasskeyCredentials(user.id)).map(credentialReference) : undefined,
  });
  await saveChallenge(call, 'authentication', options.challenge, user?.id);
  return successResponse(options);
}

export async function verifySignIn(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const { challenge, response } = await readCeremonyResponse<AuthenticationResponseJSON>(request);
  const issued = await db.consumePasskeyChallenge(challenge, 'authentication');
  if (!issued) throw new HttpError(400, 'PASSKEY_CHALLENGE_INVALID', 'This passkey sign-in session expired. Please try again.');

  return verifying(401, 'Passkey sign-in failed.', async () => {
    const passkey = await db.findPasskeyCredential(asText(response.id));
    const unknown = new HttpError(401, 'PASSKEY_NOT_RECOGNIZED', 'Passkey not recognized.');
    // A user id on the challenge ties it to that account: options requested for one user cannot be
    // completed with the passkey of another. Without one, the credential alone decides who signs
    // in.
    if (!passkey || (issued.user_id && issued.user_id !== passkey.user_id)) throw unknown;
    const user = await db.findUserById(passkey.user_id);
    if (!user) throw new HttpError(401, 'AUTH_ACCOUNT_NOT_FOUND', 'Account not found');

    const { id, origins } = relyingParty(call);
    // The key is stored as JSON of a spread byte array, so {"0":7,"1":9} becomes the bytes 7 and
    // 9. Object.values visits integer keys in ascending order, which keeps the bytes in sequence.
    const publicKey = Uint8Array.from(Object.values(parseJson<Record<string, number>>(passkey.public_key_json, {})));
    const { verified, authenticationInfo } = await verifyAuthenticationResponse({
      response,
      expectedChallenge: challenge,
      expectedOrigin: origins,
      expectedRPID: id,
      credential: { ...credentialReference(passkey), publicKey, counter: passkey.counter || 0 },
      requireUserVerification: false,
    });
    if (!verified) throw new HttpError(401, 'PASSKEY_VERIFICATION_FAILED', NOT_VERIFIED);
    // Stored only after a successful verification, because the next sign-in passes this value to
    // the library as the credential's counter.
    await db.updatePasskeyCounter(passkey.credential_id, authenticationInfo.newCounter);
    const token = await issueAuthSession(db, user, resolveJwtSecret(env), request, { passkeyId: passkey.id, error: unknown });
    return successResponse({ token, user: formatAuthUser(user, call), passkey: true });
  });
}
