import { authorization, getToken, isPreviewEnvironment, reloadToken, request, requestWithin, setToken } from './apiRequest.ts';
import type { Envelope } from './envelope.ts';
import { upload, uploadSmart } from './uploads.ts';

export { apiOrigin } from './apiRequest.ts';
export type { ApiError, Envelope } from './envelope.ts';

type HeaderRecord = Record<string, string>;

const without =
  (method: string, more?: RequestInit) =>
  <Data = unknown>(path: string, headers?: HeaderRecord) =>
    request<Data>(path, { ...more, method, headers });

const withBody =
  (method: string) =>
  <Data = unknown>(path: string, body?: unknown, headers?: HeaderRecord) =>
    request<Data>(path, { method, headers, body: body === undefined ? undefined : JSON.stringify(body) });

const PUBLISH_LATE_TEXT =
  'Kelumi took too long to confirm the post. Your media upload may have completed; check your profile before retrying.';

/** The one road to the API. It holds the session token. Refusals are answers; only a lost connection and a time-out throw. */
export const apiClient = {
  request,
  get: without('GET'),
  /** Past every HTTP cache. */
  getFresh: without('GET', { cache: 'no-store' }),
  post: withBody('POST'),
  put: withBody('PUT'),
  patch: withBody('PATCH'),
  delete: without('DELETE'),

  getWithTimeout<Data = unknown>(path: string, ms = 10_000, lateText = 'Request timed out. Please try again.'): Promise<Envelope<Data>> {
    reloadToken();
    return requestWithin(ms, lateText, path, { headers: authorization() });
  },

  /** Confirms a publication after its uploads. */
  postWithTimeout<Data = unknown>(path: string, body: unknown, ms = 60_000): Promise<Envelope<Data>> {
    const headers = { 'Content-Type': 'application/json', ...authorization() };
    return requestWithin(ms, PUBLISH_LATE_TEXT, path, { method: 'POST', headers, body: JSON.stringify(body) });
  },

  upload,
  uploadSmart,
  setToken,
  getToken,
  reloadToken,
  isPreviewEnvironment,
};
