import { isCheckingSession } from '#/services/auth/authState.ts';
import { type AccountResult, authService, type ProfileChanges } from '#/services/auth/index.ts';
import { profileUpdated, toCardFields } from '#/services/state/profileUpdated.ts';

export const CHECKING_SESSION = 'Your sign-in is being checked, so nothing was saved. Please try again.';

/** Saves the given fields and, once the server has agreed, updates the user's cards in the loaded lists. Never rejects. */
export async function saveProfile(changes: ProfileChanges): Promise<AccountResult> {
  if (isCheckingSession()) return { success: false, error: CHECKING_SESSION };
  const result = await authService.updateProfile(changes);
  if (!result.success) return result;
  const { id, username, name } = result.user;
  profileUpdated.send({ ...toCardFields(result.user), id, username, name });
  return result;
}
