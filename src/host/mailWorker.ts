import { mkdirSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { createTransport } from 'nodemailer';
import type { EmailQueue } from '../server/bindings.ts';
import type { EmailJobRow } from '../server/data/mailJobs.ts';
import type { KelumiDatabase } from '../server/db.ts';
import { newId } from '../server/ids.ts';
import { parseJson } from '../server/values.ts';
import { type CodeMailPayload, decryptMailPayload } from '../services/mailCore.ts';
import type { Settings } from '../worker/env.ts';
import { mailPayloadSecret } from '../worker/mail.ts';
import { codeMail } from './mailTexts.ts';

/** A job that a stopped worker left half done is taken up again after this time. */
const ABANDONED_AFTER_MS = 2 * 60_000;
const RETRY_DELAYS_MS = [15_000, 60_000, 4 * 60_000];
const BATCH = 10;
/** No wait between looks at the outbox is longer: clocks change, and so do rows. */
const LONGEST_SLEEP_MS = 10 * 60_000;

export interface Mail {
  from: string;
  to: string;
  subject: string;
  text: string;
  html: string;
}

/** Brings a mail on its way and tells the provider's id for it. */
export interface Delivery {
  provider: string;
  send(mail: Mail): Promise<string | undefined>;
}

export function smtpDelivery(url: string): Delivery {
  // Far below the time after which a job counts as abandoned.
  const transport = createTransport({ url, connectionTimeout: 15_000, greetingTimeout: 15_000, socketTimeout: 30_000 });
  return { provider: 'smtp', send: async (mail) => (await transport.sendMail(mail)).messageId };
}

/** Without a mail server each mail becomes a file that any mail program opens. */
export function fileDelivery(folder: string): Delivery {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const transport = createTransport({ streamTransport: true, buffer: true, newline: 'unix' });
  return {
    provider: 'file',
    async send(mail) {
      // A boundary without digits: whoever looks for the code finds no other number before it.
      const { message } = await transport.sendMail({ ...mail, baseBoundary: 'kelumi' } as Mail);
      for (let time = Date.now(); ; time++) {
        const path = join(folder, `${time}.eml`);
        try {
          await writeFile(path, message as Buffer, { flag: 'wx', mode: 0o600 });
          console.info(`[KELUMI_MAIL] No mail server is set (SMTP_URL): the mail is in ${path}`);
          return undefined;
        } catch (error) {
          if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
        }
      }
    },
  };
}

/** No later attempt could go better. */
class Undeliverable extends Error {
  readonly code = 'UNDELIVERABLE';
}

/** Empties the e-mail outbox. The queue's messages only wake it; the rows are the truth. */
export class MailWorker implements EmailQueue {
  readonly #db: KelumiDatabase;
  readonly #settings: Settings;
  readonly #delivery: Delivery;
  readonly #from: string;
  #running: Promise<void> | undefined;
  #isWoken = false;
  #isStopped = false;
  #timer: NodeJS.Timeout | undefined;

  constructor(db: KelumiDatabase, settings: Settings, delivery: Delivery, from: string) {
    this.#db = db;
    this.#settings = settings;
    this.#delivery = delivery;
    this.#from = from;
  }

  async send(): Promise<void> {
    this.wake();
  }

  /** Works until nothing is due; gives the end of that work. */
  wake(): Promise<void> {
    this.#isWoken = true;
    this.#running ??= this.#work().finally(() => {
      this.#running = undefined;
      // Woken again after the last look at the outbox.
      if (this.#isWoken && !this.#isStopped) this.wake();
    });
    return this.#running;
  }

  /** Takes no new job and waits for those under way. */
  async stop(): Promise<void> {
    this.#isStopped = true;
    clearTimeout(this.#timer);
    await this.#running;
  }

  async #work(): Promise<void> {
    clearTimeout(this.#timer);
    let sleep = ABANDONED_AFTER_MS;
    try {
      while (this.#isWoken && !this.#isStopped) {
        this.#isWoken = false;
        await this.#requeueAbandoned();
        for (let jobs = await this.#db.getNextEmailJobs(BATCH); jobs.length > 0; jobs = await this.#db.getNextEmailJobs(BATCH)) {
          await Promise.all(jobs.map((job) => this.#handle(job)));
          if (this.#isStopped) return;
        }
      }
      sleep = await this.#untilNextJob();
    } catch (error) {
      console.error('[KELUMI_MAIL] The outbox could not be worked:', error);
    }
    if (!this.#isStopped) this.#timer = setTimeout(() => this.wake(), sleep).unref();
  }

  async #requeueAbandoned(): Promise<void> {
    await this.#db.change(
      "UPDATE email_jobs SET status = 'queued', updated_at = ?1 WHERE status = 'processing' AND last_attempt_at <= ?1 - ?2",
      Date.now(),
      ABANDONED_AFTER_MS,
    );
  }

  async #untilNextJob(): Promise<number> {
    const next = await this.#db.first<{ at: number | null }>(
      `SELECT MIN(CASE status WHEN 'queued' THEN available_at ELSE last_attempt_at + ? END) AS at
       FROM email_jobs WHERE status IN ('queued', 'processing')`,
      ABANDONED_AFTER_MS,
    );
    return Math.min(Math.max((next?.at ?? Number.POSITIVE_INFINITY) - Date.now(), 0), LONGEST_SLEEP_MS);
  }

  async #handle(job: EmailJobRow): Promise<void> {
    if (!(await this.#db.markEmailJobProcessing(job.id))) return;
    const { provider } = this.#delivery;
    const event = { id: newId('mailevt'), emailJobId: job.id, provider };
    try {
      const providerMessageId = await this.#delivery.send(await this.#compose(job));
      await this.#db.markEmailJobSent(job.id, provider, providerMessageId);
      await this.#db.recordEmailJobEvent({ ...event, eventType: 'sent', providerMessageId });
    } catch (error) {
      const { code = 'SEND_FAILED', message } = error as NodeJS.ErrnoException;
      const delay = error instanceof Undeliverable ? undefined : RETRY_DELAYS_MS[job.attempt_count];
      const eventType = delay === undefined ? 'failed' : 'retry';
      console.warn(`[KELUMI_MAIL] Mail job ${job.id}: ${eventType} (${code})`);
      await this.#db.markEmailJobFailed(job.id, code, message, delay === undefined ? null : Date.now() + delay);
      await this.#db.recordEmailJobEvent({ ...event, eventType, errorCode: code, errorMessage: message });
    }
  }

  async #compose(job: EmailJobRow): Promise<Mail> {
    if (job.template_key !== 'auth.otp') throw new Undeliverable(`There is no mail template "${job.template_key}".`);
    const { ciphertext } = parseJson(job.payload_json, { ciphertext: '' });
    const payload = await decryptMailPayload<CodeMailPayload>(ciphertext, mailPayloadSecret(this.#settings)).catch(() => {
      throw new Undeliverable('The payload was encrypted under another secret.');
    });
    if (payload.expiresAt <= Date.now()) throw new Undeliverable('The code expired before it could be sent.');
    return { from: this.#from, to: job.recipient_email, ...codeMail(payload, job.subject) };
  }
}
