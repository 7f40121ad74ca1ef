import type { EmailQueue } from '../server/bindings.ts';
import { base64ToBytes, bytesToBase64, randomBytes } from '../server/crypto.ts';
import type { EmailJobRow, NewEmailJob } from '../server/data/mailJobs.ts';
import type { KelumiDatabase } from '../server/db.ts';
import { newId } from '../server/ids.ts';

/** Stores an e-mail in the outbox. A repeated idempotency key returns the first job. */
export function queueEmail(db: KelumiDatabase, input: Omit<NewEmailJob, 'id'>): Promise<EmailJobRow> {
  return db.createEmailJob({ ...input, id: newId('mail') });
}

/** Wakes the mail worker. The queue message only references the job, whose state lives in the outbox row. */
async function dispatchEmailJob(queue: EmailQueue, job: EmailJobRow): Promise<void> {
  await queue.send({ emailJobId: job.id, templateKey: job.template_key, recipientEmail: job.recipient_email, queuedAt: Date.now() });
}

async function deriveAesKey(secret: string): Promise<CryptoKey> {
  const key = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(secret));
  return crypto.subtle.importKey('raw', key, 'AES-GCM', false, ['encrypt', 'decrypt']);
}

/** Encrypts the payload's JSON with AES-256-GCM. Returns "<base64 IV>.<base64 ciphertext and tag>". */
export async function encryptMailPayload(payload: unknown, secret: string): Promise<string> {
  const iv = randomBytes(12);
  const plain = new TextEncoder().encode(JSON.stringify(payload));
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await deriveAesKey(secret), plain);
  return `${bytesToBase64(iv)}.${bytesToBase64(new Uint8Array(sealed))}`;
}

/** Reverses `encryptMailPayload`. Throws if the text was tampered with or encrypted with another secret. */
export async function decryptMailPayload<T = unknown>(text: string, secret: string): Promise<T> {
  const [iv = '', sealed = ''] = text.split('.');
  const plain = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: base64ToBytes(iv) }, await deriveAesKey(secret), base64ToBytes(sealed));
  return JSON.parse(new TextDecoder().decode(plain)) as T;
}

/** The data of the "auth.otp" template. It is stored encrypted. */
export interface CodeMailPayload {
  otpCode: string;
  expiresAt: number;
  channel: string;
  target: string;
}

export interface CodeMail extends CodeMailPayload {
  idempotencyKey: string;
  userId: string;
  subject: string;
  priority: number;
}

/** Mails a one-time code to its target. Neither the outbox nor the queue ever holds the code in plain text. */
export async function queueCodeMail(db: KelumiDatabase, queue: EmailQueue, secret: string, mail: CodeMail): Promise<void> {
  const { otpCode, expiresAt, channel, target, ...job } = mail;
  const ciphertext = await encryptMailPayload({ otpCode, expiresAt, channel, target } satisfies CodeMailPayload, secret);
  const payload = { version: 1, encrypted: true, ciphertext };
  await dispatchEmailJob(queue, await queueEmail(db, { ...job, templateKey: 'auth.otp', recipientEmail: target, payload }));
}
