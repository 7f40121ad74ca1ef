/*
 * Prepares a browser sign-in with Google or Apple by building the URL of the provider's
 * authorization page, which is returned to the app rather than redirected to. The provider,
 * redirect URI, opener origin, nonce and intent are signed into the state, which travels through
 * the provider and comes back to the callback. Nothing is written to the database here. Google has
 * two flows, chosen by whether a client secret is configured, while Apple has one.
 */
import type { ProviderName } from '../../../server/data/providers.ts';
import type { RouteEnv } from '../../env.ts';
import { withDefaultAppUrl } from '../../origin.ts';
import { resolveAllowedGoogleRedirectUri, resolveAllowedOpenerOrigin } from '../../providerAuth/origins.ts';
import { firstSetting, providerEndpoints } from '../../providerAuth/settings.ts';
import { computePkceCodeChallenge, derivePkceCodeVerifier, type NewOAuthState, signOAuthState } from '../../providerAuth/state.ts';
import { type Call, ProviderAuthError } from '../../router.ts';
import { resolveJwtSecret } from '../../session.ts';
import { successResponse } from '../../utils.ts';

function clientId(provider: ProviderName, env: RouteEnv): string {
  const google = provider === 'google';
  const id = google
    ? firstSetting(env, 'GOOGLE_CLIENT_ID', 'GOOGLE_WEB_CLIENT_ID', 'VITE_GOOGLE_WEB_CLIENT_ID')
    : firstSetting(env, 'APPLE_SERVICES_ID', 'APPLE_CLIENT_ID');
  // The settings are tried in the order listed above, and the first one found is used. With none
  // of them set, the sign-in stops with a 503 before any state is signed.
  if (id) return id;
  const message = google
    ? 'Google sign-in is not configured yet. Set GOOGLE_CLIENT_ID to enable Google authentication.'
    : 'Apple Sign In is not configured yet. Set APPLE_SERVICES_ID or APPLE_CLIENT_ID to enable Apple authentication.';
  throw new ProviderAuthError(message, 'PROVIDER_NOT_CONFIGURED', 503);
}

function resolveRedirectUri(provider: ProviderName, url: URL, env: RouteEnv): string {
  const requested = url.searchParams.get('redirect_uri')?.trim();
  // For Google, even a missing redirect_uri goes through the resolver, which gets the request's
  // own origin as well.
  if (provider === 'google') return resolveAllowedGoogleRedirectUri(requested, url.origin, env);
  return (
    requested ||
    firstSetting(env, 'APPLE_REDIRECT_URI') ||
    `${(firstSetting(env, 'APP_URL') || url.origin).replace(/\/+$/, '')}/api/auth/apple/callback`
  );
}

/** Without a client secret a code cannot be exchanged, so Google is asked to return the ID token in the URL fragment. */
async function googleFlow({ stateId, nonce }: NewOAuthState, secret: string, env: RouteEnv): Promise<Record<string, string>> {
  if (!firstSetting(env, 'GOOGLE_CLIENT_SECRET')) return { response_mode: 'fragment' };
  // The verifier is derived from the state's own ID and nonce plus the server's secret, so no copy
  // has to be stored between this request and the callback. Changing any of these inputs on one
  // side only would break the code exchange.
  const verifier = await derivePkceCodeVerifier(stateId, nonce, secret, env.PKCE_LABEL);
  return { code_challenge: await computePkceCodeChallenge(verifier), code_challenge_method: 'S256', access_type: 'online' };
}

/** Returns the URL of the provider's sign-in page, including the signed state. */
export async function authorizeUrl({ request, url, env: original }: Call, provider: ProviderName): Promise<Response> {
  const env = withDefaultAppUrl(original, url);
  const secret = resolveJwtSecret(env);
  const requestedOrigin = url.searchParams.get('client_origin')?.trim();
  // A client_origin parameter takes precedence over the Origin header, and only an origin named
  // that way is resolved strictly.
  const openerOrigin = resolveAllowedOpenerOrigin(requestedOrigin || request.headers.get('Origin'), env, { strict: !!requestedOrigin });
  const client_id = clientId(provider, env);
  const redirect_uri = resolveRedirectUri(provider, url, env);
  // Removing the 4 hyphens from the 36-character UUID leaves 32 hexadecimal digits. The same nonce
  // goes into the signed state and the provider's query, which ties the ID token to this sign-in.
  const nonce = crypto.randomUUID().replaceAll('-', '');
  // Anything but "register", including a missing parameter, means login, for which the callback
  // does not create an account.
  const intent = url.searchParams.get('intent') === 'register' ? 'register' : 'login';
  const claims: NewOAuthState = { provider, stateId: crypto.randomUUID(), redirectUri: redirect_uri, openerOrigin, nonce, intent };
  const state = await signOAuthState(claims, secret, env);

  let query: Record<string, string>;
  if (provider === 'google') {
    const flow = await googleFlow(claims, secret, env);
    // A code challenge exists only in the flow with a client secret, so its presence selects
    // "code". Otherwise the ID token itself is requested, and the spread below adds response_mode
    // "fragment".
    const response_type = 'code_challenge' in flow ? 'code' : 'id_token';
    query = { client_id, redirect_uri, response_type, scope: 'openid email profile', state, nonce, prompt: 'select_account', ...flow };
  } else {
    // Apple requires form_post when a name or email is requested, so its answer reaches the
    // callback as a POST with a form body.
    query = { client_id, redirect_uri, response_type: 'code id_token', response_mode: 'form_post', scope: 'name email', state, nonce };
  }
  const { authorizationUrl } = providerEndpoints(provider, env);
  return successResponse({ provider, url: `${authorizationUrl}?${new URLSearchParams(query)}`, redirectUri: redirect_uri });
}
