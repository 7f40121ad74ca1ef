// The one place where requests leave for the API. Everybody else goes through `apiClient`.
import { isDevelopmentHost, storedText } from '../lib/index.ts';
import { type Envelope, readEnvelope } from './envelope.ts';

/** Empty where the page's own host serves the API. */
export const baseUrl: string = (import.meta.env.VITE_API_BASE_URL ?? '').trim().replace(/\/$/, '');

const pageOrigin = (): string => globalThis.location?.origin ?? '';

/** The API's origin in full, for sockets, links and comparisons. */
export const apiOrigin = (): string => (baseUrl ? new URL(baseUrl).origin : pageOrigin());

export const isPreviewEnvironment = (): boolean => isDevelopmentHost() || globalThis.location?.hostname === '127.0.0.1';

const storedToken = storedText('kelumi_token');
let token = storedToken.read();
/** False while the browser refuses to keep the token, so that only memory holds it. */
let isTokenStored = true;

/** Empty when nobody is signed in. */
export const getToken = (): string => token;

export function setToken(next: string | null | undefined): void {
  token = next || '';
  isTokenStored = true;
  if (token) isTokenStored = storedToken.write(token);
  else storedToken.remove();
}

/** Another tab may have written or removed the token. */
export function reloadToken(): void {
  if (isTokenStored) token = storedToken.read();
}

export const authorization = (): Record<string, string> => (token ? { Authorization: `Bearer ${token}` } : {});

export async function request<Data = unknown>(path: string, options: RequestInit = {}): Promise<Envelope<Data>> {
  reloadToken();
  const headers = new Headers(options.headers);
  if (!headers.has('Content-Type') && !(options.body instanceof FormData)) headers.set('Content-Type', 'application/json');
  if (token && !headers.has('Authorization')) headers.set('Authorization', `Bearer ${token}`);
  const send = (address: string) => fetch(address, { ...options, headers });

  // A preview may come with an API of its own that knows routes which the other does not have yet.
  const hasOwnApi = isPreviewEnvironment() && apiOrigin() !== pageOrigin();
  const sendHere = () => send(path);
  const response = await (hasOwnApi
    ? send(baseUrl + path).then((answer) => (answer.status === 404 ? sendHere() : answer), sendHere)
    : send(baseUrl + path));
  return readEnvelope(response, await response.text(), 'Invalid JSON response from server', (message) => message);
}

/** Throws an error with the given text when the whole answer is not there in time. */
export async function requestWithin<Data>(ms: number, lateText: string, path: string, options: RequestInit): Promise<Envelope<Data>> {
  const signal = AbortSignal.timeout(ms);
  try {
    const response = await fetch(baseUrl + path, { ...options, signal });
    return readEnvelope(response, await response.text(), 'Invalid JSON response from server.');
  } catch (error) {
    throw signal.aborted ? new Error(lateText) : error;
  }
}
