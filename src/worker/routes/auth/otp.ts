import type { OtpChannel } from '../../../server/data/codes.ts';
import type { UserRow } from '../../../server/data/users.ts';
import { newId } from '../../../server/ids.ts';
import type { Fields } from '../../../server/values.ts';
import { normalizePhoneNumber } from '../../../shared/phone.ts';
import { boundedText, readFields } from '../../fieldLimits.ts';
import { sendCodeMail } from '../../mail.ts';
import { CODE_TTL_MS, countGuess, hashOtpCode, isCode, newCode } from '../../oneTimeCodes.ts';
import { type Call, HttpError } from '../../router.ts';
import { formatAuthUser, isPlaceholderEmail, readEmail } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { requireAccount } from './caller.ts';
import { changeContact } from './contactChange.ts';
import { firstText } from './fields.ts';
import { claim, emailTaken, phoneTaken, requireFreeEmail } from './taken.ts';

const EMAIL_TAKEN = 'Email address is already registered to another account.';

const invalidCode = () => new HttpError(400, 'INVALID_OTP', 'Invalid or expired verification code. Please request a new code.');

const channelOf = (body: Fields): OtpChannel => (body.channel === 'phone' ? 'phone' : 'email');

/** Validates the phone number and then always throws, because there is no SMS sender. */
async function rejectPhone({ db }: Call, user: UserRow, requested: string): Promise<never> {
  const phone = normalizePhoneNumber(requested);
  if (requested && !phone) throw new HttpError(422, 'VALIDATION_FAILED', 'Please provide a valid international phone number.');
  const holder = phone && (await db.findUserByPhone(phone));
  if (holder && holder.id !== user.id) throw phoneTaken('Phone number is already registered to another account.');
  if (!requested && !user.phone_number) throw new HttpError(422, 'VALIDATION_FAILED', 'Please enter a phone number first.');
  throw new HttpError(503, 'PHONE_OTP_UNAVAILABLE', 'Phone verification is not currently available. Please try again later.');
}

/** Picks the address to send the code to. A new address is stored on the account immediately, unverified. */
async function resolveTargetEmail(
  call: Call,
  user: UserRow,
  requested: string,
  currentPassword: string,
): Promise<{ user: UserRow; target: string }> {
  const { env, db } = call;
  if (!requested) {
    if (isPlaceholderEmail(user.email, env)) throw new HttpError(422, 'VALIDATION_FAILED', 'Please enter an email address first.');
    return { user, target: user.email ?? '' };
  }
  const target = readEmail(requested, env);
  if (!target) throw new HttpError(422, 'VALIDATION_FAILED', 'Please provide a valid email address.');
  if (target === user.email) return { user, target };
  await requireFreeEmail(db, target, EMAIL_TAKEN, user.id);
  return { user: await changeContact(call, user, { email: target }, currentPassword), target };
}

export async function sendOtp(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const { user: caller } = await requireAccount(call, 'Authentication required to request a verification code.');
  const userId = caller.id;
  const body = await readFields(request);
  const channel = channelOf(body);
  const requested = firstText(body, 'target');
  if (channel === 'phone') return rejectPhone(call, caller, requested);
  const { user, target } = await resolveTargetEmail(call, caller, requested, boundedText(body.currentPassword));

  const otpCode = newCode();
  const expiresAt = Date.now() + CODE_TTL_MS;
  const id = newId('otp');
  const codeHash = await hashOtpCode(userId, channel, otpCode, target, env.CODE_HASH_PREFIX);
  if (!(await db.saveOtpVerification({ id, userId, channel, target, codeHash, expiresAt }))) {
    if (await db.isOtpLimitReached({ userId, channel, target }))
      throw new HttpError(429, 'OTP_RATE_LIMITED', 'Too many verification requests. Please try again later.');
    throw new HttpError(429, 'OTP_TOO_SOON', 'Please wait before requesting another verification code.');
  }
  await sendCodeMail(db, env, {
    otpCode,
    expiresAt,
    channel,
    target,
    userId,
    idempotencyKey: `otp-email:${id}`,
    subject: 'Your Kelumi verification code',
    priority: 10,
  });
  return successResponse({ sent: true, channel, target, expiresAt, user: formatAuthUser(user, call) });
}

export async function verifyOtp(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const { user: caller } = await requireAccount(call, 'Authentication required to verify code.');
  const userId = caller.id;
  const body = await readFields(request);
  const channel = channelOf(body);
  const code = firstText(body, 'code');
  if (!isCode(code)) throw new HttpError(422, 'VALIDATION_FAILED', 'Please enter a valid 6-digit verification code.');
  const guess = await countGuess(call, userId);
  // Codes for an address that was typed before the current one do not count.
  const { target = '' } = (await db.getLatestOtpVerification(userId, channel)) ?? {};
  const codeHash = await hashOtpCode(userId, channel, code, target, env.CODE_HASH_PREFIX);
  if (!(await db.verifyAndConsumeOtp({ userId, channel, target, codeHash }, guess))) throw invalidCode();
  // Replacing a verified address needs the password, so no code may do it, not even one that was sent before the verification.
  const unverified = { ...caller, email_verified: 0 };
  const user = await claim(db.markContactVerified(userId, channel, target, unverified), { email: emailTaken(EMAIL_TAKEN) });
  if (!user) throw invalidCode();
  return successResponse({ verified: true, channel, user: formatAuthUser(user, call) });
}
