/*
 * Signs in, or links a provider, with a credential that the app already holds, so there is no
 * redirect page and the answer goes straight back to the app. The credential is first verified
 * into an identity. Without a session, a known identity signs in, while an unknown one gets only a
 * registration code. With a session, the identity is resolved against the caller's account, backed
 * by whatever the caller has proved.
 */
import type { ProviderName } from '../../../server/data/providers.ts';
import type { SignInProof } from '../../../server/data/signInProof.ts';
import type { Fields } from '../../../server/values.ts';
import { boundedText } from '../../fieldLimits.ts';
import { withDefaultAppUrl } from '../../origin.ts';
import { requireCurrentPassword } from '../../passwords.ts';
import { findExistingProviderUser, linkProof, listUnconfirmedAccounts, resolveOrLinkProviderUser } from '../../providerAuth/accounts.ts';
import { verifyProviderCredential } from '../../providerAuth/credentials.ts';
import type { VerifiedProviderIdentity } from '../../providerAuth/identity.ts';
import { resolveAllowedGoogleRedirectUri } from '../../providerAuth/origins.ts';
import { PROVIDER_LABELS } from '../../providerAuth/settings.ts';
import { verifyOAuthState } from '../../providerAuth/state.ts';
import { type Call, HttpError, readObject } from '../../router.ts';
import { type AuthContext, authenticateRequest, issueAuthSession, renewToken, resolveJwtSecret } from '../../session.ts';
import { formatAuthUser } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { firstText } from './fields.ts';
import { startRegistration } from './providerHandoffs.ts';

/** Verifies the credential that the app obtained from the provider's SDK. */
async function verifyIdentity(provider: ProviderName, body: Fields, { url, env }: Call): Promise<VerifiedProviderIdentity> {
  // Several spellings of each field are accepted, because client libraries name the same value
  // differently. Either an ID token or a code is enough.
  const idToken = firstText(body, 'idToken', 'id_token', 'credential', 'identityToken');
  const code = firstText(body, 'code', 'authorizationCode');
  if (!idToken && !code) {
    const message = `A cryptographic ${PROVIDER_LABELS[provider]} idToken or authorization code is required.`;
    throw new HttpError(422, 'VALIDATION_FAILED', message);
  }
  const sentState = firstText(body, 'state');
  // The state is optional here, but one that was sent has to pass verification. Without it, state
  // is null and the nonce and redirect URI can come only from the body.
  const state = sentState ? await verifyOAuthState(sentState, provider, resolveJwtSecret(env), url.origin, env) : null;
  let redirectUri = firstText(body, 'redirectUri', 'redirect_uri');
  // A Google code without a state has no signed redirect URI to rely on, so the one in the body
  // must pass the same resolver that authorizeUrl uses.
  if (provider === 'google' && code && !state) redirectUri = resolveAllowedGoogleRedirectUri(redirectUri, url.origin, env);
  const sent = { idToken, code, redirectUri, codeVerifier: firstText(body, 'codeVerifier', 'code_verifier') };
  return verifyProviderCredential(provider, { ...sent, nonce: firstText(body, 'nonce'), user: body.user }, state, env);
}

/** Checks the current password, if the signed-in caller sent it. Returns everything that the caller has proved. */
async function proofOf(call: Call, { userId, sessionId }: AuthContext, currentPassword: string): Promise<SignInProof> {
  // Without a password there is no lookup, and the proof consists of the session alone. The
  // password hash is added only after requireCurrentPassword has accepted what was typed.
  const user = currentPassword ? await call.db.findUserById(userId) : null;
  if (user) await requireCurrentPassword(call, user, currentPassword);
  return { sessionId, passwordHash: user?.password_hash ?? undefined };
}

/** Sign-in for the mobile apps, which get their token from the provider's SDK. */
export async function credentialSignIn(original: Call, provider: ProviderName): Promise<Response> {
  const call: Call = { ...original, env: withDefaultAppUrl(original.env, original.url) };
  const { request, env, db } = call;
  // A body that is no object is treated as empty, so it ends in the 422 of verifyIdentity.
  const body = (await readObject(request)) ?? {};
  // The caller may be signed out: a missing session selects the sign-in path instead of being an
  // error.
  const caller = await authenticateRequest(request, env, db);
  const identity = await verifyIdentity(provider, body, call);
  // An unknown identity does not get an account here without a session. The identity is stored
  // under a hand-off code until the user signs up or picks one of the listed accounts.
  if (!(await findExistingProviderUser(db, identity)) && !caller)
    return successResponse(await startRegistration(call, identity, await listUnconfirmedAccounts(db, identity)));
  const proof = caller ? await proofOf(call, caller, boundedText(body.currentPassword)) : {};
  // The caller's ID is only an input: the user that comes back decides the token below, renewed
  // for the caller's own account and newly issued for any other.
  const { user, isNewUser } = await resolveOrLinkProviderUser(db, identity, caller?.userId, proof);
  const secret = resolveJwtSecret(env);
  // Linking a provider is no new sign-in.
  const token =
    caller?.userId === user.id
      ? await renewToken(db, user, secret, caller.sessionId)
      : await issueAuthSession(db, user, secret, request, linkProof(identity));
  // The status is 201 only if the user is new. Linking and ordinary sign-ins return 200.
  return successResponse({ token, user: formatAuthUser(user, call), isNewUser, provider }, isNewUser ? 201 : 200);
}
