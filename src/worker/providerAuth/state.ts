/*
 * Creates and checks the signed state that links the start of a provider sign-in to its callback,
 * and derives the PKCE values that go with it. Signing stamps a type and a ten-minute lifetime on
 * the caller's values. Verification opens the token, checks time, type and provider, then runs the
 * URLs through the allow rules again. The PKCE verifier depends on the state id, nonce, secret and
 * label, so both ends must use identical values.
 */
import { base64UrlEncode, type Claims, hmac, openJwt, signJwt } from '../../server/crypto.ts';
import type { ProviderName } from '../../server/data/providers.ts';
import { asText } from '../../server/values.ts';
import type { Settings } from '../env.ts';
import { ProviderAuthError } from '../router.ts';
import { resolveAllowedGoogleRedirectUri, resolveAllowedOpenerOrigin } from './origins.ts';

const STATE_TYPE = 'kelumi_oauth_state';
const STATE_TTL_SECONDS = 600;
/**
 * Applies only to an `iat` in the future; `exp` gets no extra time.
 */
const CLOCK_SKEW_SECONDS = 60;

export type SignInIntent = 'login' | 'register';

/** The signed OAuth `state`. It round-trips through the provider, so the server stores nothing. */
export interface OAuthStateClaims {
  typ: typeof STATE_TYPE;
  provider: ProviderName;
  stateId: string;
  redirectUri: string;
  openerOrigin: string;
  nonce: string;
  intent: SignInIntent;
  iat: number;
  exp: number;
}

/**
 * The remaining claims, `typ`, `iat` and `exp`, are set by `signOAuthState`.
 */
export type NewOAuthState = Pick<OAuthStateClaims, 'provider' | 'stateId' | 'redirectUri' | 'openerOrigin' | 'nonce' | 'intent'>;

const unixNow = (): number => Math.floor(Date.now() / 1000);
const invalidState = (message: string) => new ProviderAuthError(message, 'INVALID_OAUTH_STATE', 401);

/**
 * The authorize and callback routes derive the same verifier from the state, so the browser never sees it. The label
 * separates it from other HMACs under the same secret.
 */
export async function derivePkceCodeVerifier(stateId: string, nonce: string, secret: string, label = 'kelumi_pkce_v1:'): Promise<string> {
  // The 32-byte HMAC becomes 43 base64url characters, the shortest verifier PKCE allows. Changing
  // the label or the order of the parts breaks sign-ins already under way.
  return base64UrlEncode(await hmac('SHA-256', secret, `${label}${stateId}:${nonce}`));
}

export async function computePkceCodeChallenge(verifier: string): Promise<string> {
  // PKCE hashes the verifier's characters, not the bytes they encode.
  return base64UrlEncode(new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier))));
}

export async function signOAuthState(input: NewOAuthState, secret: string, env: Settings): Promise<string> {
  // Read once, so that `exp` is exactly 600 seconds after `iat`.
  const now = unixNow();
  const claims: OAuthStateClaims = {
    typ: STATE_TYPE,
    provider: input.provider,
    stateId: input.stateId,
    redirectUri: input.redirectUri,
    openerOrigin: resolveAllowedOpenerOrigin(input.openerOrigin, env, { strict: true }),
    nonce: input.nonce,
    intent: input.intent,
    iat: now,
    exp: now + STATE_TTL_SECONDS,
  };
  return signJwt({ ...claims }, secret);
}

async function openState(state: string, secret: string): Promise<Claims> {
  if (!state) throw invalidState('Missing authentication state parameter.');
  if (state.split('.').length !== 3) throw invalidState('Malformed authentication state parameter.');
  const payload = await openJwt(state, secret).catch(() => {
    throw invalidState('Invalid authentication state signature.');
  });
  try {
    // The spread yields an object even if the payload is JSON `null`. That becomes `{}`, which
    // then fails as expired for lack of `exp`.
    return { ...JSON.parse(payload) };
  } catch {
    throw invalidState('Invalid authentication state payload.');
  }
}

/** Returns the claims of a state that this server signed for this provider, if its URLs are still allowed. Throws otherwise. */
export async function verifyOAuthState(
  state: unknown,
  provider: ProviderName,
  secret: string,
  requestOrigin: string,
  env: Settings,
): Promise<OAuthStateClaims> {
  const claims = await openState(asText(state).trim(), secret);
  const now = unixNow();
  const exp = Number(claims.exp ?? 0);
  const iat = Number(claims.iat ?? 0);
  // A missing `exp` is 0 and a non-numeric one NaN, and `!exp` rejects both. A missing `iat` is 0
  // and passes; the result then carries the current time instead.
  if (!exp || now > exp || iat > now + CLOCK_SKEW_SECONDS)
    throw new ProviderAuthError('Authentication state has expired. Please try signing in again.', 'EXPIRED_OAUTH_STATE', 401);
  // A state without `typ` is accepted, but one with another type is not, so other tokens signed
  // with the same secret cannot serve as a state.
  if ((claims.typ ?? STATE_TYPE) !== STATE_TYPE || claims.provider !== provider)
    throw invalidState('Authentication state provider mismatch.');

  // The trimmed values are returned. Ids must therefore be signed without surrounding spaces, or
  // the callback would derive a different PKCE verifier.
  const stateId = asText(claims.stateId).trim();
  const nonce = asText(claims.nonce).trim();
  if (!nonce || (provider === 'google' && !stateId)) throw invalidState('Authentication state is missing required security parameters.');
  const redirectUri = asText(claims.redirectUri).trim();
  // The URLs are checked against the current settings, so a state can fail if a hostname was
  // removed after signing. An intent other than `register` becomes `login`.
  return {
    typ: STATE_TYPE,
    provider,
    stateId,
    redirectUri: provider === 'google' ? resolveAllowedGoogleRedirectUri(redirectUri, requestOrigin, env) : redirectUri,
    openerOrigin: resolveAllowedOpenerOrigin(asText(claims.openerOrigin), env, { strict: true }),
    nonce,
    intent: claims.intent === 'register' ? 'register' : 'login',
    iat: iat || now,
    exp,
  };
}
