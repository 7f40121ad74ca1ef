import type { Settings } from '../env.ts';
import { appOrigin } from '../origin.ts';
import { ProviderAuthError } from '../router.ts';
import { appHostname } from '../utils.ts';
import { firstSetting } from './settings.ts';

const GOOGLE_CALLBACK = '/api/auth/google/callback';
const LOCAL_HOSTS = ['localhost', '127.0.0.1'];

const parse = (text: string): URL | null => (URL.canParse(text) ? new URL(text) : null);

/** Without `PREVIEW_HOST_SUFFIX`, no host counts as a preview host. */
function isLocalOrPreview(hostname: string, env: Settings): boolean {
  const suffix = firstSetting(env, 'PREVIEW_HOST_SUFFIX').toLowerCase();
  return LOCAL_HOSTS.includes(hostname) || (suffix !== '' && hostname.endsWith(`.${suffix}`));
}

const authoritativeGoogleRedirectUri = (env: Settings): string =>
  `${env.API_HOSTNAME ? `https://${env.API_HOSTNAME}` : appOrigin(env)}${GOOGLE_CALLBACK}`;

export const defaultGoogleRedirectUri = (env: Settings): string =>
  firstSetting(env, 'GOOGLE_REDIRECT_URI') || authoritativeGoogleRedirectUri(env);

/** Returns the requested redirect URI if it points to this deployment, or the default if none was requested. Throws otherwise. */
export function resolveAllowedGoogleRedirectUri(requested: string | undefined, requestOrigin: string, env: Settings): string {
  const candidate = requested?.trim();
  if (!candidate) return defaultGoogleRedirectUri(env);
  const url = parse(candidate);
  if (!url) throw new ProviderAuthError('Malformed OAuth redirect_uri parameter.', 'INVALID_REDIRECT_URI');

  const allowed = [defaultGoogleRedirectUri(env), authoritativeGoogleRedirectUri(env), `${appOrigin(env)}${GOOGLE_CALLBACK}`];
  const own = parse(requestOrigin);
  if (own && isLocalOrPreview(own.hostname, env)) allowed.push(`${own.origin}${GOOGLE_CALLBACK}`);
  if (url.pathname === GOOGLE_CALLBACK && isLocalOrPreview(url.hostname, env)) allowed.push(url.href);
  if (!allowed.includes(candidate)) throw new ProviderAuthError('Unauthorized OAuth redirect_uri parameter.', 'INVALID_REDIRECT_URI');
  return candidate;
}

/** Whether a page on this origin may receive a sign-in result, which contains a session token. */
export function isAllowedOpenerOrigin(raw: string, env: Settings): boolean {
  const url = parse(raw.trim());
  if (!url) return false;
  const { hostname, protocol } = url;
  if (protocol !== 'https:' && !(protocol === 'http:' && LOCAL_HOSTS.includes(hostname))) return false;
  return [appHostname(env), env.MARKETING_HOSTNAME, env.API_HOSTNAME].includes(hostname) || isLocalOrPreview(hostname, env);
}

/** The origin to post the result to. A disallowed one throws in strict mode and otherwise falls back to the app's origin. */
export function resolveAllowedOpenerOrigin(raw: string | null | undefined, env: Settings, { strict = false } = {}): string {
  const candidate = raw?.trim();
  if (!candidate) return appOrigin(env);
  if (isAllowedOpenerOrigin(candidate, env)) return new URL(candidate).origin;
  if (strict) throw new ProviderAuthError('Unauthorized OAuth client origin.', 'INVALID_ORIGIN');
  return appOrigin(env);
}
