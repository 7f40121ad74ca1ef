import { MAX_PIN_ATTEMPTS, type WalletPinRecord } from '../../../server/data/walletPins.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import { verifyWalletPin } from '../../../server/walletPin.ts';
import { HttpError } from '../../router.ts';

export type PinCheck =
  | { outcome: 'right'; authVersion: number }
  | { outcome: 'wrong'; attemptsLeft: number; lockedNow: boolean }
  | { outcome: 'locked'; lockedUntil: number };

/**
 * Judges a PIN. The judgement counts only when it can be written while no lock runs, for a right PIN as for a wrong one:
 * of many guesses sent at once no more than the allowed few learn anything.
 */
export async function checkPin(db: KelumiDatabase, userId: string, pin: unknown): Promise<PinCheck> {
  const record = await db.getWalletPin(userId);
  if (isLocked(record)) return { outcome: 'locked', lockedUntil: record.locked_until };
  if (record && (await verifyWalletPin(pin, record.pin_hash))) {
    // The version as it was judged: a PIN that is replaced meanwhile must not authorize anything under its successor.
    if (await db.resetFailedPinAttempts(userId, { onlyUnlocked: true })) return { outcome: 'right', authVersion: record.auth_version };
    return { outcome: 'locked', lockedUntil: (await db.getWalletPin(userId))?.locked_until ?? 0 };
  }
  const { counted, failedAttempts, isLocked: lockedNow, lockedUntil } = await db.recordFailedPinAttempt(userId);
  if (!counted) return { outcome: 'locked', lockedUntil: lockedUntil ?? 0 };
  return { outcome: 'wrong', attemptsLeft: Math.max(0, MAX_PIN_ATTEMPTS - failedAttempts), lockedNow };
}

type LockedRecord = WalletPinRecord & { locked_until: number };

export const isLocked = (record: WalletPinRecord | null): record is LockedRecord => (record?.locked_until ?? 0) > Date.now();

/** The refusal while a lock runs, in the route's own words. */
export function pinLocked(lockedUntil: number, words: string): HttpError {
  const minutes = Math.max(1, Math.ceil((lockedUntil - Date.now()) / 60_000));
  return new HttpError(423, 'PIN_LOCKED', `${words} Try again in ${minutes} minute(s).`);
}

/** Lets only a right PIN pass, and gives the version for the authorization that it earns. */
export async function requirePin(
  db: KelumiDatabase,
  userId: string,
  pin: unknown,
  words: { locked: string; incorrect: string },
): Promise<number> {
  const check = await checkPin(db, userId, pin);
  if (check.outcome === 'locked') throw pinLocked(check.lockedUntil, words.locked);
  if (check.outcome === 'right') return check.authVersion;
  const message = check.lockedNow
    ? 'Too many failed attempts. Wallet PIN locked for 15 minutes.'
    : `${words.incorrect} ${check.attemptsLeft} attempt(s) remaining.`;
  throw new HttpError(401, 'INVALID_PIN', message);
}
