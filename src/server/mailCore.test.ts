import { describe, expect, test } from 'vitest';
import { createTestApp } from '../worker/testing/api.ts';
import { decryptJson, encryptJson } from './crypto.ts';
import { queueEmail } from './mailCore.ts';

describe('the e-mail outbox', () => {
  const { db } = createTestApp();
  const queue = (idempotencyKey: string, more = {}) =>
    queueEmail(db, { idempotencyKey, templateKey: 'auth.otp', recipientEmail: 'ada@mail.test', ...more });

  test('concurrent requests with one idempotency key create one job', async () => {
    const [first, second] = await Promise.all([queue('one', { payload: { n: 1 } }), queue('one', { payload: { n: 2 } })]);
    expect(second).toEqual(first);
    expect(first).toMatchObject({ status: 'queued', priority: 100, attempt_count: 0, payload_json: '{"n":1}' });
  });

  test('a job is claimed by one worker, waits for its retry, and ends sent or failed', async () => {
    await queue('later', { availableAt: Date.now() + 60_000, priority: 1 });
    const job = await queue('urgent', { priority: 5 });
    expect((await db.getNextEmailJobs()).map((next) => next.idempotency_key)).toEqual(['urgent', 'one']);

    const claims = await Promise.all([db.markEmailJobProcessing(job.id), db.markEmailJobProcessing(job.id)]);
    expect(claims.sort()).toEqual([false, true]);
    const retryAt = Date.now() + 5000;
    await db.markEmailJobFailed(job.id, 'SMTP_421', 'Try again', retryAt);
    expect(await db.getEmailJobById(job.id)).toMatchObject({ status: 'queued', available_at: retryAt, attempt_count: 1 });
    expect((await db.getNextEmailJobs(10, retryAt)).map((next) => next.id)).toContain(job.id);
    await db.markEmailJobFailed(job.id, 'SMTP_550', 'No such mailbox');
    expect(await db.getEmailJobById(job.id)).toMatchObject({ status: 'failed', available_at: retryAt, next_retry_at: null });
    await db.markEmailJobSent(job.id, undefined, 'm1');
    expect(await db.getEmailJobById(job.id)).toMatchObject({ status: 'sent', provider: 'kelumi-custom', provider_message_id: 'm1' });

    await db.recordEmailJobEvent({ id: 'e1', emailJobId: job.id, eventType: 'sent', metadata: { tries: 1 } });
    expect(await db.first('SELECT * FROM email_job_events')).toMatchObject({
      event_type: 'sent',
      metadata_json: '{"tries":1}',
      provider: null,
    });
  });

  test('a payload encrypts differently each time and decrypts only with its secret', async () => {
    const payload = { otpCode: '123456', target: 'ọ@mail.test' };
    const [one, two] = [await encryptJson(payload, 'secret'), await encryptJson(payload, 'secret')];
    expect(one).not.toBe(two);
    expect(one.indexOf('.')).toBe(16);
    expect(await decryptJson(two, 'secret')).toEqual(payload);
    await expect(decryptJson(one, 'another')).rejects.toThrow();
  });
});
