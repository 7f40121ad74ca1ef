/*
 * Makes one pass over the mail outbox for a whole batch of queue messages. What gets sent depends
 * on which jobs are due, and a message serves only to name the job whose retry it carries.
 */
import type { DatabaseBinding, EmailQueueMessage } from '../../server/bindings.ts';
import { KelumiDatabase } from '../../server/db.ts';
import type { Settings } from '../env.ts';
import { MailOutbox, mailSender, nextAttemptAt } from '../mailOutbox.ts';
import { smtpDelivery } from '../mailSmtp.ts';
import { openSmtpSocket } from './smtpSocket.ts';

interface QueueBatch {
  messages: { body: EmailQueueMessage; retry(options: { delaySeconds: number }): void }[];
}

type MailEnv = Settings & { DB: DatabaseBinding; SMTP_URL?: string; MAIL_FROM?: string };

/** Sends the mail that is due. No timer outlives this call, so an unfinished job's queue message is redelivered when its retry is due. */
export async function consumeMailQueue({ messages }: QueueBatch, env: MailEnv): Promise<void> {
  if (!env.SMTP_URL) {
    console.error('[KELUMI_MAIL] No mail server is set (SMTP_URL): the mail stays in the outbox.');
    return;
  }
  const db = new KelumiDatabase(env.DB);
  const outbox = new MailOutbox(db, env, smtpDelivery(env.SMTP_URL, openSmtpSocket), mailSender(env.MAIL_FROM, env));
  await outbox.deliverDue();

  for (const message of messages) {
    const job = await db.getEmailJobById(message.body.emailJobId);
    // Read after the delivery pass, so the due time reflects the attempt just made.
    const dueAt = job && nextAttemptAt(job);
    // Rounding up keeps the message from returning early: a job due in 1,500 ms waits 2 seconds,
    // and an overdue one waits the minimum of 1.
    if (dueAt) message.retry({ delaySeconds: Math.max(1, Math.ceil((dueAt - Date.now()) / 1000)) });
  }
}
