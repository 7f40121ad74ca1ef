import {
  authorization,
  getToken,
  isPreviewEnvironment,
  reloadToken,
  request,
  requestWithTimeout,
  setToken,
  UPLOAD_NETWORK_ERROR,
} from './apiRequest.ts';
import type { Envelope } from './envelope.ts';
import type * as Uploads from './uploads.ts';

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

/**
 * Keeps the upload code off the first screen. A service behind a lazy screen imports `uploads.ts` directly instead: a chunk that
 * fails to load in the middle of an action reloads the page, and the user's draft is lost.
 */
const loadUploads = (): Promise<typeof Uploads> =>
  import('./uploads.ts').catch((cause) => {
    throw new Error(UPLOAD_NETWORK_ERROR, { cause });
  });

const PUBLISH_TIMEOUT_MESSAGE =
  'Kelumi took too long to confirm the post. Your media upload may have completed; check your profile before retrying.';

/** The HTTP client, which also holds the session token. Error responses resolve; only network failures and timeouts throw. */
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
    return requestWithTimeout(ms, timeoutMessage, path, { headers: authorization() });
  },

  /** For creating a post after its uploads: the timeout message is about publishing. */
  postWithTimeout<Data = unknown>(path: string, body: unknown, ms = 60_000): Promise<Envelope<Data>> {
    const headers = { 'Content-Type': 'application/json', ...authorization() };
    return requestWithTimeout(ms, PUBLISH_TIMEOUT_MESSAGE, path, { method: 'POST', headers, body: JSON.stringify(body) });
  },

  upload: async <Data = unknown>(...args: Parameters<typeof Uploads.upload>) => (await loadUploads()).upload<Data>(...args),
  uploadSmart: async (...args: Parameters<typeof Uploads.uploadSmart>) => (await loadUploads()).uploadSmart(...args),
  setToken,
  getToken,
  reloadToken,
  isPreviewEnvironment,
};
