import { constantTimeEqual } from '../crypto.ts';
import { Connection } from './connection.ts';

/** Mails for one address: at most so many in the window, so that nobody's mailbox is flooded. */
export const CODES_PER_WINDOW = 3;
const CODE_WINDOW_MS = 15 * 60 * 1000;
const CODE_GAP_MS = 60 * 1000;
/** Wrong tries that one code survives. */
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

/** One-time codes and password-reset challenges, kept as hashes. Their limits stand in the statements themselves. */
export class CodeData extends Connection {
  /** Stores a code unless the address had too many of late, or one a moment ago; then false. */
  async saveOtpVerification(otp: NewOtp): Promise<boolean> {
    const now = Date.now();
    const earlier = 'FROM user_otp_verifications WHERE user_id = ?2 AND channel = ?3 AND target = ?4';
    try {
      return await this.changeOne(
        `INSERT INTO user_otp_verifications
           (id, user_id, channel, target, code_hash, expires_at, consumed, created_at, attempt_count, last_attempt_at)
         SELECT ?1, ?2, ?3, ?4, ?5, ?6, 0, ?7, 0, NULL
         WHERE (SELECT COUNT(*) ${earlier} AND created_at >= ?8) < ?9 AND NOT EXISTS (SELECT 1 ${earlier} AND created_at > ?10)`,
        otp.id,
        otp.userId,
        otp.channel,
        otp.target,
        otp.codeHash,
        otp.expiresAt,
        now,
        now - CODE_WINDOW_MS,
        CODES_PER_WINDOW,
        now - CODE_GAP_MS,
      );
    } catch (error) {
      console.error('[OTP] Failed to persist verification record:', error);
      throw error;
    }
  }

  /** The address's codes that still count for its limit. */
  async countRecentOtpRequests(userId: string, channel: OtpChannel, target: string, since = Date.now() - CODE_WINDOW_MS): Promise<number> {
    const row = await this.first<{ n: number }>(
      'SELECT COUNT(*) AS n FROM user_otp_verifications WHERE user_id = ? AND channel = ? AND target = ? AND created_at >= ?',
      userId,
      channel,
      target,
      since,
    );
    return row?.n ?? 0;
  }

  /** The newest code of the channel in any state. */
  getLatestOtpVerification(userId: string, channel: OtpChannel): Promise<OtpRow | null> {
    return this.first(
      'SELECT * FROM user_otp_verifications WHERE user_id = ? AND channel = ? ORDER BY created_at DESC, rowid DESC LIMIT 1',
      userId,
      channel,
    );
  }

  /** Spends the channel's newest live code when the hash is right; the row then tells which address was proved. */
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
    // A wrong try is counted; any try after the last permitted one burns the code.
    await this.change(
      `UPDATE user_otp_verifications SET consumed = attempt_count >= ?1, attempt_count = attempt_count + (attempt_count < ?1),
         last_attempt_at = ?2 WHERE id = ?3 AND consumed = 0`,
      MAX_CODE_ATTEMPTS,
      now,
      row.id,
    );
    return null;
  }

  /** Stores a challenge unless the address had too many of late; then false. */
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

  /** The address's newest challenge in any state. */
  getLatestPasswordResetChallenge(targetHash: string): Promise<PasswordResetRow | null> {
    return this.first(
      'SELECT * FROM password_reset_challenges WHERE target_hash = ? ORDER BY created_at DESC, rowid DESC LIMIT 1',
      targetHash,
    );
  }

  async recordPasswordResetFailure(id: string): Promise<void> {
    await this.change('UPDATE password_reset_challenges SET attempt_count = attempt_count + 1 WHERE id = ? AND consumed_at IS NULL', id);
  }

  /** Spends the challenge, sets the password and ends every session of its user: all three, or nothing and false. */
  async consumePasswordResetChallenge({ id, user_id }: PasswordResetRow, passwordHash: string): Promise<boolean> {
    const now = Date.now();
    const [consumed] = await this.db.batch([
      this.db
        .prepare(
          `UPDATE password_reset_challenges SET consumed_at = ?1
           WHERE id = ?2 AND consumed_at IS NULL AND expires_at > ?1 AND attempt_count < ?3`,
        )
        .bind(now, id, MAX_CODE_ATTEMPTS),
      this.db.prepare('UPDATE users SET password_hash = ?, updated_at = ? WHERE id = ? AND changes() = 1').bind(passwordHash, now, user_id),
      this.db
        .prepare('UPDATE auth_sessions SET revoked_at = ? WHERE user_id = ? AND revoked_at IS NULL AND changes() = 1')
        .bind(now, user_id),
    ]);
    return consumed?.meta.changes === 1;
  }
}
