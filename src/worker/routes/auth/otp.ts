import { CODES_PER_WINDOW, type OtpChannel } from '../../../server/data/codes.ts';
import type { UserRow } from '../../../server/data/users.ts';
import { newId } from '../../../server/ids.ts';
import { normalizePhoneNumber } from '../../../shared/phone.ts';
import { sendCodeMail } from '../../mail.ts';
import { CODE_TTL_MS, hashOtpCode, isCode, newCode } from '../../oneTimeCodes.ts';
import { type Call, HttpError } from '../../router.ts';
import { requireUser } from '../../session.ts';
import { formatAuthUser, isEmailForm, isPlaceholderEmail } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { requireAccount } from './caller.ts';
import { type Fields, firstText, readFields } from './fields.ts';
import { claim, emailTaken, phoneTaken } from './taken.ts';

const EMAIL_TAKEN = 'Email address is already registered to another account.';

const channelOf = (body: Fields): OtpChannel => (body.channel === 'phone' ? 'phone' : 'email');

/** Checks the number that the code is wanted for. No code ever goes there: there is no sender of text messages. */
async function refusePhone({ db }: Call, user: UserRow, asked: string): Promise<never> {
  const phone = normalizePhoneNumber(asked);
  if (asked && !phone) throw new HttpError(422, 'VALIDATION_FAILED', 'Please provide a valid international phone number.');
  const holder = phone && (await db.findUserByPhone(phone));
  if (holder && holder.id !== user.id) throw phoneTaken('Phone number is already registered to another account.');
  if (!asked && !user.phone_number) throw new HttpError(422, 'VALIDATION_FAILED', 'Please enter a phone number first.');
  throw new HttpError(503, 'PHONE_OTP_UNAVAILABLE', 'Phone verification is not currently available. Please try again later.');
}

/** The account with the address that the code goes to. A new address becomes the account's own at once, unverified. */
async function adoptEmail({ env, db }: Call, user: UserRow, asked: string): Promise<{ user: UserRow; target: string }> {
  if (!asked) {
    if (isPlaceholderEmail(user.email, env)) throw new HttpError(422, 'VALIDATION_FAILED', 'Please enter an email address first.');
    return { user, target: user.email ?? '' };
  }
  const target = asked.toLowerCase();
  if (!isEmailForm(target) || isPlaceholderEmail(target, env))
    throw new HttpError(422, 'VALIDATION_FAILED', 'Please provide a valid email address.');
  if (target === user.email) return { user, target };
  return { user: await claim(db.updateUserContact(user.id, { email: target }), { email: emailTaken(EMAIL_TAKEN) }), target };
}

export async function sendOtp(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const { user: caller } = await requireAccount(call, 'Authentication required to request a verification code.');
  const userId = caller.id;
  const body = await readFields(request);
  const channel = channelOf(body);
  const asked = firstText(body, 'target');
  if (channel === 'phone') return refusePhone(call, caller, asked);
  const { user, target } = await adoptEmail(call, caller, asked);

  const otpCode = newCode();
  const expiresAt = Date.now() + CODE_TTL_MS;
  const id = newId('otp');
  const codeHash = await hashOtpCode(userId, channel, otpCode, target, env.CODE_HASH_PREFIX);
  if (!(await db.saveOtpVerification({ id, userId, channel, target, codeHash, expiresAt }))) {
    if ((await db.countRecentOtpRequests(userId, channel, target)) >= CODES_PER_WINDOW)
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
  return successResponse({ sent: true, channel, target, expiresAt, user: formatAuthUser(user, env) });
}

export async function verifyOtp(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const { userId } = await requireUser(call, 'Authentication required to verify code.');
  const body = await readFields(request);
  const channel = channelOf(body);
  const code = firstText(body, 'code');
  if (!isCode(code)) throw new HttpError(422, 'VALIDATION_FAILED', 'Please enter a valid 6-digit verification code.');

  const newest = await db.getLatestOtpVerification(userId, channel);
  const live = newest && newest.consumed === 0 && newest.expires_at >= Date.now();
  const codeHash = live ? await hashOtpCode(userId, channel, code, newest.target, env.CODE_HASH_PREFIX) : '';
  const proved = live ? await db.verifyAndConsumeOtp({ userId, channel, codeHash }) : null;
  if (!proved) throw new HttpError(400, 'INVALID_OTP', 'Invalid or expired verification code. Please request a new code.');
  const user = await claim(db.markContactVerified(userId, channel, proved.target), { email: emailTaken(EMAIL_TAKEN) });
  return successResponse({ verified: true, channel, user: formatAuthUser(user, env) });
}
