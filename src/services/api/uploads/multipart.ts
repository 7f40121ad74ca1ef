import type { StartedUpload, StoredPart, UploadedMedia } from '#/shared/wire/publishing.ts';
import { apiOrigin, getToken, reloadToken, request } from '../apiRequest.ts';
import { type Envelope, readEnvelope } from '../envelope.ts';
import { refusalText } from '../readData.ts';
import { keepTrying } from './keepTrying.ts';
import { sendForm, type UploadProgress } from './sendForm.ts';

const PART_SIZE = 5 * 1024 * 1024;
const MOST_PARTS = 60;
const LAST_INDEX = 10;
const PART_TIME = 480_000;
const PART_PATIENCE = { attempts: 6, firstWait: 1200, longestWait: 15_000 };
/** Shorter than storage itself keeps the parts of an unfinished upload. */
const RECORD_LIFETIME = 8640 * 60_000;

/** An upload that has begun. It outlives a failure, so that the next try sends only what is missing. */
interface UploadRecord {
  key: string;
  uploadId: string;
  /** Entity tags by part number, from 1. */
  parts: Map<number, string>;
  updatedAt: number;
}

const records = new Map<string, UploadRecord>();

interface PartsOfFile {
  /** The route of a single upload; those of the parts lie beneath it. */
  path: string;
  file: Blob;
  fileName: string;
  postId: string;
  index: number;
  onProgress?: UploadProgress;
}

const post = <Data>(path: string, body: unknown) => request<Data>(path, { method: 'POST', body: JSON.stringify(body) });

async function openRecord(recordKey: string, { path, file, fileName, postId, index }: PartsOfFile): Promise<UploadRecord> {
  const kept = records.get(recordKey);
  if (kept && Date.now() - kept.updatedAt <= RECORD_LIFETIME) return kept;
  records.delete(recordKey);

  const contentType = file.type || 'application/octet-stream';
  const answer = await post<StartedUpload>(`${path}/initiate`, { postId, index, filename: fileName, contentType, size: file.size });
  const { key, uploadId } = (answer.success && answer.data) || {};
  if (!key || !uploadId) throw new Error(refusalText(answer, 'Could not start the secure media upload.'));
  const record = { key, uploadId, parts: new Map<number, string>(), updatedAt: Date.now() };
  records.set(recordKey, record);
  return record;
}

async function sendPart(path: string, part: Blob, number: number, onProgress: UploadProgress): Promise<string> {
  const form = new FormData();
  form.append('part', part, `kelumi-part-${number}.bin`);
  const from = globalThis.location?.origin ?? 'unknown origin';
  const texts = {
    offline: `The browser blocked or lost the connection while sending video part ${number} from ${from} to ${apiOrigin()}. Kelumi has kept the completed parts; tap Post to resume.`,
    late: 'A video part timed out. Check your connection and try again.',
    cancelled: 'Video upload was cancelled.',
  };
  const answer = await sendForm(path, form, { ms: PART_TIME, onProgress, texts });
  const envelope = readEnvelope<StoredPart>({ ...answer, ok: true }, answer.body, 'Invalid response while uploading a video part.');
  const etag = answer.ok && envelope.success === true && envelope.data?.etag;
  if (!etag) throw new Error(refusalText(envelope, `Video part ${number} failed (HTTP ${answer.status}).`));
  return etag;
}

async function sendMissingParts(record: UploadRecord, { path, file, postId, onProgress }: PartsOfFile): Promise<void> {
  const endOf = (number: number) => Math.min(file.size, number * PART_SIZE);
  const sizeOf = (number: number) => endOf(number) - (number - 1) * PART_SIZE;
  const doneBefore = [...record.parts.keys()].reduce((sum, number) => sum + sizeOf(number), 0);
  if (doneBefore > 0) onProgress?.(doneBefore, file.size);

  const count = Math.ceil(file.size / PART_SIZE);
  if (count > MOST_PARTS) throw new Error('This file requires too many upload parts. Please choose a video under 300 MB.');
  for (let number = 1; number <= count; number += 1) {
    if (record.parts.has(number)) continue;
    const start = endOf(number - 1);
    const part = file.slice(start, endOf(number));
    const query = new URLSearchParams({ key: record.key, uploadId: record.uploadId, postId, partNumber: String(number) });
    let sent = 0;
    const report = (bytes: number) => {
      // A form is a little larger than its part, and a further attempt begins at nothing.
      sent = Math.max(sent, Math.min(bytes, part.size));
      onProgress?.(start + sent, file.size);
    };
    const etag = await keepTrying(PART_PATIENCE, () => sendPart(`${path}/part?${query}`, part, number, report));
    record.parts.set(number, etag);
    record.updatedAt = Date.now();
    onProgress?.(endOf(number), file.size);
  }
}

/** Sends a large file piece by piece. After a failure the same call goes on where this one stopped. */
export async function uploadInParts(upload: PartsOfFile): Promise<Envelope<UploadedMedia>> {
  const { path, file, fileName, postId, index } = upload;
  if (!postId || !Number.isInteger(index) || index < 0 || index > LAST_INDEX)
    throw new Error('Invalid upload identity. Please reopen the Upload Wizard.');

  reloadToken();
  const recordKey = [getToken() || 'anonymous', postId, index, fileName, file.size, file.type].join(':');
  const record = await openRecord(recordKey, upload);
  const { key, uploadId } = record;
  let answer: Envelope<UploadedMedia>;
  try {
    await sendMissingParts(record, upload);
    const parts = [...record.parts].map(([partNumber, etag]) => ({ partNumber, etag })).sort((a, b) => a.partNumber - b.partNumber);
    answer = await post(`${path}/complete`, { key, uploadId, postId, index, parts });
  } catch (error) {
    record.updatedAt = Date.now();
    const about = { postId, index, completedParts: record.parts.size, size: file.size };
    console.warn('[KELUMI] Multipart upload paused; completed parts retained for retry', about, error);
    throw error;
  }
  // Storage has either closed this upload or will never take it.
  records.delete(recordKey);
  if (!answer.success || !answer.data?.mediaUrl) throw new Error(refusalText(answer, 'Cloudflare could not finalize the uploaded video.'));
  return answer;
}
