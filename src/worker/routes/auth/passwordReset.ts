import { base64UrlEncode, constantTimeEqual, randomBytes, sha256Hex } from '../../../server/crypto.ts';
import type { PasswordResetRow } from '../../../server/data/codes.ts';
import { newId } from '../../../server/ids.ts';
import { asText } from '../../../server/values.ts';
import type { Settings } from '../../env.ts';
import { sendCodeMail } from '../../mail.ts';
import { CODE_TTL_MS, countGuess, hashOtpCode, isCode, newCode } from '../../oneTimeCodes.ts';
import { hashPassword } from '../../passwords.ts';
import { type Call, HttpError, readObject } from '../../router.ts';
import { isPlaceholderEmail, readEmail } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { closeEndedSockets } from '../messages/events.ts';
import { firstText } from './fields.ts';

const CHANNEL = 'password_reset';

const hashPasswordResetTarget = (
  value: string,
  { RESET_TARGET_HASH_PREFIX = 'kelumi_password_reset_target_v1_' }: Settings,
): Promise<string> => sha256Hex(RESET_TARGET_HASH_PREFIX + value.trim().toLowerCase());

/** Reads the address of an account. One that was verified before addresses were normalized counts exactly as it is stored. */
async function readOwnedEmail({ env, db }: Call, typed: string): Promise<string | null> {
  const owner = isPlaceholderEmail(typed, env) ? null : await db.findEmailOwner(typed);
  return owner?.email?.toLowerCase() ?? readEmail(typed, env);
}

async function mailResetCode(call: Call, typedEmail: string): Promise<void> {
  const { env, db } = call;
  const email = await readOwnedEmail(call, typedEmail);
  const user = email && (await db.findEmailOwner(email));
  if (!user) return;
  const otpCode = newCode();
  const expiresAt = Date.now() + CODE_TTL_MS;
  const id = newId('prc');
  const stored = await db.savePasswordResetChallenge({
    id,
    userId: user.id,
    targetHash: await hashPasswordResetTarget(email, env),
    tokenHash: await hashPasswordResetTarget(base64UrlEncode(randomBytes(32)), env),
    codeHash: await hashOtpCode(user.id, CHANNEL, otpCode, email, env.CODE_HASH_PREFIX),
    expiresAt,
  });
  if (!stored) return;
  await sendCodeMail(db, env, {
    otpCode,
    expiresAt,
    channel: CHANNEL,
    target: email,
    userId: user.id,
    idempotencyKey: `password-reset:${id}`,
    subject: 'Your Kelumi password reset code',
    priority: 5,
  });
}

/** Always returns the same response, so that it does not reveal which addresses have an account. */
export async function requestPasswordReset(call: Call): Promise<Response> {
  const body = (await readObject(call.request)) ?? {};
  try {
    await mailResetCode(call, firstText(body, 'email'));
  } catch (error) {
    if (!(error instanceof HttpError)) console.error('[PASSWORD_RESET_REQUEST]', error instanceof Error ? error.message : error);
  }
  const message = 'If that email is linked to a Kelumi account with a verified email address, a password reset code has been sent.';
  return successResponse({ requested: true, message });
}

export async function confirmPasswordReset(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const body = (await readObject(request)) ?? {};
  const email = await readOwnedEmail(call, firstText(body, 'email'));
  const code = firstText(body, 'code');
  const newPassword = asText(body.newPassword) || asText(body.password);
  if (!email || !isCode(code) || newPassword.length < 8 || newPassword.length > 128)
    throw new HttpError(400, 'INVALID_PASSWORD_RESET', 'Invalid password reset request.');
  const guess = await countGuess(call, await hashPasswordResetTarget(email, env));
  let challenge: PasswordResetRow | undefined;
  for (const live of await db.tryPasswordResetChallenges(guess)) {
    const codeHash = await hashOtpCode(live.user_id, CHANNEL, code, email, env.CODE_HASH_PREFIX);
    if (constantTimeEqual(live.code_hash, codeHash)) challenge = live;
  }
  if (!challenge || !(await db.consumePasswordResetChallenge(challenge, email, await hashPassword(newPassword, env), guess)))
    throw new HttpError(400, 'INVALID_PASSWORD_RESET', 'This password reset code is invalid or expired.');
  await closeEndedSockets(call, challenge.user_id);
  return successResponse({ reset: true, message: 'Your Kelumi password has been reset. Please sign in again.' });
}
