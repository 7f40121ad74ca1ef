import { isMediaIndex, MAX_PARTS, PART_SIZE } from '#/shared/postUploads.ts';
import type { StartedUpload, StoredPart, UploadedMedia } from '#/shared/wire/publishing.ts';
import { request, tokenOwner } from '../apiRequest.ts';
import { type Envelope, readEnvelope } from '../envelope.ts';
import { INSUFFICIENT_STORAGE, UploadRejected, withRetries } from '../withRetries.ts';
import { CONNECTION_LOST, NOT_SAVED, sendForm, type UploadProgress } from './sendForm.ts';

const PART_TIMEOUT_MS = 480_000;
/** For the start and the end of an upload. The server joins the parts at the end. */
const TIMEOUT_MS = 120_000;
const RETRY_POLICY = { attempts: 6, firstDelayMs: 1200, maxDelayMs: 15_000 };
/** Shorter than the time for which object storage keeps the parts of an unfinished upload. */
const RECORD_LIFETIME_MS = 8640 * 60_000;

/** A started upload. It is kept after a failure, so that a retry sends only the missing parts. */
interface UploadRecord {
  key: string;
  uploadId: string;
  /** ETags by part number, starting at 1. */
  parts: Map<number, string>;
  updatedAt: number;
}

const records = new Map<string, UploadRecord>();

interface MultipartUpload {
  /** The base path of the initiate, part and complete routes. */
  path: string;
  file: Blob;
  fileName: string;
  postId: string;
  index: number;
  onProgress?: UploadProgress;
  beforeRequest?(): void;
}

const post = <Data>(path: string, body: unknown) =>
  request<Data>(path, { method: 'POST', body: JSON.stringify(body), timeoutMs: TIMEOUT_MS }).catch((error) => {
    throw error instanceof DOMException ? new Error(CONNECTION_LOST) : error;
  });

async function openRecord(recordKey: string, { path, file, fileName, postId, index }: MultipartUpload): Promise<UploadRecord> {
  const kept = records.get(recordKey);
  if (kept && Date.now() - kept.updatedAt <= RECORD_LIFETIME_MS) return kept;
  records.delete(recordKey);

  const contentType = file.type || 'application/octet-stream';
  const response = await post<StartedUpload>(`${path}/initiate`, { postId, index, filename: fileName, contentType, size: file.size });
  const { key, uploadId } = (response.success && response.data) || {};
  if (!key || !uploadId) throw failureOf(response);
  const record = { key, uploadId, parts: new Map<number, string>(), updatedAt: Date.now() };
  records.set(recordKey, record);
  return record;
}

/** Only the API's own errors have a code. A gateway's error, or a failure inside the API, says nothing about the upload. */
function failureOf({ status = 0, error }: Envelope): Error {
  const { code, message } = typeof error === 'object' ? error : {};
  const isRefused = code && (status < 500 || status === INSUFFICIENT_STORAGE);
  return isRefused ? new UploadRejected(message || NOT_SAVED, status) : new Error(NOT_SAVED);
}

/** Whether the upload cannot be resumed, unlike after signing in again or when the server's disk has room. */
const isLost = (error: unknown): boolean => error instanceof UploadRejected && ![401, INSUFFICIENT_STORAGE].includes(error.status);

async function sendPart(path: string, part: Blob, number: number, onProgress: UploadProgress): Promise<string> {
  const form = new FormData();
  form.append('part', part, `kelumi-part-${number}.bin`);
  const response = await sendForm(path, form, { timeoutMs: PART_TIMEOUT_MS, onProgress });
  const envelope = await readEnvelope<StoredPart>(response, response.body, NOT_SAVED);
  if (envelope.success === true && envelope.data?.etag) return envelope.data.etag;
  throw failureOf(envelope);
}

async function sendMissingParts(record: UploadRecord, { path, file, postId, onProgress, beforeRequest }: MultipartUpload): Promise<void> {
  const endOf = (number: number) => Math.min(file.size, number * PART_SIZE);
  const sizeOf = (number: number) => endOf(number) - (number - 1) * PART_SIZE;
  const doneBefore = [...record.parts.keys()].reduce((sum, number) => sum + sizeOf(number), 0);
  if (doneBefore > 0) onProgress?.(doneBefore, file.size);

  const count = Math.ceil(file.size / PART_SIZE);
  if (count > MAX_PARTS) throw new Error('This file requires too many upload parts. Please choose a video under 300 MB.');
  for (let number = 1; number <= count; number += 1) {
    if (record.parts.has(number)) continue;
    const start = endOf(number - 1);
    const part = file.slice(start, endOf(number));
    const query = new URLSearchParams({ key: record.key, uploadId: record.uploadId, postId, partNumber: String(number) });
    let sent = 0;
    const report = (bytes: number) => {
      // The form is slightly larger than its part, and a retry restarts at zero, so progress is clamped both ways.
      sent = Math.max(sent, Math.min(bytes, part.size));
      onProgress?.(start + sent, file.size);
    };
    const etag = await withRetries(RETRY_POLICY, () => {
      beforeRequest?.();
      return sendPart(`${path}/part?${query}`, part, number, report);
    });
    record.parts.set(number, etag);
    record.updatedAt = Date.now();
    onProgress?.(endOf(number), file.size);
  }
}

/** Uploads a large file in parts. After a failure, the same call resumes where it stopped. */
export async function uploadInParts(upload: MultipartUpload): Promise<Envelope<UploadedMedia>> {
  const { path, file, fileName, postId, index, beforeRequest } = upload;
  if (!postId || !isMediaIndex(index)) throw new Error('Invalid upload identity. Please reopen the Upload Wizard.');

  const recordKey = [tokenOwner() || 'anonymous', postId, index, fileName, file.size, file.type].join(':');
  const record = await withRetries(RETRY_POLICY, () => {
    beforeRequest?.();
    return openRecord(recordKey, upload);
  });
  const { key, uploadId } = record;
  try {
    await sendMissingParts(record, upload);
    const parts = [...record.parts].map(([partNumber, etag]) => ({ partNumber, etag })).sort((a, b) => a.partNumber - b.partNumber);
    const response = await withRetries(RETRY_POLICY, async () => {
      beforeRequest?.();
      const completed = await post<UploadedMedia>(`${path}/complete`, { key, uploadId, postId, index, parts });
      if (completed.success && completed.data?.mediaUrl) return completed;
      throw failureOf(completed);
    });
    records.delete(recordKey);
    return response;
  } catch (error) {
    // The next attempt must start over.
    if (isLost(error)) records.delete(recordKey);
    record.updatedAt = Date.now();
    const about = { postId, index, completedParts: record.parts.size, size: file.size };
    console.warn('[KELUMI] Multipart upload paused; completed parts retained for retry', about, error);
    throw error;
  }
}
