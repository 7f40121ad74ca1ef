import { whileCurrent } from '#/services/accountScope.ts';
import { ApiFailure } from '#/services/api/readData.ts';
import { isCheckingSession } from '#/services/auth/authState.ts';
import { authService } from '#/services/auth/index.ts';
import { CHECKING_SESSION } from './saveProfile.ts';

export type ContactChannel = 'email' | 'phone';

/** Stores the address or number and sends a code to it. Throws an error with a message for the user. */
export async function sendContactCode(channel: ContactChannel, destination: string, currentPassword?: string) {
  if (isCheckingSession()) throw new Error(CHECKING_SESSION);
  // A number is celebrated once it is verified: here the celebration would hide a refusal to send the code.
  const saved = await whileCurrent(authService.updateContact({ [channel]: destination, currentPassword }, { celebrate: false }));
  if (!saved.success) throw new ApiFailure(saved.error, saved.errorCode, undefined, saved.cause);
  return authService.sendOtp({ channel, destination, currentPassword });
}

/** Whether sending a code failed only because the account's password was missing or wrong. */
export const needsCurrentPassword = (error: unknown): boolean =>
  [error, Object(error).cause].some((failure) => failure instanceof ApiFailure && failure.code === 'INVALID_CURRENT_PASSWORD');
