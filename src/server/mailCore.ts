import type { EmailQueue } from './bindings.ts';
import { encryptJson } from './crypto.ts';
import type { EmailJobRow, NewEmailJob } from './data/mailJobs.ts';
import type { KelumiDatabase } from './db.ts';
import { newId } from './ids.ts';

/** Stores an e-mail in the outbox. A repeated idempotency key returns the first job. */
export function queueEmail(db: KelumiDatabase, input: Omit<NewEmailJob, 'id'>): Promise<EmailJobRow> {
  return db.createEmailJob({ ...input, id: newId('mail') });
}

/** Wakes the mail worker. The queue message only references the job, whose state lives in the outbox row. */
async function dispatchEmailJob(queue: EmailQueue, job: EmailJobRow): Promise<void> {
  await queue.send({ emailJobId: job.id, templateKey: job.template_key, recipientEmail: job.recipient_email, queuedAt: Date.now() });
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
  const ciphertext = await encryptJson({ otpCode, expiresAt, channel, target } satisfies CodeMailPayload, secret);
  const payload = { version: 1, encrypted: true, ciphertext };
  await dispatchEmailJob(queue, await queueEmail(db, { ...job, templateKey: 'auth.otp', recipientEmail: target, payload }));
}
