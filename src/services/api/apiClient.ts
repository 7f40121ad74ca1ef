import { getToken, isPreviewEnvironment, reloadToken, request, requestWithTimeout, setToken } from './apiRequest.ts';
import type { Envelope } from './envelope.ts';

export { apiOrigin } from './apiRequest.ts';
export type { ApiError, Envelope } from './envelope.ts';

type HeaderRecord = Record<string, string>;

const withoutBody =
  (method: string, more?: RequestInit) =>
  <Data = unknown>(path: string, headers?: HeaderRecord) =>
    request<Data>(path, { ...more, method, headers });

const withBody =
  (method: string) =>
  <Data = unknown>(path: string, body?: unknown, headers?: HeaderRecord) =>
    request<Data>(path, { method, headers, body: body === undefined ? undefined : JSON.stringify(body) });

const PUBLISH_TIMEOUT_MESSAGE =
  'Kelumi took too long to confirm the post. Your media upload may have completed; check your profile before retrying.';

/**
 * The HTTP client, which also holds the session token. Error responses resolve; only network failures and timeouts throw.
 * Uploads are in `uploads.ts`, off the first screen.
 */
export const apiClient = {
  request,
  get: withoutBody('GET'),
  /** Bypasses the HTTP cache. */
  getFresh: withoutBody('GET', { cache: 'no-store' }),
  post: withBody('POST'),
  put: withBody('PUT'),
  patch: withBody('PATCH'),
  delete: withoutBody('DELETE'),

  getWithTimeout<Data = unknown>(
    path: string,
    ms = 10_000,
    timeoutMessage = 'Request timed out. Please try again.',
  ): Promise<Envelope<Data>> {
    reloadToken();
    return requestWithTimeout(ms, timeoutMessage, path);
  },

  /** For creating a post after its uploads: the timeout message is about publishing. */
  postWithTimeout<Data = unknown>(path: string, body: unknown, ms = 60_000): Promise<Envelope<Data>> {
    const headers = { 'Content-Type': 'application/json' };
    return requestWithTimeout(ms, PUBLISH_TIMEOUT_MESSAGE, path, { method: 'POST', headers, body: JSON.stringify(body) });
  },

  setToken,
  getToken,
  reloadToken,
  isPreviewEnvironment,
};
