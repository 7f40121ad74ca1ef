import { constantTimeEqual } from '../crypto.ts';
import { mailboxOf } from '../emailAddress.ts';
import { Connection } from './connection.ts';

/** The limit of codes per window that one account can send to one mailbox. */
export const CODES_PER_WINDOW = 3;
/** The limit of verification codes per window, for one mailbox across accounts and for one account across mailboxes. */
const MAILS_PER_WINDOW = 6;
export const CODE_WINDOW_MS = 15 * 60 * 1000;
const CODE_GAP_MS = 60 * 1000;
/** Wrong guesses allowed per code. */
export const MAX_CODE_ATTEMPTS = 5;

export type OtpChannel = 'email' | 'phone';

export interface OtpRow {
  id: string;
  user_id: string;
  channel: OtpChannel;
  target: string;
  code_hash: string;
  expires_at: number;
  consumed: number;
  created_at: number;
  attempt_count: number;
  last_attempt_at: number | null;
}

export interface NewOtp {
  id: string;
  userId: string;
  channel: OtpChannel;
  target: string;
  codeHash: string;
  expiresAt: number;
}

export interface PasswordResetRow {
  id: string;
  user_id: string;
  target_hash: string;
  token_hash: string;
  code_hash: string;
  expires_at: number;
  consumed_at: number | null;
  attempt_count: number;
  created_at: number;
}

export interface NewPasswordReset {
  id: string;
  userId: string;
  targetHash: string;
  tokenHash: string;
  codeHash: string;
  expiresAt: number;
}

/** Parameters: 1 user, 2 channel, 3 mailbox, 4 start of the window. */
const WITHIN_OTP_LIMITS = [
  ['user_id = ?1 AND channel = ?2 AND mailbox = ?3', CODES_PER_WINDOW],
  ['user_id = ?1 AND channel = ?2', MAILS_PER_WINDOW],
  ['mailbox = ?3', MAILS_PER_WINDOW],
]
  .map(([own, limit]) => `(SELECT COUNT(*) FROM user_otp_verifications WHERE ${own} AND created_at >= ?4) < ${limit}`)
  .join(' AND ');

const otpLimitValues = ({ userId, channel, target }: Pick<NewOtp, 'userId' | 'channel' | 'target'>, now: number) => [
  userId,
  channel,
  mailboxOf(target),
  now - CODE_WINDOW_MS,
];

/** One-time codes and password-reset challenges, stored as hashes. The SQL enforces the limits, so parallel requests cannot exceed them. */
export class CodeData extends Connection {
  /** Stores a code. Returns false if a limit is reached, or if the account had one sent to this mailbox less than a minute ago. */
  async saveOtpVerification(otp: NewOtp): Promise<boolean> {
    const now = Date.now();
    try {
      return await this.changeOne(
        `INSERT INTO user_otp_verifications
           (user_id, channel, mailbox, id, target, code_hash, expires_at, consumed, created_at, attempt_count, last_attempt_at)
         SELECT ?1, ?2, ?3, ?5, ?6, ?7, ?8, 0, ?9, 0, NULL WHERE ${WITHIN_OTP_LIMITS}
           AND NOT EXISTS (SELECT 1 FROM user_otp_verifications WHERE user_id = ?1 AND channel = ?2 AND mailbox = ?3 AND created_at > ?10)`,
        ...otpLimitValues(otp, now),
        otp.id,
        otp.target,
        otp.codeHash,
        otp.expiresAt,
        now,
        now - CODE_GAP_MS,
      );
    } catch (error) {
      console.error('[OTP] Failed to persist verification record:', error);
      throw error;
    }
  }

  /** Whether the account or the mailbox has had all the codes it can get for now. */
  async isOtpLimitReached(otp: Pick<NewOtp, 'userId' | 'channel' | 'target'>): Promise<boolean> {
    const row = await this.first(`SELECT ${WITHIN_OTP_LIMITS} AS allowed`, ...otpLimitValues(otp, Date.now()));
    return row?.allowed !== 1;
  }

  /** Returns the channel's newest code, even if it is consumed or expired. */
  getLatestOtpVerification(userId: string, channel: OtpChannel): Promise<OtpRow | null> {
    return this.first(
      'SELECT * FROM user_otp_verifications WHERE user_id = ? AND channel = ? ORDER BY created_at DESC, rowid DESC LIMIT 1',
      userId,
      channel,
    );
  }

  /** Consumes the channel's newest live code if the hash matches, and returns its row. Otherwise counts a failed attempt. */
  async verifyAndConsumeOtp({ userId, channel, codeHash }: Pick<NewOtp, 'userId' | 'channel' | 'codeHash'>): Promise<OtpRow | null> {
    const now = Date.now();
    const row = await this.first<OtpRow>(
      `SELECT * FROM user_otp_verifications WHERE user_id = ? AND channel = ? AND consumed = 0 AND expires_at >= ?
       ORDER BY created_at DESC, rowid DESC LIMIT 1`,
      userId,
      channel,
      now,
    );
    if (!row) return null;
    const consumed =
      constantTimeEqual(row.code_hash, codeHash) &&
      (await this.changeOne(
        'UPDATE user_otp_verifications SET consumed = 1, last_attempt_at = ? WHERE id = ? AND consumed = 0 AND attempt_count < ?',
        now,
        row.id,
        MAX_CODE_ATTEMPTS,
      ));
    if (consumed) return row;
    // Count the failed attempt. Any attempt beyond the limit consumes the code.
    await this.change(
      `UPDATE user_otp_verifications SET consumed = attempt_count >= ?1, attempt_count = attempt_count + (attempt_count < ?1),
         last_attempt_at = ?2 WHERE id = ?3 AND consumed = 0`,
      MAX_CODE_ATTEMPTS,
      now,
      row.id,
    );
    return null;
  }

  /** Stores a challenge. Returns false if the address is rate limited. */
  savePasswordResetChallenge(challenge: NewPasswordReset): Promise<boolean> {
    const now = Date.now();
    return this.changeOne(
      `INSERT INTO password_reset_challenges
         (id, user_id, target_hash, token_hash, code_hash, expires_at, consumed_at, attempt_count, created_at)
       SELECT ?1, ?2, ?3, ?4, ?5, ?6, NULL, 0, ?7
       WHERE (SELECT COUNT(*) FROM password_reset_challenges WHERE target_hash = ?3 AND created_at >= ?8) < ?9`,
      challenge.id,
      challenge.userId,
      challenge.targetHash,
      challenge.tokenHash,
      challenge.codeHash,
      challenge.expiresAt,
      now,
      now - CODE_WINDOW_MS,
      CODES_PER_WINDOW,
    );
  }

  /** Returns the address's newest challenge, even if it is consumed or expired. */
  getLatestPasswordResetChallenge(targetHash: string): Promise<PasswordResetRow | null> {
    return this.first(
      'SELECT * FROM password_reset_challenges WHERE target_hash = ? ORDER BY created_at DESC, rowid DESC LIMIT 1',
      targetHash,
    );
  }

  async recordPasswordResetFailure(id: string): Promise<void> {
    await this.change('UPDATE password_reset_challenges SET attempt_count = attempt_count + 1 WHERE id = ? AND consumed_at IS NULL', id);
  }

  /**
   * In one batch: consumes the challenge, sets the password, and removes every other way in (sessions, passkeys, and provider
   * links that do not vouch for `email`). Returns false, with nothing changed, if the challenge is no longer usable or
   * `email` is no longer the user's verified address.
   */
  async consumePasswordResetChallenge({ id, user_id }: PasswordResetRow, email: string, passwordHash: string): Promise<boolean> {
    const now = Date.now();
    // The new hash is freshly salted, so finding it proves that this batch set it.
    const wasReset = 'user_id = ?1 AND EXISTS (SELECT 1 FROM users WHERE id = ?1 AND password_hash = ?2)';
    const [consumed] = await this.db.batch([
      this.db
        .prepare(
          `UPDATE password_reset_challenges SET consumed_at = ?1
           WHERE id = ?2 AND consumed_at IS NULL AND expires_at > ?1 AND attempt_count < ?3
             AND EXISTS (SELECT 1 FROM users WHERE id = ?4 AND LOWER(email) = ?5 AND email_verified = 1)`,
        )
        .bind(now, id, MAX_CODE_ATTEMPTS, user_id, email),
      this.db.prepare('UPDATE users SET password_hash = ?, updated_at = ? WHERE id = ? AND changes() = 1').bind(passwordHash, now, user_id),
      this.db.prepare(`UPDATE auth_sessions SET revoked_at = ?3 WHERE ${wasReset} AND revoked_at IS NULL`).bind(user_id, passwordHash, now),
      this.db.prepare(`DELETE FROM passkey_credentials WHERE ${wasReset}`).bind(user_id, passwordHash),
      this.db
        .prepare(`DELETE FROM user_auth_providers WHERE ${wasReset} AND (provider_email IS NOT ?3 OR email_verified = 0)`)
        .bind(user_id, passwordHash, email),
    ]);
    return consumed?.meta.changes === 1;
  }
}
