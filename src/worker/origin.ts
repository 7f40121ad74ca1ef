import type { RouteEnv, Settings, WorkerEnv } from './env.ts';
import { appHostname } from './utils.ts';

const LOCAL_HOSTS = ['localhost', '127.0.0.1', '[::1]'];

/**
 * This deployment's origin, for URLs in responses and for recognising its own media. The caller controls the Host header, so
 * once a host name is configured, only the configured ones and localhost are trusted.
 */
export function requestOrigin(request: Request, env: Settings): string {
  const { host, hostname, protocol } = new URL(request.url);
  const appOrigin = env.APP_URL && URL.canParse(env.APP_URL) ? new URL(env.APP_URL).origin : undefined;
  const known = [env.APP_HOSTNAME, env.API_HOSTNAME, appOrigin && new URL(appOrigin).hostname].filter(Boolean);
  // The protocol may come from a header that the caller controls, so only http and https are used.
  if (known.length === 0 || [...known, env.MARKETING_HOSTNAME, ...LOCAL_HOSTS].includes(hostname))
    return `${protocol === 'http:' ? 'http' : 'https'}://${host}`;
  return appOrigin ?? `https://${env.APP_HOSTNAME || env.API_HOSTNAME}`;
}

/** The app's public origin: "https://" and its host name, else the origin of `APP_URL`. */
export function appOrigin(env: Pick<WorkerEnv, 'APP_HOSTNAME' | 'APP_URL'>): string {
  if (!env.APP_HOSTNAME && env.APP_URL && URL.canParse(env.APP_URL)) return new URL(env.APP_URL).origin;
  return `https://${appHostname(env)}`;
}

/** Falls back to the request's origin as `APP_URL` when no host name is configured. */
export function withDefaultAppUrl(env: RouteEnv, url: URL): RouteEnv {
  return env.APP_HOSTNAME || env.APP_URL ? env : { ...env, APP_URL: url.origin };
}
