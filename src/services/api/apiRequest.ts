// Low-level requests and the session token. Code outside this folder uses `apiClient`.
import { currentUserId } from '../accountScope.ts';
import { isDevelopmentHost, SessionEnded, storedText, timeoutSignal } from '../lib/index.ts';
import { type Envelope, readEnvelope } from './envelope.ts';
import { ApiFailure } from './readData.ts';

/** Empty when the API is on the page's own origin. */
export const baseUrl: string = (import.meta.env.VITE_API_BASE_URL ?? '').trim().replace(/\/$/, '');

const pageOrigin = (): string => globalThis.location?.origin ?? '';

/** The API's absolute origin, for sockets, links and comparisons. */
export const apiOrigin = (): string => (baseUrl ? new URL(baseUrl).origin : pageOrigin());

export const isPreviewEnvironment = (): boolean => isDevelopmentHost() || globalThis.location?.hostname === '127.0.0.1';

const storedToken = storedText('kelumi_token');
let token = storedToken.read();
/** False when the token could not be written to storage and is only in memory. */
let isTokenStored = true;

/** Empty when signed out. */
export const getToken = (): string => token;

export function setToken(next: string | null | undefined): void {
  token = next || '';
  isTokenStored = true;
  if (token) isTokenStored = storedToken.write(token);
  else storedToken.remove();
}

/** Re-reads the token, which another tab may have changed or removed. */
export function reloadToken(): void {
  if (isTokenStored) token = storedToken.read();
}

/** The id of the user that the token was issued to, if it can be read. */
function tokenSubject(): string | undefined {
  const [, claims = ''] = token.split('.');
  try {
    return JSON.parse(atob(claims.replaceAll('-', '+').replaceAll('_', '/'))).sub;
  } catch {
    return undefined;
  }
}

/**
 * Identifies the user whose token the next request will carry. Unlike the token, it stays the same across a profile save,
 * which issues a new one. Empty when signed out.
 */
export function tokenOwner(): string {
  reloadToken();
  return tokenSubject() ?? token;
}

/** Pending while the session of the user on screen has ended. Their requests would go out as a guest's. */
let nextSignIn: Promise<void> | null = null;
let release = () => {};

/** Until the next sign-in, GET requests wait, so that no screen is left with an error, and others fail. */
export function holdRequests(hasSessionEnded: boolean): void {
  if (hasSessionEnded) {
    nextSignIn ??= new Promise((resolve) => {
      release = resolve;
    });
  } else {
    nextSignIn = null;
    release();
  }
}

interface RequestOptions extends RequestInit {
  /** Starts when the request is sent, not while it waits for a sign-in. */
  timeoutMs?: number;
}

/** The waiting requests by path, so that polling does not add up. */
const held = new Map<string, Promise<Envelope>>();

function requestAfterSignIn(path: string, options: RequestOptions): Promise<Envelope> {
  const response =
    held.get(path) ??
    Promise.resolve(nextSignIn).then(() => {
      held.delete(path);
      return request(path, options);
    });
  held.set(path, response);
  return response;
}

/** After a switch in another tab, this tab has the new token but shows the previous account until its session check ends. */
function wouldWriteAsAnotherUser(path: string, method = 'GET'): boolean {
  const userId = currentUserId();
  return method !== 'GET' && !path.startsWith('/api/auth/') && userId !== '' && (tokenSubject() ?? userId) !== userId;
}

export function authorization(): Record<string, string> {
  if (nextSignIn) throw new SessionEnded();
  return token ? { Authorization: `Bearer ${token}` } : {};
}

export async function request<Data = unknown>(path: string, options: RequestOptions = {}): Promise<Envelope<Data>> {
  const isRead = !options.method || options.method === 'GET';
  if (!nextSignIn || path.startsWith('/api/auth/')) {
    const response = await send<Data>(path, options);
    if (!isRead || !nextSignIn || !(response.error instanceof SessionEnded)) return response;
  }
  if (!isRead) throw new SessionEnded();
  return requestAfterSignIn(path, options) as Promise<Envelope<Data>>;
}

/**
 * People wait in front of the account forms, and on a dead network that the browser takes for a working one, a request fails only after
 * minutes. A slow network sends 4 bytes per millisecond.
 */
const formTimeout = (path: string, { body }: RequestInit): number | undefined =>
  path.startsWith('/api/auth/') && typeof body === 'string' ? 30_000 + Math.round(body.length / 4) : undefined;

async function send<Data>(path: string, { timeoutMs: limit, ...options }: RequestOptions): Promise<Envelope<Data>> {
  const timeoutMs = limit ?? formTimeout(path, options);
  reloadToken();
  const headers = new Headers(options.headers);
  if (!headers.has('Content-Type') && !(options.body instanceof FormData)) headers.set('Content-Type', 'application/json');
  if (token && !headers.has('Authorization')) {
    if (wouldWriteAsAnotherUser(path, options.method)) throw new ApiFailure('Your sign-in changed. Please try again.', 'UNAUTHORIZED');
    headers.set('Authorization', `Bearer ${token}`);
  }
  const sendTo = (url: string) =>
    fetch(url, { ...options, headers, ...(timeoutMs && { signal: timeoutSignal(timeoutMs, options.signal) }) });

  // A preview host may serve newer routes than the configured API, so a 404 or a network error falls back to it.
  const hasOwnApi = isPreviewEnvironment() && apiOrigin() !== pageOrigin();
  const sendToPageOrigin = () => sendTo(path);
  const response = await (hasOwnApi
    ? sendTo(baseUrl + path).then((first) => (first.status === 404 ? sendToPageOrigin() : first), sendToPageOrigin)
    : sendTo(baseUrl + path));
  return readEnvelope(response, await response.text(), 'Invalid JSON response from server', (message) => message);
}

/** Throws `timeoutMessage` if the full response does not arrive within `ms`. */
export async function requestWithTimeout<Data>(
  ms: number,
  timeoutMessage: string,
  path: string,
  options?: RequestInit,
): Promise<Envelope<Data>> {
  const headers = { ...options?.headers, ...authorization() };
  const signal = timeoutSignal(ms);
  try {
    const response = await fetch(baseUrl + path, { ...options, headers, signal });
    return await readEnvelope(response, await response.text(), 'Invalid JSON response from server.');
  } catch (error) {
    throw signal?.aborted ? new Error(timeoutMessage) : error;
  }
}
