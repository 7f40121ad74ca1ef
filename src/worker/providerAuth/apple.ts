import { CompactSign, importPKCS8 } from 'jose';
import type { Claims } from '../../server/crypto.ts';
import type { Settings } from '../env.ts';
import { ProviderAuthError } from '../router.ts';
import { emailClaim, joinNames, nameOrNull, parseBoolClaim, textOrNull, type VerifiedProviderIdentity } from './identity.ts';
import { callProvider, invalidToken, verifyRs256JwtWithJwks } from './idTokens.ts';
import { firstSetting, getAppleAllowedAudiences, providerEndpoints } from './settings.ts';

const CLIENT_SECRET_TTL_SECONDS = 300;

export interface AppleCredential {
  idToken?: string;
  identityToken?: string;
  code?: string;
  redirectUri?: string;
  /** The nonce from the OAuth state, for sign-ins that started at our authorize URL. */
  expectedNonce?: string;
  /** The user's name. Apple sends it next to the token, on the first sign-in only. */
  user?: unknown;
}

const asRecord = (value: unknown): Claims => (typeof value === 'object' && value !== null ? (value as Claims) : {});

/** Apple's client secret is a short-lived JWT signed with the deployment's private key. */
async function generateAppleClientSecret(env: Settings, clientId: string): Promise<string> {
  const teamId = firstSetting(env, 'APPLE_TEAM_ID');
  const keyId = firstSetting(env, 'APPLE_KEY_ID');
  const pem = firstSetting(env, 'APPLE_PRIVATE_KEY');
  if (!teamId || !keyId || !pem)
    throw new ProviderAuthError(
      'Apple authorization code exchange requires APPLE_TEAM_ID, APPLE_KEY_ID, and APPLE_PRIVATE_KEY.',
      'PROVIDER_NOT_CONFIGURED',
      503,
    );
  // Single-line settings encode line breaks as "\n".
  const der = pem.replace(/-----(?:BEGIN|END) PRIVATE KEY-----|\\n|\s/g, '');
  const key = await importPKCS8(`-----BEGIN PRIVATE KEY-----\n${der}\n-----END PRIVATE KEY-----`, 'ES256');
  const now = Math.floor(Date.now() / 1000);
  const claims = {
    iss: teamId,
    iat: now,
    exp: now + CLIENT_SECRET_TTL_SECONDS,
    aud: providerEndpoints('apple', env).issuers[0],
    sub: clientId,
  };
  return new CompactSign(new TextEncoder().encode(JSON.stringify(claims)))
    .setProtectedHeader({ alg: 'ES256', kid: keyId, typ: 'JWT' })
    .sign(key);
}

/** Exchanges an authorization code for an ID token. */
async function exchangeCode(code: string, credential: AppleCredential, env: Settings): Promise<string> {
  const clientId = firstSetting(env, 'APPLE_SERVICES_ID', 'APPLE_CLIENT_ID');
  const form = new URLSearchParams({
    client_id: clientId,
    client_secret: await generateAppleClientSecret(env, clientId),
    code,
    grant_type: 'authorization_code',
  });
  const redirectUri = credential.redirectUri?.trim() || firstSetting(env, 'APPLE_REDIRECT_URI');
  if (redirectUri) form.set('redirect_uri', redirectUri);

  const { ok, body } = await callProvider('apple', providerEndpoints('apple', env).tokenUrl, form);
  const idToken = textOrNull(body.id_token);
  if (!ok || !idToken) throw invalidToken('Apple authorization code could not be verified.');
  return idToken;
}

function isApplePrivateRelayEmail(email: string | null, env: Settings): boolean {
  const domain = firstSetting(env, 'PRIVATE_RELAY_EMAIL_DOMAIN').toLowerCase() || 'privaterelay.appleid.com';
  return email?.trim().toLowerCase().endsWith(`@${domain}`) ?? false;
}

/** Rejects a token replayed from another sign-in. Some devices cannot send a nonce, so it is required only with `nonce_supported`. */
function checkNonce(claims: Claims, expected: string): void {
  const nonce = textOrNull(claims.nonce);
  if (nonce ? nonce !== expected : parseBoolClaim(claims.nonce_supported)) throw invalidToken('Apple identity token nonce mismatch.');
}

export async function verifyAppleCredential(credential: AppleCredential, env: Settings): Promise<VerifiedProviderIdentity> {
  const audiences = getAppleAllowedAudiences(env);
  if (audiences.length === 0)
    throw new ProviderAuthError(
      'Apple Sign In is not configured on this server yet (missing APPLE_CLIENT_ID or APPLE_SERVICES_ID).',
      'PROVIDER_NOT_CONFIGURED',
      503,
    );
  const code = credential.code?.trim();
  const idToken = credential.idToken?.trim() || credential.identityToken?.trim() || (code && (await exchangeCode(code, credential, env)));
  if (!idToken)
    throw new ProviderAuthError('A verified Apple credential (idToken or authorization code) is required.', 'VALIDATION_FAILED', 422);

  const { keysUrl, issuers } = providerEndpoints('apple', env);
  const claims = await verifyRs256JwtWithJwks(idToken, 'apple', keysUrl, issuers, audiences);
  const nonce = credential.expectedNonce?.trim();
  if (nonce) checkNonce(claims, nonce);

  const email = emailClaim(claims, env);
  const user = asRecord(credential.user);
  const name = asRecord(user.name);
  const firstName = nameOrNull(name.firstName ?? user.firstName ?? claims.given_name);
  const lastName = nameOrNull(name.lastName ?? user.lastName ?? claims.family_name);
  return {
    provider: 'apple',
    subject: textOrNull(claims.sub) ?? '',
    email,
    emailVerified: email !== null && (claims.email_verified === undefined || parseBoolClaim(claims.email_verified)),
    isPrivateRelay: parseBoolClaim(claims.is_private_relay) || isApplePrivateRelayEmail(email, env),
    displayName: joinNames(firstName, lastName),
    firstName,
    lastName,
    avatarUrl: null,
  };
}
