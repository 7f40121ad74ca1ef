import { generateRegistrationOptions, type RegistrationResponseJSON, verifyRegistrationResponse } from '@simplewebauthn/server';
import { decodeAttestationObject, isoBase64URL, isoCBOR } from '@simplewebauthn/server/helpers';
import { newId } from '../../../server/ids.ts';
import { boundedText } from '../../fieldLimits.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { requireCurrentPassword } from '../../passwords.ts';
import { HttpError, readObject } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { credentialReference, NOT_VERIFIED, readCeremonyResponse, relyingParty, saveChallenge, verifying } from './ceremony.ts';

/** Transports are client input and are later returned by the public sign-in options, so they are bounded. */
const readTransports = (sent: unknown): string[] | undefined =>
  Array.isArray(sent) ? sent.filter((name) => typeof name === 'string' && name.length <= 32).slice(0, 10) : undefined;

/**
 * Replaces the attestation statement with the empty one that the options ask for. The library would otherwise check the caller's
 * certificates, and download a revocation list of any size from any URL in them.
 */
function withoutAttestation(sent: RegistrationResponseJSON): RegistrationResponseJSON {
  if (!sent.response) return sent;
  const authData = decodeAttestationObject(isoBase64URL.toBuffer(sent.response.attestationObject)).get('authData');
  const fields = new Map<string, Parameters<typeof isoCBOR.encode>[0]>([
    ['fmt', 'none'],
    ['attStmt', new Map()],
    ['authData', authData],
  ]);
  return { ...sent, response: { ...sent.response, attestationObject: isoBase64URL.fromBuffer(isoCBOR.encode(fields)) } };
}

/** A passkey outlives a new password, so it needs the current one. That is checked here, before the device creates the passkey. */
export async function registrationOptions(call: MemberCall): Promise<Response> {
  const { userId } = call;
  const user = await call.db.findUserById(userId);
  if (!user) throw new HttpError(404, 'AUTH_ACCOUNT_NOT_FOUND', 'Account not found');
  const { currentPassword } = (await readObject(call.request)) ?? {};
  await requireCurrentPassword(call, user, boundedText(currentPassword));
  const options = await generateRegistrationOptions({
    rpName: 'Kelumi',
    rpID: relyingParty(call).id,
    // Stable across the account's passkeys, so that a device keeps one entry per account.
    userID: new TextEncoder().encode(user.id),
    userName: user.username,
    userDisplayName: user.display_name,
    attestationType: 'none',
    excludeCredentials: (await call.db.listPasskeyCredentials(userId)).map(credentialReference),
    authenticatorSelection: { residentKey: 'preferred', userVerification: 'preferred', authenticatorAttachment: 'platform' },
  });
  await saveChallenge(call, 'registration', options.challenge, userId);
  return successResponse(options);
}

export async function verifyRegistration(call: MemberCall): Promise<Response> {
  const { userId, sessionId } = call;
  const { challenge, response } = await readCeremonyResponse<RegistrationResponseJSON>(call.request);
  const issued = await call.db.consumePasskeyChallenge(challenge, 'registration');
  if (issued?.user_id !== userId)
    throw new HttpError(400, 'PASSKEY_CHALLENGE_INVALID', 'Passkey registration session expired. Please try again.');

  return verifying(400, 'Could not register passkey.', async () => {
    const { id, origins } = relyingParty(call);
    const { verified, registrationInfo } = await verifyRegistrationResponse({
      response: withoutAttestation(response),
      expectedChallenge: challenge,
      expectedOrigin: origins,
      expectedRPID: id,
      requireUserVerification: false,
    });
    if (!verified) throw new HttpError(400, 'PASSKEY_VERIFICATION_FAILED', NOT_VERIFIED);
    const { credential } = registrationInfo;
    const passkey = {
      id: newId('pk'),
      userId,
      credentialId: credential.id,
      publicKeyJson: JSON.stringify({ ...credential.publicKey }),
      counter: credential.counter,
      transports: readTransports(response.response.transports),
    };
    if (!(await call.db.createPasskeyCredential(passkey, { sessionId }))) throw new HttpError(401, 'UNAUTHORIZED', 'Unauthorized');
    return successResponse({ registered: true });
  });
}
