import type { PreparedStatement } from '../bindings.ts';
import { constantTimeEqual } from '../crypto.ts';
import { mailboxOf } from '../emailAddress.ts';
import { Connection } from './connection.ts';

/** The limit of codes per window that one account can send to one mailbox. */
export const CODES_PER_WINDOW = 3;
/** The limit of verification codes per window, for one mailbox across accounts and for one account across mailboxes. */
const MAILS_PER_WINDOW = 6;
export const CODE_WINDOW_MS = 15 * 60 * 1000;
const CODE_GAP_MS = 60 * 1000;

/** How often one client may guess at a code. */
const GUESSES_PER_CLIENT = 5;
/** How often all clients may. Four that use up theirs leave the owner as many as ever. */
const GUESSES_PER_CODE = 5 * GUESSES_PER_CLIENT;
/** Wrong guesses of one client at the codes of all users, or at the password of one. */
const GUESSES_PER_HOUR = 20;
const HOUR_MS = 60 * 60 * 1000;
/** Each guess deletes up to this many old ones, so the table shrinks faster than it can grow. */
const SWEEP_LIMIT = 20;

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

/** A guess at the codes of one target, which is already counted. */
interface Guess {
  id: number;
  client: string;
  target: string;
}

/** Whether the client of a counted guess may try this code. Parameters: 1 client, 2 target, 3 id of the guess. */
const MAY_TRY = `code.attempt_count < ${GUESSES_PER_CODE} AND ${GUESSES_PER_CLIENT} > (
  SELECT COUNT(*) FROM code_guesses WHERE client = ?1 AND target = ?2 AND created_at >= code.created_at AND id < ?3)`;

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

  /** Counts a guess at the codes of `target`. Returns null, and counts nothing, if the client has guessed wrong too often. */
  async countGuess(client: string, target: string): Promise<Guess | null> {
    const now = Date.now();
    const [counted] = await this.db.batch<{ id: number }>([
      this.db
        .prepare(
          `INSERT INTO code_guesses (client, target, created_at) SELECT ?1, ?2, ?3
           WHERE (SELECT COUNT(*) FROM code_guesses WHERE client = ?1 AND created_at > ?4) < ${GUESSES_PER_HOUR} RETURNING id`,
        )
        .bind(client, target, now, now - HOUR_MS),
      this.db
        .prepare('DELETE FROM code_guesses WHERE id IN (SELECT id FROM code_guesses ORDER BY id LIMIT ?) AND created_at <= ?')
        .bind(SWEEP_LIMIT, now - HOUR_MS),
    ]);
    const id = counted?.results[0]?.id;
    return id === undefined ? null : { id, client, target };
  }

  /** A right guess is not held against its client. */
  forgetGuess({ id }: Guess): PreparedStatement {
    return this.db.prepare('DELETE FROM code_guesses WHERE id = ?').bind(id);
  }

  /** Returns the channel's newest code, even if it is consumed or expired. */
  getLatestOtpVerification(userId: string, channel: OtpChannel): Promise<OtpRow | null> {
    return this.first(
      'SELECT * FROM user_otp_verifications WHERE user_id = ? AND channel = ? ORDER BY created_at DESC, rowid DESC LIMIT 1',
      userId,
      channel,
    );
  }

  /** Counts the guess against the live codes sent to `target`. Consumes the one with this hash, and returns whether there was one. */
  async verifyAndConsumeOtp({ userId, channel, target, codeHash }: Omit<NewOtp, 'id' | 'expiresAt'>, guess: Guess): Promise<boolean> {
    const codes = await this.list<OtpRow>(
      `UPDATE user_otp_verifications AS code SET attempt_count = attempt_count + 1, last_attempt_at = ?4
       WHERE user_id = ?5 AND channel = ?6 AND target = ?7 AND consumed = 0 AND expires_at > ?4 AND ${MAY_TRY} RETURNING *`,
      guess.client,
      guess.target,
      guess.id,
      Date.now(),
      userId,
      channel,
      target,
    );
    const code = codes.find((row) => constantTimeEqual(row.code_hash, codeHash));
    if (!code) return false;
    const [consumed] = await this.db.batch([
      this.db.prepare('UPDATE user_otp_verifications SET consumed = 1 WHERE id = ? AND consumed = 0').bind(code.id),
      this.forgetGuess(guess),
    ]);
    return consumed?.meta.changes === 1;
  }

  /** Stores a challenge. Returns false if the address is rate limited. A reset starts its count again. */
  savePasswordResetChallenge(challenge: NewPasswordReset): Promise<boolean> {
    const now = Date.now();
    return this.changeOne(
      `INSERT INTO password_reset_challenges
         (id, user_id, target_hash, token_hash, code_hash, expires_at, consumed_at, attempt_count, created_at)
       SELECT ?1, ?2, ?3, ?4, ?5, ?6, NULL, 0, ?7
       WHERE (SELECT COUNT(*) FROM password_reset_challenges
         WHERE target_hash = ?3 AND created_at >= ?8 AND consumed_at IS NULL) < ?9`,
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

  /** Counts the guess against the live challenges of its target that the client may still try, and returns them. */
  tryPasswordResetChallenges(guess: Guess): Promise<PasswordResetRow[]> {
    return this.list(
      `UPDATE password_reset_challenges AS code SET attempt_count = attempt_count + 1
       WHERE target_hash = ?2 AND consumed_at IS NULL AND expires_at > ?4 AND ${MAY_TRY} RETURNING *`,
      guess.client,
      guess.target,
      guess.id,
      Date.now(),
    );
  }

  /**
   * In one batch: consumes the challenge, sets the password, and removes every other way in (sessions, passkeys, provider links
   * that do not vouch for `email`, and the address's other codes). Returns false, with nothing changed, if the challenge is no
   * longer usable or `email` is no longer the user's verified address.
   */
  async consumePasswordResetChallenge(
    { id, user_id }: PasswordResetRow,
    email: string,
    passwordHash: string,
    guess: Guess,
  ): Promise<boolean> {
    const now = Date.now();
    // The new hash is freshly salted, so finding it proves that this batch set it.
    const wasReset = 'user_id = ?1 AND EXISTS (SELECT 1 FROM users WHERE id = ?1 AND password_hash = ?2)';
    const [consumed] = await this.db.batch([
      this.db
        .prepare(
          `UPDATE password_reset_challenges SET consumed_at = ?1
           WHERE id = ?2 AND consumed_at IS NULL AND expires_at > ?1
             AND EXISTS (SELECT 1 FROM users WHERE id = ?3 AND LOWER(email) = ?4 AND email_verified = 1)`,
        )
        .bind(now, id, user_id, email),
      this.db.prepare('UPDATE users SET password_hash = ?, updated_at = ? WHERE id = ? AND changes() = 1').bind(passwordHash, now, user_id),
      this.db.prepare(`UPDATE auth_sessions SET revoked_at = ?3 WHERE ${wasReset} AND revoked_at IS NULL`).bind(user_id, passwordHash, now),
      this.db.prepare(`DELETE FROM passkey_credentials WHERE ${wasReset}`).bind(user_id, passwordHash),
      this.db
        .prepare(`DELETE FROM user_auth_providers WHERE ${wasReset} AND (provider_email IS NOT ?3 OR email_verified = 0)`)
        .bind(user_id, passwordHash, email),
      this.db
        .prepare(
          `UPDATE password_reset_challenges SET consumed_at = ?4 WHERE target_hash = ?3 AND consumed_at IS NULL
           AND EXISTS (SELECT 1 FROM users WHERE id = ?1 AND password_hash = ?2)`,
        )
        .bind(user_id, passwordHash, guess.target, now),
      this.forgetGuess(guess),
    ]);
    return consumed?.meta.changes === 1;
  }
}
