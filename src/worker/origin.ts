import type { RouteEnv, WorkerEnv } from './env.ts';
import { appHostname } from './utils.ts';

const LOCAL_HOSTS = ['localhost', '127.0.0.1', '[::1]'];

/**
 * The origin under which this deployment serves, for addresses in answers and for telling own media from foreign ones.
 * The caller chooses the request's host, so once the deployment has a name only its own hosts count.
 */
export function requestOrigin(request: Request, env: Pick<WorkerEnv, 'APP_URL' | 'APP_HOSTNAME' | 'API_HOSTNAME'>): string {
  const { host, hostname, protocol } = new URL(request.url);
  const appOrigin = env.APP_URL && URL.canParse(env.APP_URL) ? new URL(env.APP_URL).origin : undefined;
  const known = [env.APP_HOSTNAME, env.API_HOSTNAME, appOrigin && new URL(appOrigin).hostname].filter(Boolean);
  // A proxy's header names the protocol, or whoever calls without one.
  if (known.length === 0 || known.includes(hostname) || LOCAL_HOSTS.includes(hostname))
    return `${protocol === 'http:' ? 'http' : 'https'}://${host}`;
  return appOrigin ?? `https://${env.APP_HOSTNAME || env.API_HOSTNAME}`;
}

/** Where people open the app: "https://" and its host name, else the origin of `APP_URL`. */
export function appOrigin(env: Pick<WorkerEnv, 'APP_HOSTNAME' | 'APP_URL'>): string {
  if (!env.APP_HOSTNAME && env.APP_URL && URL.canParse(env.APP_URL)) return new URL(env.APP_URL).origin;
  return `https://${appHostname(env)}`;
}

/** A deployment that was given no name goes by the address under which it was called. */
export function withOwnName(env: RouteEnv, url: URL): RouteEnv {
  return env.APP_HOSTNAME || env.APP_URL ? env : { ...env, APP_URL: url.origin };
}
