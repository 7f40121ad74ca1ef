import type { UploadedMedia } from '#/shared/wire/publishing.ts';
import { request } from './apiRequest.ts';
import { type Envelope, readEnvelope } from './envelope.ts';
import { responseErrorText } from './readData.ts';
import { uploadInParts } from './uploads/multipart.ts';
import { NOT_SAVED, sendForm, type UploadProgress } from './uploads/sendForm.ts';
import { withoutLocation } from './uploads/withoutLocation.ts';
import { INSUFFICIENT_STORAGE, withRetries } from './withRetries.ts';

export type { UploadProgress } from './uploads/sendForm.ts';

export type UploadFields = Record<string, string | number>;

const WHOLE_FILE_LIMIT = 20 * 1024 * 1024;
const UPLOAD_TIMEOUT_MS = 600_000;
const RETRY_POLICY = { attempts: 3, firstDelayMs: 1000, maxDelayMs: 5000 };

const TOO_LARGE = { message: 'This file is too large to upload.', code: 'INVALID_REQUEST' };

/** A gateway's own limit, unlike the server's, comes without an explanation. Another attempt would fail as well. */
const explainLimit = <Data>(response: Envelope<Data>): Envelope<Data> =>
  response.status === 413 && typeof response.error === 'string' ? { ...response, error: TOO_LARGE } : response;

async function send<Data = unknown>(
  path: string,
  file: Blob,
  fileName: string,
  fields: UploadFields = {},
  onProgress?: UploadProgress,
  /** Only without `onProgress`. */
  cancelled?: AbortSignal,
): Promise<Envelope<Data>> {
  const form = new FormData();
  form.append('file', file, fileName);
  for (const [name, value] of Object.entries(fields)) form.append(name, String(value));
  if (!onProgress || typeof XMLHttpRequest === 'undefined') {
    // Nobody waits ten minutes for a photo on a dead connection. A slow one sends 4 bytes per millisecond.
    const timeoutMs = Math.min(UPLOAD_TIMEOUT_MS, 60_000 + Math.round(file.size / 4));
    return explainLimit(await request<Data>(path, { method: 'POST', body: form, timeoutMs, signal: cancelled }));
  }

  const response = await sendForm(path, form, { timeoutMs: UPLOAD_TIMEOUT_MS, onProgress });
  return explainLimit(await readEnvelope<Data>(response, response.body, NOT_SAVED, (message) => message));
}

/** Uploads a file as multipart form data, followed by its fields. */
export const upload: typeof send = async (path, file, ...rest) => send(path, await withoutLocation(file), ...rest);

/**
 * Uploads post media over an unreliable connection: small files are retried whole, large ones are sent in resumable parts.
 * `beforeRequest` can stop the upload between requests by throwing `UploadCancelled`.
 */
export async function uploadSmart(
  path: string,
  original: Blob,
  fileName: string,
  fields: UploadFields,
  onProgress?: UploadProgress,
  beforeRequest?: () => void,
): Promise<Envelope<UploadedMedia>> {
  const file = await withoutLocation(original);
  if (file.size > WHOLE_FILE_LIMIT) {
    const { postId, index = 0 } = fields;
    const partsPath = `${path.replace(/\/upload\/?$/, '')}/upload/multipart`;
    return uploadInParts({
      path: partsPath,
      file,
      fileName,
      postId: String(postId ?? ''),
      index: Number(index),
      onProgress,
      beforeRequest,
    });
  }

  let furthest = 0;
  const report: UploadProgress = (sent, total) => {
    furthest = Math.max(furthest, sent);
    onProgress?.(furthest, total);
  };
  return withRetries(RETRY_POLICY, async () => {
    beforeRequest?.();
    const response = await send<UploadedMedia>(path, file, fileName, fields, report);
    const { success, status = 0 } = response;
    // A 4xx response would be the same on a retry.
    if (success === true || (status > 0 && status < 500) || status === INSUFFICIENT_STORAGE) return response;
    throw new Error(responseErrorText(response, NOT_SAVED));
  });
}
