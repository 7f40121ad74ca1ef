import type { UploadedMedia } from '#/shared/wire/publishing.ts';
import { request } from './apiRequest.ts';
import { type Envelope, readEnvelope } from './envelope.ts';
import { refusalText } from './readData.ts';
import { keepTrying } from './uploads/keepTrying.ts';
import { uploadInParts } from './uploads/multipart.ts';
import { sendForm, type UploadProgress } from './uploads/sendForm.ts';

export type { UploadProgress } from './uploads/sendForm.ts';

export type UploadFields = Record<string, string | number>;

const WHOLE_FILE_LIMIT = 20 * 1024 * 1024;
const UPLOAD_TIME = 600_000;
const PATIENCE = { attempts: 3, firstWait: 1000, longestWait: 5000 };

const TEXTS = {
  offline: 'Network error while uploading media. Check your connection and try again.',
  late: 'Media upload timed out after 10 minutes. Check your connection and try again.',
  cancelled: 'Media upload was cancelled.',
};

/** Sends a file as a form, its fields after it. */
export async function upload<Data = unknown>(
  path: string,
  file: Blob,
  fileName: string,
  fields: UploadFields = {},
  onProgress?: UploadProgress,
): Promise<Envelope<Data>> {
  const form = new FormData();
  form.append('file', file, fileName);
  for (const [name, value] of Object.entries(fields)) form.append(name, String(value));
  if (!onProgress || typeof XMLHttpRequest === 'undefined') return request<Data>(path, { method: 'POST', body: form });

  const answer = await sendForm(path, form, { ms: UPLOAD_TIME, onProgress, texts: TEXTS });
  const envelope = readEnvelope<Data>(answer, answer.body, 'Invalid JSON response from upload server.');
  return answer.ok ? envelope : { ...envelope, status: answer.status };
}

/** Sends post media so that a weak connection does not spoil it: small files anew as a whole, large ones in parts. */
export async function uploadSmart(
  path: string,
  file: Blob,
  fileName: string,
  fields: UploadFields,
  onProgress?: UploadProgress,
): Promise<Envelope<UploadedMedia>> {
  if (file.size > WHOLE_FILE_LIMIT) {
    const { postId, index = 0 } = fields;
    const partsPath = `${path.replace(/\/upload\/?$/, '')}/upload/multipart`;
    return uploadInParts({ path: partsPath, file, fileName, postId: String(postId ?? ''), index: Number(index), onProgress });
  }

  let furthest = 0;
  const report: UploadProgress = (sent, total) => {
    furthest = Math.max(furthest, sent);
    onProgress?.(furthest, total);
  };
  return keepTrying(PATIENCE, async () => {
    const answer = await upload<UploadedMedia>(path, file, fileName, fields, report);
    const { success, status = 0 } = answer;
    // What the server refuses it would refuse again.
    if (success === true || (status > 0 && status < 500)) return answer;
    throw new Error(refusalText(answer, `Media upload failed (HTTP ${status}).`));
  });
}
