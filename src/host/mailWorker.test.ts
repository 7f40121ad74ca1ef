/*
 * Runs the mail worker on a test database, from a queued job with an encrypted code to the
 * delivered mail and the job's final status. One test writes real .eml files; the other uses a
 * delivery that can be switched off and moves the clock by hand to reach retries, abandoned jobs
 * and the last attempt. `queueEmail` only stores a job here, so nothing is sent until a test calls
 * `wake`.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { encryptJson } from '../server/crypto.ts';
import { queueEmail } from '../server/mailCore.ts';
import type { Delivery, Mail } from '../worker/mailOutbox.ts';
import { createTestApp } from '../worker/testing/api.ts';
import { fileDelivery, MailWorker } from './mailWorker.ts';

describe('the mail worker', () => {
  const { db, env } = createTestApp();
  const settings = { JWT_SECRET: env.JWT_SECRET };
  const workerWith = (delivery: Delivery) => new MailWorker(db, settings, delivery, 'Kelumi <no-reply@kelumi.test>');

  let keys = 0;
  // The defaults make a deliverable job. Each argument spoils one thing: the key that encrypts the
  // code, its expiry or the template. Passing `undefined` keeps a default.
  async function queue(secret = settings.JWT_SECRET ?? '', expiresAt = Date.now() + 600_000, templateKey = 'auth.otp') {
    const code = { otpCode: '480216', expiresAt, channel: 'email', target: 'ada@kelumi.test' };
    const payload = { version: 1, encrypted: true, ciphertext: await encryptJson(code, secret) };
    // A new key for each call, so that no job counts as a repeat of an earlier one.
    const idempotencyKey = `key ${keys++}`;
    return queueEmail(db, { idempotencyKey, templateKey, recipientEmail: 'ada@kelumi.test', subject: 'Your code', payload });
  }

  test('writes mail to a file without a mail server, with the code as its first six-digit number', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'kelumi-mail-'));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const log = vi.spyOn(console, 'info').mockImplementation(() => {});
    // Two jobs, because files are named by the millisecond: a mail that finds its name taken moves
    // on to the next number instead of overwriting the first.
    const jobs = [await queue(), await queue()];
    await workerWith(fileDelivery(folder)).wake();

    const names = readdirSync(folder);
    expect(names).toHaveLength(2);
    for (const name of names) {
      // `parseInt` stops at the dot, so `1700000000000.eml` gives the time in milliseconds.
      expect(Math.abs(Number.parseInt(name, 10) - Date.now())).toBeLessThan(60_000);
      // The first blank line ends the mail's headers. Later ones belong to the body, which is
      // joined again below.
      const [head = '', ...body] = readFileSync(join(folder, name), 'utf8').split('\n\n');
      expect(head).toContain('To: ada@kelumi.test');
      expect(body.join('\n\n').match(/\d{6}/)?.[0]).toBe('480216');
    }
    expect(log.mock.calls.join()).not.toContain('480216');
    log.mockRestore();
    for (const { id } of jobs) expect(await db.getEmailJobById(id)).toMatchObject({ status: 'sent', provider: 'file', attempt_count: 1 });
  });

  test('sends each job once, retries failures and abandoned jobs, and drops undeliverable ones', async () => {
    // Only `Date` is faked, so promises and database calls run normally. The worker's own timer
    // does not follow the moved clock, which is why each step calls `wake` itself.
    vi.useFakeTimers({ toFake: ['Date'] });
    const log = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const sent: Mail[] = [];
    let isDown = true;
    const delivery: Delivery = {
      provider: 'test',
      async send(mail) {
        if (isDown) throw Object.assign(new Error('No connection.'), { code: 'ECONNREFUSED' });
        sent.push(mail);
        return 'message 1';
      },
    };
    const job = await queue();
    // An expired code, one encrypted with another secret and an unknown template. Trying again
    // cannot help these, so they fail at the first attempt, while the job that met a refused
    // connection returns to the queue.
    const [expired, foreign, unknown] = [
      await queue(undefined, Date.now() - 1),
      await queue('another secret'),
      await queue(undefined, undefined, 'x'),
    ];
    // Two workers on one outbox compete for each job. The counts of sent mail below show that only
    // one of them delivers it.
    const workers = [workerWith(delivery), workerWith(delivery)];
    const wake = () => Promise.all(workers.map((worker) => worker.wake()));

    await wake();
    expect(await db.getEmailJobById(job.id)).toMatchObject({ status: 'queued', attempt_count: 1, last_error_code: 'ECONNREFUSED' });
    for (const { id } of [expired, foreign, unknown])
      expect(await db.getEmailJobById(id)).toMatchObject({ status: 'failed', attempt_count: 1 });

    // The connection works again, but the retry is not due yet, so waking sends nothing. It is due
    // 20 seconds later.
    isDown = false;
    await wake();
    expect(sent).toEqual([]);
    vi.setSystemTime(Date.now() + 20_000);
    await wake();
    expect(sent.map((mail) => mail.to)).toEqual(['ada@kelumi.test']);

    const abandoned = await queue();
    // Marked as in progress without a delivery, as if a worker had died midway. The job is left
    // alone at first, since its worker could still be busy, and is taken over once two minutes
    // have passed.
    await db.markEmailJobProcessing(abandoned.id);
    await wake();
    expect(sent).toHaveLength(1);
    vi.setSystemTime(Date.now() + 120_000);
    await wake();
    expect(sent).toHaveLength(2);

    isDown = true;
    // The loop moves the clock by 6 × 5 = 30 minutes. With the default expiry of ten minutes the
    // code would run out first, and the job would fail for that reason instead of its number of
    // attempts.
    const failing = await queue(undefined, Date.now() + 3_600_000);
    for (let attempt = 0; attempt < 6; attempt++) {
      await wake();
      vi.setSystemTime(Date.now() + 300_000);
    }
    // Six wakes but four attempts: the fourth failure is final, and the last two wakes leave the
    // job alone.
    expect(await db.getEmailJobById(failing.id)).toMatchObject({ status: 'failed', attempt_count: 4 });
    const events = await db.list('SELECT event_type FROM email_job_events WHERE email_job_id = ? ORDER BY rowid', job.id);
    expect(events.map((event) => event.event_type)).toEqual(['retry', 'sent']);
    await Promise.all(workers.map((worker) => worker.stop()));
    log.mockRestore();
    vi.useRealTimers();
  });
});
