import { compactVerify, decodeJwt, decodeProtectedHeader, importJWK, type JWK } from 'jose';
import type { Claims } from '../../server/crypto.ts';
import type { ProviderName } from '../../server/data/providers.ts';
import { asText, parseJson } from '../../server/values.ts';
import { ProviderAuthError } from '../router.ts';
import { PROVIDER_LABELS } from './settings.ts';

const REQUEST_TIMEOUT_MS = 10_000;
const KEYS_TTL_MS = 3_600_000;
const EXPIRY_LEEWAY_SECONDS = 30;
const CLOCK_SKEW_SECONDS = 300;

const JWKS_CACHE = new Map<string, { keys: JWK[]; expiresAt: number }>();

/** GETs a provider URL, or POSTs a form to it. A response that is not a JSON object is treated as `{}`. */
export async function callProvider(provider: ProviderName, url: string, form?: URLSearchParams): Promise<{ ok: boolean; body: Claims }> {
  const request: RequestInit = form
    ? { method: 'POST', headers: { 'Content-Type': 'application/x-www-form-urlencoded' }, body: form.toString() }
    : { headers: { Accept: 'application/json' } };
  try {
    const response = await fetch(url, { ...request, signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS) });
    const body = parseJson<unknown>(await response.text(), {});
    return { ok: response.ok, body: typeof body === 'object' ? (body as Claims) : {} };
  } catch (error) {
    console.warn(`[KELUMI_AUTH] No response from ${url}:`, error instanceof Error ? error.message : error);
    throw new ProviderAuthError(
      `Unable to reach ${PROVIDER_LABELS[provider]} authentication service. Please try again.`,
      'PROVIDER_UNAVAILABLE',
      502,
    );
  }
}

async function fetchProviderJwks(provider: ProviderName, keysUrl: string): Promise<JWK[]> {
  const cached = JWKS_CACHE.get(keysUrl);
  if (cached && cached.expiresAt > Date.now()) return cached.keys;
  const label = PROVIDER_LABELS[provider];
  const { ok, body } = await callProvider(provider, keysUrl);
  if (!ok) throw new ProviderAuthError(`Unable to reach ${label} verification keys.`, 'PROVIDER_JWKS_UNAVAILABLE', 502);
  const keys = body.keys as JWK[];
  if (!Array.isArray(keys) || keys.length === 0)
    throw new ProviderAuthError(`Invalid verification key set from ${label}.`, 'PROVIDER_JWKS_INVALID', 502);
  JWKS_CACHE.set(keysUrl, { keys, expiresAt: Date.now() + KEYS_TTL_MS });
  return keys;
}

export const invalidToken = (message: string): ProviderAuthError => new ProviderAuthError(message, 'INVALID_PROVIDER_TOKEN', 401);

/** Runs a step and converts whatever it throws into an invalid-token error with this message. */
async function orInvalidToken<T>(message: string, step: () => T | Promise<T>): Promise<T> {
  try {
    return await step();
  } catch {
    throw invalidToken(message);
  }
}

function checkClaims(claims: Claims, issuers: string[], audiences: string[]): void {
  if (!issuers.includes(asText(claims.iss))) throw invalidToken('Provider identity token issuer is invalid.');
  const audience = Array.isArray(claims.aud) ? claims.aud.map(asText) : [asText(claims.aud)];
  if (!audience.some((item) => item !== '' && audiences.includes(item)))
    throw invalidToken('Provider identity token audience does not match Kelumi configuration.');

  const now = Math.floor(Date.now() / 1000);
  const expiry = Number(claims.exp ?? 0);
  if (!expiry || now >= expiry + EXPIRY_LEEWAY_SECONDS)
    throw new ProviderAuthError('Provider identity token has expired.', 'EXPIRED_PROVIDER_TOKEN', 401);
  const issued = Number(claims.iat ?? 0);
  if (!(issued > 0 && issued <= now + CLOCK_SKEW_SECONDS && issued <= expiry))
    throw invalidToken('Provider identity token issue timestamp is invalid.');
  if (!asText(claims.sub).trim()) throw invalidToken('Provider identity token is missing subject identifier.');
}

/** Returns the claims of an unexpired ID token that the provider signed for one of our client ids. Throws otherwise. */
export async function verifyRs256JwtWithJwks(
  idToken: string,
  provider: ProviderName,
  keysUrl: string,
  issuers: string[],
  audiences: string[],
): Promise<Claims> {
  const token = idToken.trim();
  if (token.split('.').length !== 3) throw invalidToken('Malformed provider identity token.');
  const { header, claims } = await orInvalidToken('Invalid provider identity token encoding.', () => ({
    header: decodeProtectedHeader(token),
    claims: decodeJwt(token) as Claims,
  }));
  if (header.alg !== 'RS256' || !header.kid) throw invalidToken('Unsupported provider token signature algorithm.');

  const jwk = (await fetchProviderJwks(provider, keysUrl)).find((key) => key?.kid === header.kid);
  if (!jwk) throw invalidToken('Provider token signing key could not be verified.');
  const key = await orInvalidToken('Failed to import provider verification key.', () => importJWK(jwk, 'RS256'));
  await orInvalidToken('Provider identity token signature verification failed.', () =>
    compactVerify(token, key, { algorithms: ['RS256'] }),
  );
  checkClaims(claims, issuers, audiences);
  return claims;
}
