/*
 * Replaces a forgotten PIN, using either the in-app recovery code or a one-time code sent by
 * e-mail. Both flows validate the new PIN first, then check limits and compare hashes, and end
 * with a database step that only one of several parallel requests can pass. The in-app flow ties
 * that step to the old code's hash, while the e-mail flow consumes a challenge that an earlier
 * request created. Wrong in-app codes are counted on the PIN record, wrong one-time codes on the
 * challenge.
 */
import { constantTimeEqual } from '../../../server/crypto.ts';
import { MAX_PIN_ATTEMPTS } from '../../../server/data/walletPins.ts';
import { asText } from '../../../server/values.ts';
import {
  generateInAppRecoveryCode,
  hashInAppRecoveryCode,
  hashRecoveryOtp,
  hashWalletPin,
  maskContact,
} from '../../../server/walletPin.ts';
import type { PinRecoveryRequestResult, RecoverCodeResult } from '../../../shared/wire/wallet.ts';
import { readFields } from '../../fieldLimits.ts';
import { queueHash } from '../../hashQueue.ts';
import { sendCodeMail } from '../../mail.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { CODE_TTL_MS, newCode } from '../../oneTimeCodes.ts';
import { HttpError } from '../../router.ts';
import { isPlaceholderEmail } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { authorizeNewPin, requireNewPin } from './pin.ts';
import { isLocked, pinLocked } from './pinCheck.ts';

/** Validates the fields common to both recovery flows and returns the new PIN. */
function readRecovery(code: unknown, newPin: unknown, confirmNewPin: unknown): string {
  // Runs before any database access, so an incomplete request or a badly chosen PIN costs no
  // recovery attempt in either flow.
  if (!code || !newPin || !confirmNewPin)
    throw new HttpError(400, 'INVALID_INPUT', 'Recovery code, new PIN, and confirmation PIN are required.');
  return requireNewPin(newPin, confirmNewPin, 'Confirmation PIN does not match.');
}

/** Resets the PIN with the recovery code shown at setup. The code is single-use, so a new one is returned. */
export async function recoverWithCode(call: MemberCall): Promise<Response> {
  const { userId } = call;
  const { recoveryCode, newPin, confirmNewPin } = await readFields(call.request, { strict: true });
  const pin = readRecovery(recoveryCode, newPin, confirmNewPin);

  // The hash in this record is used twice, for the comparison and as the condition of the final
  // write. Do not read it again in between.
  const record = await call.db.getWalletPin(userId);
  if (!record?.recovery_code_hash) throw new HttpError(404, 'NO_RECOVERY_CODE', 'No in-app recovery code is registered for this account.');
  // This is the same `locked_until` that wrong PINs set, so a lock from PIN guesses also blocks
  // recovery, and the reverse.
  if (isLocked(record)) throw pinLocked(record.locked_until, 'Wallet recovery is temporarily locked due to previous failed attempts.');
  // Tested apart from the lock because the count remains when the lock ends. Recovery then stays
  // closed until a PIN change resets it.
  if (record.recovery_attempts >= MAX_PIN_ATTEMPTS)
    throw new HttpError(423, 'RECOVERY_EXHAUSTED', 'Too many invalid recovery code attempts. Account PIN locked.');

  // The comparison takes the same time wherever the hashes differ, so timing gives no hint of how
  // close a guess was.
  if (!constantTimeEqual(await hashInAppRecoveryCode(recoveryCode, userId), record.recovery_code_hash)) {
    // `attempts` already includes this failure: with a limit of five, the first wrong code leaves
    // 4.
    const { attempts, isLocked: lockedNow } = await call.db.recordFailedRecoveryCodeAttempt(userId);
    const message = lockedNow
      ? 'Too many failed recovery code attempts. Locked for 30 minutes.'
      : `Invalid recovery code. ${Math.max(0, MAX_PIN_ATTEMPTS - attempts)} attempt(s) remaining.`;
    throw new HttpError(401, 'INVALID_RECOVERY_CODE', message);
  }

  const newRecoveryCode = generateInAppRecoveryCode();
  const [pinHash, codeHash] = await Promise.all([
    queueHash(userId, () => hashWalletPin(pin)),
    hashInAppRecoveryCode(newRecoveryCode, userId),
  ]);
  // Two requests with the same code can both reach this point. The first write replaces the code's
  // hash, so the second no longer finds the one it expects and changes nothing.
  if (!(await call.db.updateWalletPinWithRecoveryCode(userId, pinHash, codeHash, record.recovery_code_hash)))
    throw new HttpError(401, 'INVALID_RECOVERY_CODE', 'This recovery code has already been used. Use your newest recovery code.');
  return successResponse({
    recovered: true,
    newRecoveryCode,
    walletAuthToken: await authorizeNewPin(call, userId),
    message: 'Wallet PIN successfully reset. Previous session authorizations revoked.',
  } satisfies RecoverCodeResult);
}

const channelUnavailable = () =>
  new HttpError(503, 'RECOVERY_CHANNEL_UNAVAILABLE', 'Email/SMS wallet recovery is not enabled. Use your saved in-app recovery code.');

/** E-mails a one-time code to the account's address, verified or not. Available in development only. */
export async function requestRecoveryCode(call: MemberCall): Promise<Response> {
  const { userId } = call;
  // Decided before the user is loaded, so outside development the answer is the same for every
  // account.
  if (call.env.ENVIRONMENT !== 'development') throw channelUnavailable();
  const user = await call.db.getUserById(userId);
  if (!user) throw new HttpError(404, 'USER_NOT_FOUND', 'User profile not found.');
  // A placeholder address is treated as none. With a phone number the request then ends in 503,
  // without one in 400.
  const email = isPlaceholderEmail(user.email, call.env) ? null : user.email;
  if (!email && !user.phone_number)
    throw new HttpError(400, 'NO_RECOVERY_CHANNEL', 'No registered email or phone found on account for recovery.');
  // There is no SMS sender.
  if (!email) throw channelUnavailable();

  const otpCode = newCode();
  const expiresAt = Date.now() + CODE_TTL_MS;
  const targetMasked = maskContact(email);
  // Only the code's hash and the masked address go into the challenge. The same call enforces the
  // rate limit and returns no id when it refuses. It must come before the mail, so that a refused
  // request sends nothing.
  const id = await call.db.createPinRecoveryChallenge(userId, await hashRecoveryOtp(otpCode, userId), 'email', targetMasked, expiresAt);
  if (!id) throw new HttpError(429, 'OTP_RATE_LIMITED', 'Too many recovery requests. Please try again later.');
  // The key contains the challenge id, so each challenge has its own key and a new request is not
  // taken for a repeat of an earlier mail.
  await sendCodeMail(call.db, call.env, {
    otpCode,
    expiresAt,
    channel: 'email',
    target: email,
    userId,
    idempotencyKey: `wallet-pin-recovery:${id}`,
    subject: 'Your Kelumi wallet recovery code',
    priority: 5,
  });
  return successResponse({
    challengeSent: true,
    channel: 'email',
    targetMasked,
    expiresInSeconds: CODE_TTL_MS / 1000,
    message: `Recovery code sent to ${targetMasked}. Valid for 10 minutes.`,
  } satisfies PinRecoveryRequestResult);
}

/** Resets the PIN with the e-mailed code. The attempt is counted before the comparison, so parallel guesses cannot exceed the limit. */
export async function recoverWithOneTimeCode(call: MemberCall): Promise<Response> {
  const { userId } = call;
  const { code, newPin, confirmNewPin } = await readFields(call.request, { strict: true });
  const pin = readRecovery(code, newPin, confirmNewPin);

  // Also used when a parallel request has just consumed the challenge, so a used code looks the
  // same as an expired one.
  const noChallenge = () => new HttpError(400, 'NO_ACTIVE_CHALLENGE', 'No active recovery challenge found or code expired.');
  const challenge = await call.db.getLatestPinRecoveryChallenge(userId);
  if (!challenge) throw noChallenge();
  // Hashed first, so that a 429 from the queue does not use up an attempt.
  const pinHash = await queueHash(userId, () => hashWalletPin(pin));
  // A right code uses up an attempt as well. Of 20 parallel wrong guesses, 5 pass this line and 15
  // get this error.
  if (!(await call.db.incrementPinRecoveryAttempts(challenge.id)))
    throw new HttpError(400, 'CHALLENGE_EXHAUSTED', 'Too many invalid recovery code attempts. Please request a new code.');
  // The body value may be of any type, so it is turned into text first. Trimming lets a code
  // pasted with spaces around it match.
  if (!constantTimeEqual(await hashRecoveryOtp(asText(code).trim(), userId), challenge.code_hash))
    throw new HttpError(401, 'INVALID_RECOVERY_CODE', 'Invalid recovery code. Please check and retry.');

  // Several requests may hold the right code, but only one can consume the challenge and go on to
  // store its PIN. Storing first would let each of them write.
  if (!(await call.db.consumePinRecoveryChallenge(challenge.id))) throw noChallenge();
  await call.db.setWalletPin(userId, pinHash);
  // Unlike the in-app flow, this returns neither a wallet token nor a new recovery code. The
  // member authorizes with the new PIN in a separate request.
  return successResponse({ recovered: true, message: 'Wallet PIN successfully reset. You can now use your new PIN.' });
}
