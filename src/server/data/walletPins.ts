import { timedId } from '../ids.ts';
import { CODE_WINDOW_MS, CODES_PER_WINDOW } from './codes.ts';
import { Connection } from './connection.ts';

export interface WalletPinRecord {
  user_id: string;
  pin_hash: string;
  failed_attempts: number;
  locked_until: number | null;
  recovery_code_hash: string | null;
  recovery_attempts: number;
  auth_version: number;
  last_authorized_at: number | null;
  created_at: number;
  updated_at: number;
}

export interface WalletPinRecoveryChallenge {
  id: string;
  user_id: string;
  code_hash: string;
  channel: 'email' | 'sms';
  target_masked: string;
  attempts: number;
  expires_at: number;
  consumed_at: number | null;
  created_at: number;
}

/** Failed attempts allowed before a lock, for PINs, recovery codes and one-time codes alike. */
export const MAX_PIN_ATTEMPTS = 5;
const PIN_LOCK_MS = 900_000;
const RECOVERY_LOCK_MS = 1_800_000;

const UNLOCKED = '(locked_until IS NULL OR locked_until <= ?)';

/** Wallet PINs and their recovery codes. The PIN and recovery attempt counters share one lock. */
export class WalletPinData extends Connection {
  getWalletPin(userId: string): Promise<WalletPinRecord | null> {
    return this.first('SELECT * FROM wallet_pins WHERE user_id = ?', userId);
  }

  /**
   * Stores a PIN and invalidates all earlier wallet tokens. `replacedHash` is the hash that the caller read (null for no
   * PIN); if the stored hash differs by now, nothing changes and the result is false.
   */
  setWalletPin(userId: string, pinHash: string, recoveryCodeHash?: string, replacedHash?: string | null): Promise<boolean> {
    return this.changeOne(
      `INSERT INTO wallet_pins (user_id, pin_hash, failed_attempts, locked_until, recovery_code_hash, recovery_attempts, auth_version,
         last_authorized_at, created_at, updated_at)
       SELECT ?1, ?2, 0, NULL, ?3, 0, 1, ?4, ?4, ?4 WHERE ?5 OR (SELECT pin_hash FROM wallet_pins WHERE user_id = ?1) IS ?6
       ON CONFLICT (user_id) DO UPDATE SET pin_hash = excluded.pin_hash, failed_attempts = 0, locked_until = NULL,
         recovery_code_hash = COALESCE(excluded.recovery_code_hash, recovery_code_hash), auth_version = auth_version + 1,
         last_authorized_at = excluded.last_authorized_at, updated_at = excluded.updated_at`,
      userId,
      pinHash,
      recoveryCodeHash || null,
      Date.now(),
      replacedHash === undefined,
      replacedHash ?? null,
    );
  }

  /**
   * Counts a wrong PIN and locks on the fifth. Nothing is `counted` while locked, so parallel guesses get no more attempts
   * than sequential ones.
   */
  async recordFailedPinAttempt(
    userId: string,
  ): Promise<{ counted: boolean; failedAttempts: number; isLocked: boolean; lockedUntil: number | null }> {
    const now = Date.now();
    const counted = await this.first<WalletPinRecord>(
      `UPDATE wallet_pins SET failed_attempts = failed_attempts + 1, updated_at = ?,
         locked_until = CASE WHEN failed_attempts + 1 >= ${MAX_PIN_ATTEMPTS} THEN ? ELSE locked_until END
       WHERE user_id = ? AND ${UNLOCKED} RETURNING *`,
      now,
      now + PIN_LOCK_MS,
      userId,
      now,
    );
    const record = counted ?? (await this.getWalletPin(userId));
    const lockedUntil = record?.locked_until ?? null;
    return { counted: counted !== null, failedAttempts: record?.failed_attempts ?? 0, isLocked: (lockedUntil ?? 0) > now, lockedUntil };
  }

  /** Clears the failure count and the lock. With `onlyUnlocked`, an active lock stays and the result is false. */
  resetFailedPinAttempts(userId: string, { onlyUnlocked = false } = {}): Promise<boolean> {
    const now = Date.now();
    return this.changeOne(
      `UPDATE wallet_pins SET failed_attempts = 0, locked_until = NULL, updated_at = ? WHERE user_id = ? AND (? OR ${UNLOCKED})`,
      now,
      userId,
      !onlyUnlocked,
      now,
    );
  }

  async touchWalletPinAuthorization(userId: string): Promise<void> {
    await this.change('UPDATE wallet_pins SET last_authorized_at = ?1, updated_at = ?1 WHERE user_id = ?2', Date.now(), userId);
  }

  /** Invalidates all of the user's wallet tokens. Returns the new version, or 1 if there is no PIN. */
  async incrementWalletPinAuthVersion(userId: string): Promise<number> {
    const sql = 'UPDATE wallet_pins SET auth_version = auth_version + 1, updated_at = ? WHERE user_id = ? RETURNING auth_version';
    return (await this.first<WalletPinRecord>(sql, Date.now(), userId))?.auth_version ?? 1;
  }

  async recordFailedRecoveryCodeAttempt(userId: string): Promise<{ attempts: number; isLocked: boolean }> {
    const now = Date.now();
    const record = await this.first<WalletPinRecord>(
      `UPDATE wallet_pins SET recovery_attempts = recovery_attempts + 1, updated_at = ?,
         locked_until = CASE WHEN recovery_attempts + 1 >= ${MAX_PIN_ATTEMPTS} THEN ? ELSE locked_until END
       WHERE user_id = ? RETURNING *`,
      now,
      now + RECOVERY_LOCK_MS,
      userId,
    );
    const attempts = record?.recovery_attempts ?? 0;
    return { attempts, isLocked: attempts >= MAX_PIN_ATTEMPTS && (record?.locked_until ?? 0) > now };
  }

  async resetRecoveryCodeAttempts(userId: string): Promise<void> {
    await this.change('UPDATE wallet_pins SET recovery_attempts = 0, updated_at = ? WHERE user_id = ?', Date.now(), userId);
  }

  /** Replaces the PIN and recovery code only if the expected code is still stored, which makes each code single-use. */
  updateWalletPinWithRecoveryCode(
    userId: string,
    newPinHash: string,
    newRecoveryCodeHash: string,
    expectedRecoveryCodeHash: string,
  ): Promise<boolean> {
    return this.changeOne(
      `UPDATE wallet_pins SET pin_hash = ?, recovery_code_hash = ?, failed_attempts = 0, recovery_attempts = 0, locked_until = NULL,
         auth_version = auth_version + 1, last_authorized_at = NULL, updated_at = ?
       WHERE user_id = ? AND recovery_code_hash = ?`,
      newPinHash,
      newRecoveryCodeHash,
      Date.now(),
      userId,
      expectedRecoveryCodeHash,
    );
  }

  /** Returns the new challenge's id, or null if the user has had too many codes. */
  async createPinRecoveryChallenge(
    userId: string,
    codeHash: string,
    channel: WalletPinRecoveryChallenge['channel'],
    targetMasked: string,
    expiresAt: number,
  ): Promise<string | null> {
    const id = timedId('wprec', 7);
    const now = Date.now();
    const created = await this.changeOne(
      `INSERT INTO wallet_pin_recovery_challenges (id, user_id, code_hash, channel, target_masked, attempts, expires_at, consumed_at, created_at)
       SELECT ?1, ?2, ?3, ?4, ?5, 0, ?6, NULL, ?7
       WHERE (SELECT COUNT(*) FROM wallet_pin_recovery_challenges WHERE user_id = ?2 AND created_at >= ?8) < ${CODES_PER_WINDOW}`,
      id,
      userId,
      codeHash,
      channel,
      targetMasked,
      expiresAt,
      now,
      now - CODE_WINDOW_MS,
    );
    return created ? id : null;
  }

  getLatestPinRecoveryChallenge(userId: string): Promise<WalletPinRecoveryChallenge | null> {
    return this.first(
      `SELECT * FROM wallet_pin_recovery_challenges WHERE user_id = ? AND consumed_at IS NULL AND expires_at > ?
       ORDER BY created_at DESC, rowid DESC LIMIT 1`,
      userId,
      Date.now(),
    );
  }

  /** Uses up one attempt. Returns false if none is left or the code is consumed. */
  incrementPinRecoveryAttempts(id: string): Promise<boolean> {
    return this.changeOne(
      `UPDATE wallet_pin_recovery_challenges SET attempts = attempts + 1 WHERE id = ? AND attempts < ${MAX_PIN_ATTEMPTS} AND consumed_at IS NULL`,
      id,
    );
  }

  /** Returns false if another request consumed the code first. */
  consumePinRecoveryChallenge(id: string): Promise<boolean> {
    return this.changeOne('UPDATE wallet_pin_recovery_challenges SET consumed_at = ? WHERE id = ? AND consumed_at IS NULL', Date.now(), id);
  }
}
