import type { Settings } from '../env.ts';
import { ProviderAuthError } from '../router.ts';
import { emailClaim, joinNames, nameOrNull, parseBoolClaim, splitFullName, textOrNull, type VerifiedProviderIdentity } from './identity.ts';
import { callProvider, invalidToken, verifyRs256JwtWithJwks } from './idTokens.ts';
import { defaultGoogleRedirectUri } from './origins.ts';
import { firstSetting, getGoogleAllowedAudiences, providerEndpoints } from './settings.ts';

export interface GoogleCredential {
  idToken?: string;
  code?: string;
  redirectUri?: string;
  codeVerifier?: string;
  expectedNonce?: string;
}

/** Exchanges an authorization code for an ID token. */
async function exchangeCode(code: string, credential: GoogleCredential, env: Settings): Promise<string> {
  const clientId = firstSetting(env, 'GOOGLE_CLIENT_ID');
  const clientSecret = firstSetting(env, 'GOOGLE_CLIENT_SECRET');
  if (!clientId || !clientSecret)
    throw new ProviderAuthError(
      'Google OAuth code exchange requires GOOGLE_CLIENT_ID and GOOGLE_CLIENT_SECRET.',
      'PROVIDER_NOT_CONFIGURED',
      503,
    );
  const form = new URLSearchParams({
    code,
    client_id: clientId,
    client_secret: clientSecret,
    redirect_uri: credential.redirectUri?.trim() || defaultGoogleRedirectUri(env),
    grant_type: 'authorization_code',
  });
  const verifier = credential.codeVerifier?.trim();
  if (verifier) form.set('code_verifier', verifier);

  const { ok, body } = await callProvider('google', providerEndpoints('google', env).tokenUrl, form);
  const idToken = textOrNull(body.id_token);
  if (ok && idToken) return idToken;
  if (/expired/i.test(textOrNull(body.error_description) ?? textOrNull(body.error) ?? ''))
    throw new ProviderAuthError('Google authorization code has expired. Please try signing in again.', 'EXPIRED_AUTHORIZATION_CODE', 401);
  throw new ProviderAuthError('Google authorization code could not be verified.', 'INVALID_AUTHORIZATION_CODE', 401);
}

export async function verifyGoogleCredential(credential: GoogleCredential, env: Settings): Promise<VerifiedProviderIdentity> {
  const audiences = getGoogleAllowedAudiences(env);
  if (audiences.length === 0)
    throw new ProviderAuthError(
      'Google sign-in is not configured on this server yet (missing GOOGLE_CLIENT_ID).',
      'PROVIDER_NOT_CONFIGURED',
      503,
    );
  const code = credential.code?.trim();
  const idToken = credential.idToken?.trim() || (code && (await exchangeCode(code, credential, env)));
  if (!idToken)
    throw new ProviderAuthError('A verified Google credential (idToken or authorization code) is required.', 'VALIDATION_FAILED', 422);

  const { keysUrl, issuers } = providerEndpoints('google', env);
  const claims = await verifyRs256JwtWithJwks(idToken, 'google', keysUrl, issuers, audiences);
  const authorizedParty = textOrNull(claims.azp);
  if (authorizedParty && !audiences.includes(authorizedParty))
    throw invalidToken('Google token authorized party (azp) does not match Kelumi configuration.');
  const nonce = credential.expectedNonce?.trim();
  if (nonce && textOrNull(claims.nonce) !== nonce) throw invalidToken('Google identity token nonce mismatch.');
  const email = emailClaim(claims, env);
  if (!email || !parseBoolClaim(claims.email_verified))
    throw new ProviderAuthError('Google identity token must include a verified email address.', 'UNVERIFIED_PROVIDER_EMAIL', 401);

  const givenName = nameOrNull(claims.given_name);
  const familyName = nameOrNull(claims.family_name);
  const displayName = nameOrNull(claims.name) ?? joinNames(givenName, familyName);
  const [firstWord, otherWords] = splitFullName(displayName);
  return {
    provider: 'google',
    subject: textOrNull(claims.sub) ?? '',
    email,
    emailVerified: true,
    isPrivateRelay: false,
    displayName,
    firstName: givenName ?? firstWord,
    lastName: familyName ?? otherWords,
    avatarUrl: textOrNull(claims.picture),
  };
}
