import { MAX_PIN_ATTEMPTS, type WalletPinRecord } from '../../../server/data/walletPins.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import { verifyWalletPin } from '../../../server/walletPin.ts';
import { lockedText, PIN_NOW_LOCKED } from '../../../shared/transferErrors.ts';
import { queueHash } from '../../hashQueue.ts';
import { HttpError } from '../../router.ts';

export type PinCheck =
  | { outcome: 'right'; authVersion: number }
  | { outcome: 'wrong'; attemptsLeft: number; lockedNow: boolean }
  | { outcome: 'locked'; lockedUntil: number };

/**
 * Checks a PIN. The result, right or wrong, counts only if it can be recorded while the PIN is unlocked, so parallel
 * guesses learn no more than the allowed attempts.
 */
export async function checkPin(db: KelumiDatabase, userId: string, pin: unknown): Promise<PinCheck> {
  const record = await db.getWalletPin(userId);
  if (isLocked(record)) return { outcome: 'locked', lockedUntil: record.locked_until };
  if (record && (await queueHash(userId, () => verifyWalletPin(pin, record.pin_hash)))) {
    // Returns the version read before the check, so a PIN that was replaced meanwhile cannot authorize under the new version.
    if (await db.resetFailedPinAttempts(userId, { onlyUnlocked: true })) return { outcome: 'right', authVersion: record.auth_version };
    return { outcome: 'locked', lockedUntil: (await db.getWalletPin(userId))?.locked_until ?? 0 };
  }
  const { counted, failedAttempts, isLocked: lockedNow, lockedUntil } = await db.recordFailedPinAttempt(userId);
  if (!counted) return { outcome: 'locked', lockedUntil: lockedUntil ?? 0 };
  return { outcome: 'wrong', attemptsLeft: Math.max(0, MAX_PIN_ATTEMPTS - failedAttempts), lockedNow };
}

type LockedRecord = WalletPinRecord & { locked_until: number };

export const isLocked = (record: WalletPinRecord | null): record is LockedRecord => (record?.locked_until ?? 0) > Date.now();

/** The 423 error for an active lock. Each route supplies its own first sentence. */
export const pinLocked = (lockedUntil: number, message: string): HttpError =>
  new HttpError(423, 'PIN_LOCKED', lockedText(message, (lockedUntil - Date.now()) / 1000));

/** Throws unless the PIN is right. Returns the `auth_version` for the new wallet token. */
export async function requirePin(
  db: KelumiDatabase,
  userId: string,
  pin: unknown,
  messages: { locked: string; incorrect: string },
): Promise<number> {
  const check = await checkPin(db, userId, pin);
  if (check.outcome === 'locked') throw pinLocked(check.lockedUntil, messages.locked);
  if (check.outcome === 'right') return check.authVersion;
  const message = check.lockedNow ? PIN_NOW_LOCKED : `${messages.incorrect} ${check.attemptsLeft} attempt(s) remaining.`;
  throw new HttpError(401, 'INVALID_PIN', message);
}
