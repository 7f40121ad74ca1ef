import { Connection } from './connection.ts';

export interface EmailJobRow {
  id: string;
  idempotency_key: string;
  user_id: string | null;
  template_key: string;
  recipient_email: string;
  subject: string | null;
  payload_json: string | null;
  status: 'queued' | 'processing' | 'sent' | 'failed';
  priority: number;
  attempt_count: number;
  available_at: number;
  created_at: number;
  updated_at: number;
  last_attempt_at: number | null;
  sent_at: number | null;
  provider: string | null;
  provider_message_id: string | null;
  last_error_code: string | null;
  last_error_message: string | null;
  next_retry_at: number | null;
}

export interface NewEmailJob {
  id: string;
  /** Requests with the same key share one job. */
  idempotencyKey: string;
  userId?: string | null;
  templateKey: string;
  recipientEmail: string;
  subject?: string | null;
  payload?: unknown;
  /** Smaller numbers are sent first. */
  priority?: number;
  availableAt?: number;
}

export interface NewEmailJobEvent {
  id: string;
  emailJobId: string;
  eventType: string;
  provider?: string | null;
  providerMessageId?: string | null;
  errorCode?: string | null;
  errorMessage?: string | null;
  metadata?: unknown;
}

const jsonOrNull = (value: unknown): string | null => (value === undefined || value === null ? null : JSON.stringify(value));

/** The e-mail outbox: routes add jobs, and the mail worker delivers them. */
export class MailJobData extends Connection {
  /** Stores the job, or returns the existing one with the same idempotency key. */
  async createEmailJob(input: NewEmailJob): Promise<EmailJobRow> {
    const now = Date.now();
    await this.change(
      `INSERT INTO email_jobs (id, idempotency_key, user_id, template_key, recipient_email, subject, payload_json, status, priority,
         attempt_count, available_at, created_at, updated_at)
       VALUES (?, ?, ?, ?, ?, ?, ?, 'queued', ?, 0, ?, ?, ?) ON CONFLICT (idempotency_key) DO NOTHING`,
      input.id,
      input.idempotencyKey,
      input.userId ?? null,
      input.templateKey,
      input.recipientEmail,
      input.subject ?? null,
      jsonOrNull(input.payload),
      input.priority ?? 100,
      input.availableAt ?? now,
      now,
      now,
    );
    const job = await this.first<EmailJobRow>('SELECT * FROM email_jobs WHERE idempotency_key = ?', input.idempotencyKey);
    if (!job) throw new Error('Email job was created but could not be reloaded.');
    return job;
  }

  getEmailJobById(id: string): Promise<EmailJobRow | null> {
    return this.first('SELECT * FROM email_jobs WHERE id = ?', id);
  }

  getNextEmailJobs(limit = 10, now = Date.now()): Promise<EmailJobRow[]> {
    return this.list(
      `SELECT * FROM email_jobs WHERE status = 'queued' AND available_at <= ? ORDER BY priority, created_at, rowid LIMIT ?`,
      now,
      limit,
    );
  }

  /** Claims a queued job for one attempt; returns false if another worker claimed it first. */
  markEmailJobProcessing(id: string): Promise<boolean> {
    const now = Date.now();
    return this.changeOne(
      `UPDATE email_jobs SET status = 'processing', attempt_count = attempt_count + 1, last_attempt_at = ?, updated_at = ?
       WHERE id = ? AND status = 'queued'`,
      now,
      now,
      id,
    );
  }

  async markEmailJobSent(id: string, provider = 'kelumi-custom', providerMessageId?: string | null): Promise<void> {
    const now = Date.now();
    await this.change(
      `UPDATE email_jobs SET status = 'sent', sent_at = ?, provider = ?, provider_message_id = ?, updated_at = ? WHERE id = ?`,
      now,
      provider,
      providerMessageId ?? null,
      now,
      id,
    );
  }

  /** Queues the job again if a retry time is given, and otherwise marks it as permanently failed. */
  async markEmailJobFailed(id: string, errorCode: string, errorMessage: string, nextRetryAt?: number | null): Promise<void> {
    const retryAt = nextRetryAt ?? null;
    await this.change(
      `UPDATE email_jobs SET status = ?, next_retry_at = ?, available_at = COALESCE(?, available_at),
         last_error_code = ?, last_error_message = ?, updated_at = ? WHERE id = ?`,
      retryAt === null ? 'failed' : 'queued',
      retryAt,
      retryAt,
      errorCode,
      errorMessage,
      Date.now(),
      id,
    );
  }

  async recordEmailJobEvent(input: NewEmailJobEvent): Promise<void> {
    await this.change(
      `INSERT INTO email_job_events (id, email_job_id, event_type, provider, provider_message_id, error_code, error_message, metadata_json,
         created_at) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      input.id,
      input.emailJobId,
      input.eventType,
      input.provider ?? null,
      input.providerMessageId ?? null,
      input.errorCode ?? null,
      input.errorMessage ?? null,
      jsonOrNull(input.metadata),
      Date.now(),
    );
  }
}
