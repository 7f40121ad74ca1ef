/*
 * Handles the wallet PIN for a signed-in member: reports its state, sets or changes it, checks it
 * and revokes earlier authorizations. Every handler that takes an existing PIN goes through
 * `checkPin`, so guesses on different routes add to one failure count and one lock. Wallet tokens
 * are made from the user id and the record's `auth_version`, which is why storing a PIN comes
 * before issuing its token. The recovery routes reuse the helpers for validating a new PIN and
 * issuing that token.
 */
import {
  createWalletAuthToken,
  generateInAppRecoveryCode,
  hashInAppRecoveryCode,
  hashWalletPin,
  validatePinFormat,
  WALLET_AUTH_LIFE_MS,
} from '../../../server/walletPin.ts';
import type { AuthorizePinResult, SetupPinResult, WalletPinStatus } from '../../../shared/wire/wallet.ts';
import { readFields } from '../../fieldLimits.ts';
import { queueHash } from '../../hashQueue.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { type Call, HttpError } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { tokenSecret } from './access.ts';
import { checkPin, isLocked, pinLocked, requirePin } from './pinCheck.ts';

/** Rejects a new PIN that differs from its confirmation or is too easy to guess. */
export function requireNewPin(pin: unknown, confirmation: unknown, mismatch: string): string {
  // Strict and done first: the text "123456" against the number 123456 is a mismatch, not a format
  // error.
  if (pin !== confirmation) throw new HttpError(400, 'PIN_MISMATCH', mismatch);
  const format = validatePinFormat(pin);
  if (!format.valid) throw new HttpError(400, 'INVALID_PIN_FORMAT', format.reason);
  // The cast relies on `validatePinFormat` having refused anything that is not text.
  return pin as string;
}

/** Issues a wallet token for a PIN that was just stored. */
export async function authorizeNewPin(call: Call, userId: string): Promise<string> {
  // Call this only after the PIN is stored. The version is read back from the database, because a
  // token made with the version from before the change would already be out of date.
  const record = await call.db.getWalletPin(userId);
  return (await createWalletAuthToken(userId, record?.auth_version ?? 1, tokenSecret(call))).token;
}

/**
 * Without a record this reports no PIN, zero failures and version 1. The failure count is shown as
 * stored, so it can still be 5 after the lock has ended.
 */
export async function showPinStatus(call: MemberCall): Promise<Response> {
  const { userId } = call;
  const record = await call.db.getWalletPin(userId);
  // Testing `locked` below also tells the compiler that the record and its `locked_until` exist.
  // Seconds are rounded up, so 60,900 ms left is reported as 61.
  const locked = isLocked(record);
  return successResponse({
    userId,
    hasPin: record !== null,
    hasRecoveryCode: !!record?.recovery_code_hash,
    isLocked: locked,
    remainingLockSeconds: locked ? Math.ceil((record.locked_until - Date.now()) / 1000) : 0,
    failedAttempts: record?.failed_attempts ?? 0,
    authVersion: record?.auth_version ?? 1,
  } satisfies WalletPinStatus);
}

/**
 * Both errors are used twice, for the early check and for a write lost to a parallel request, so
 * the caller sees the same answer in either case.
 */
const currentPinMissing = () => new HttpError(400, 'CURRENT_PIN_REQUIRED', 'Current PIN is required to change existing wallet PIN.');
const currentPinWrong = () => new HttpError(401, 'INVALID_CURRENT_PIN', 'Current PIN is incorrect.');

/** Requires the current PIN and returns its hash, or null if no PIN is set yet. */
async function requireCurrentPin(call: Call, userId: string, currentPin: unknown): Promise<string | null> {
  const lockedMessage = 'Wallet PIN is temporarily locked.';
  const record = await call.db.getWalletPin(userId);
  if (!record) return null;
  // Comes before the test for a missing PIN, so a locked member gets 423 whatever was sent. A
  // missing PIN is then refused without counting as a failure.
  if (isLocked(record)) throw pinLocked(record.locked_until, lockedMessage);
  if (!currentPin) throw currentPinMissing();
  const check = await checkPin(call.db, userId, currentPin);
  if (check.outcome === 'locked') throw pinLocked(check.lockedUntil, lockedMessage);
  if (check.outcome === 'wrong') throw currentPinWrong();
  // This is the hash read before the check. If another request replaces the PIN in the meantime,
  // the hash no longer matches the stored one and the caller's conditional write fails.
  return record.pin_hash;
}

export async function setupPin(call: MemberCall): Promise<Response> {
  const { userId } = call;
  const { pin, confirmPin, currentPin } = await readFields(call.request, { strict: true });
  if (!pin || !confirmPin) throw new HttpError(400, 'INVALID_INPUT', 'Both PIN and confirmation PIN are required.');
  // The new PIN is validated before the current one is checked, so a typing mistake in the new PIN
  // never uses up an attempt.
  const newPin = requireNewPin(pin, confirmPin, 'Confirmation PIN does not match. Please re-enter.');
  const replacedHash = await requireCurrentPin(call, userId, currentPin);

  // The plain code leaves the server only in this response. The database gets its hash, so the
  // code cannot be shown again later.
  const recoveryCode = generateInAppRecoveryCode();
  const [pinHash, codeHash] = await Promise.all([
    queueHash(userId, () => hashWalletPin(newPin)),
    hashInAppRecoveryCode(recoveryCode, userId),
  ]);
  // Otherwise the new recovery code would inherit the old one's exhausted attempts.
  await call.db.resetRecoveryCodeAttempts(userId);
  // Only one parallel request may succeed: the others would return a recovery code that no longer works.
  if (!(await call.db.setWalletPin(userId, pinHash, codeHash, replacedHash))) throw replacedHash ? currentPinWrong() : currentPinMissing();
  return successResponse({
    configured: true,
    recoveryCode,
    walletAuthToken: await authorizeNewPin(call, userId),
    expiresInSeconds: WALLET_AUTH_LIFE_MS / 1000,
    message: 'Secure 6-digit wallet PIN configured and single-use recovery code generated.',
  } satisfies SetupPinResult);
}

/** Checks the PIN in the request body and returns the record's `auth_version`. */
async function requireSubmittedPin(call: Call, userId: string, missing: string): Promise<number> {
  // A missing PIN or a missing record is answered here, before `requirePin`. Without the record
  // test, `checkPin` would treat the absent PIN as a wrong guess and try to count it.
  const { pin } = await readFields(call.request, { strict: true });
  if (!pin) throw new HttpError(400, 'MISSING_PIN', missing);
  if (!(await call.db.getWalletPin(userId)))
    throw new HttpError(404, 'PIN_NOT_CONFIGURED', 'No wallet PIN configured. Please set up a PIN first.');
  return requirePin(call.db, userId, pin, {
    locked: 'Wallet PIN is temporarily locked due to multiple failed attempts.',
    incorrect: 'Incorrect PIN.',
  });
}

export async function authorizePin(call: MemberCall): Promise<Response> {
  const { userId } = call;
  // The token uses the version returned by the check, not a fresh read as in `authorizeNewPin`,
  // because here the PIN may have been replaced since it was compared.
  const authVersion = await requireSubmittedPin(call, userId, 'PIN is required for authorization.');
  await call.db.touchWalletPinAuthorization(userId);
  return successResponse({
    authorized: true,
    walletAuthToken: (await createWalletAuthToken(userId, authVersion, tokenSecret(call))).token,
    expiresInSeconds: WALLET_AUTH_LIFE_MS / 1000,
    message: 'PIN verified and session wallet authorization issued.',
  } satisfies AuthorizePinResult);
}

/**
 * Runs the same check as `authorizePin`, so a wrong PIN counts towards the lock here too, but it
 * drops the version and issues no token.
 */
export async function verifyPin(call: MemberCall): Promise<Response> {
  await requireSubmittedPin(call, call.userId, 'PIN is required for verification.');
  return successResponse({ verified: true, message: 'PIN verified successfully.' });
}

/**
 * Raises the version, so wallet tokens issued under the previous one stop matching. It does not
 * ask for the PIN.
 */
export async function deauthorizePin(call: MemberCall): Promise<Response> {
  await call.db.incrementWalletPinAuthVersion(call.userId);
  return successResponse({ deauthorized: true, message: 'Wallet session authorization revoked.' });
}
