import { mkdirSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { createTransport } from 'nodemailer';
import type { EmailQueue } from '../server/bindings.ts';
import type { KelumiDatabase } from '../server/db.ts';
import type { Settings } from '../worker/env.ts';
import { ABANDONED_AFTER_MS, type Delivery, type Mail, MailOutbox } from '../worker/mailOutbox.ts';

/** The outbox is checked at least this often, in case the clock or the table was changed from outside. */
const MAX_SLEEP_MS = 10 * 60_000;

/** Writes each mail to an .eml file, for installs without a mail server. */
export function fileDelivery(folder: string): Delivery {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const transport = createTransport({ streamTransport: true, buffer: true, newline: 'unix' });
  return {
    provider: 'file',
    async send(mail) {
      // The MIME boundary has no digits, so that the code is the first long number in the body.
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

/** The host's mail queue. A message only wakes the worker, which reads the jobs from the outbox and sets a timer for retries. */
export class MailWorker implements EmailQueue {
  readonly #outbox: MailOutbox;
  readonly #stop = new AbortController();
  #running: Promise<void> | undefined;
  #isWoken = false;
  #timer: NodeJS.Timeout | undefined;

  constructor(db: KelumiDatabase, settings: Settings, delivery: Delivery, from: string) {
    this.#outbox = new MailOutbox(db, settings, delivery, from);
  }

  async send(): Promise<void> {
    this.wake();
  }

  /** Starts delivering, and resolves when no job is due. */
  wake(): Promise<void> {
    this.#isWoken = true;
    this.#running ??= this.#work().finally(() => {
      this.#running = undefined;
      // A message may have arrived after the last read of the outbox.
      if (this.#isWoken && !this.#stop.signal.aborted) this.wake();
    });
    return this.#running;
  }

  /** Starts no further job and waits for those in flight. */
  async stop(): Promise<void> {
    this.#stop.abort();
    clearTimeout(this.#timer);
    await this.#running;
  }

  async #work(): Promise<void> {
    const { signal } = this.#stop;
    clearTimeout(this.#timer);
    let sleep = ABANDONED_AFTER_MS;
    try {
      while (this.#isWoken && !signal.aborted) {
        this.#isWoken = false;
        await this.#outbox.deliverDue(signal);
      }
      if (signal.aborted) return;
      const dueAt = (await this.#outbox.nextDueAt()) ?? Number.POSITIVE_INFINITY;
      sleep = Math.min(Math.max(dueAt - Date.now(), 0), MAX_SLEEP_MS);
    } catch (error) {
      console.error('[KELUMI_MAIL] The outbox could not be processed:', error);
    }
    if (!signal.aborted) this.#timer = setTimeout(() => this.wake(), sleep).unref();
  }
}
