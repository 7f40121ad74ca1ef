import { decryptJson } from '../server/crypto.ts';
import type { EmailJobRow } from '../server/data/mailJobs.ts';
import type { KelumiDatabase } from '../server/db.ts';
import { newId } from '../server/ids.ts';
import type { CodeMailPayload } from '../server/mailCore.ts';
import { parseJson } from '../server/values.ts';
import type { Settings } from './env.ts';
import { mailPayloadSecret } from './mail.ts';
import { codeMail } from './mailTexts.ts';
import { appHostname } from './utils.ts';

/** A job that is still "processing" after this long belonged to a worker that died, and is queued again. */
export const ABANDONED_AFTER_MS = 2 * 60_000;
const RETRY_DELAYS_MS = [15_000, 60_000, 4 * 60_000];
const BATCH_SIZE = 10;

export interface Mail {
  from: string;
  to: string;
  subject: string;
  text: string;
  html: string;
}

export interface Delivery {
  provider: string;
  /** Resolves with the provider's message id. */
  send(mail: Mail): Promise<string | undefined>;
}

/** The From address: the `MAIL_FROM` setting, or a no-reply address at the app's host name. */
export const mailSender = (mailFrom: string | undefined, settings: Settings): string =>
  mailFrom || `Kelumi <no-reply@${appHostname(settings)}>`;

/** When a job can next be attempted, or null once it is sent or has failed permanently. */
export function nextAttemptAt(job: EmailJobRow): number | null {
  if (job.status === 'queued') return job.available_at;
  return job.status === 'processing' ? (job.last_attempt_at ?? 0) + ABANDONED_AFTER_MS : null;
}

/** A failure that no retry can fix. */
class Undeliverable extends Error {
  readonly code = 'UNDELIVERABLE';
}

/** Delivers the jobs in the outbox table, on both runtimes. Several may run at once, because each job is claimed before it is sent. */
export class MailOutbox {
  readonly #db: KelumiDatabase;
  readonly #settings: Settings;
  readonly #delivery: Delivery;
  readonly #from: string;

  constructor(db: KelumiDatabase, settings: Settings, delivery: Delivery, from: string) {
    this.#db = db;
    this.#settings = settings;
    this.#delivery = delivery;
    this.#from = from;
  }

  /** Attempts every job that is due. After `signal` aborts, only the batch in flight is finished. */
  async deliverDue(signal?: AbortSignal): Promise<void> {
    await this.#db.change(
      "UPDATE email_jobs SET status = 'queued', updated_at = ?1 WHERE status = 'processing' AND last_attempt_at <= ?1 - ?2",
      Date.now(),
      ABANDONED_AFTER_MS,
    );
    while (!signal?.aborted) {
      const jobs = await this.#db.getNextEmailJobs(BATCH_SIZE);
      if (jobs.length === 0) return;
      await Promise.all(jobs.map((job) => this.#deliver(job)));
    }
  }

  /** The earliest `nextAttemptAt` of all jobs, or null when none is pending. */
  async nextDueAt(): Promise<number | null> {
    const next = await this.#db.first<{ at: number | null }>(
      `SELECT MIN(CASE status WHEN 'queued' THEN available_at ELSE last_attempt_at + ? END) AS at
       FROM email_jobs WHERE status IN ('queued', 'processing')`,
      ABANDONED_AFTER_MS,
    );
    return next?.at ?? null;
  }

  async #deliver(job: EmailJobRow): Promise<void> {
    if (!(await this.#db.markEmailJobProcessing(job.id))) return;
    const { provider } = this.#delivery;
    const event = { id: newId('mailevt'), emailJobId: job.id, provider };
    try {
      const providerMessageId = await this.#delivery.send(await this.#compose(job));
      await this.#db.markEmailJobSent(job.id, provider, providerMessageId);
      await this.#db.recordEmailJobEvent({ ...event, eventType: 'sent', providerMessageId });
    } catch (error) {
      const { code = 'SEND_FAILED', message } = error as Error & { code?: string };
      const delay = error instanceof Undeliverable ? undefined : RETRY_DELAYS_MS[job.attempt_count];
      const eventType = delay === undefined ? 'failed' : 'retry';
      console.warn(`[KELUMI_MAIL] Mail job ${job.id}: ${eventType} (${code}): ${message}`);
      await this.#db.markEmailJobFailed(job.id, code, message, delay === undefined ? null : Date.now() + delay);
      await this.#db.recordEmailJobEvent({ ...event, eventType, errorCode: code, errorMessage: message });
    }
  }

  async #compose(job: EmailJobRow): Promise<Mail> {
    if (job.template_key !== 'auth.otp') throw new Undeliverable(`There is no mail template "${job.template_key}".`);
    const { ciphertext } = parseJson(job.payload_json, { ciphertext: '' });
    const payload = await decryptJson<CodeMailPayload>(ciphertext, mailPayloadSecret(this.#settings)).catch(() => {
      throw new Undeliverable('The payload was encrypted under another secret.');
    });
    if (payload.expiresAt <= Date.now()) throw new Undeliverable('The code expired before it could be sent.');
    return { from: this.#from, to: job.recipient_email, ...codeMail(payload, job.subject) };
  }
}
