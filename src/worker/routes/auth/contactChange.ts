import type { ContactUpdates, UserRow } from '../../../server/data/users.ts';
import { requireCurrentPassword, wrongPassword } from '../../passwords.ts';
import type { Call } from '../../router.ts';
import { isPlaceholderEmail } from '../../userRecords.ts';

/**
 * Stores an unverified e-mail address or phone number. A verified address is how the owner resets the password, so
 * replacing it needs the same proof as changing the password.
 */
export async function changeContact({ db, env }: Call, user: UserRow, contact: ContactUpdates, currentPassword: string): Promise<UserRow> {
  const hasVerifiedEmail = user.email_verified === 1 && !isPlaceholderEmail(user.email, env);
  if (hasVerifiedEmail && contact.email !== undefined && contact.email !== user.email)
    await requireCurrentPassword(user, currentPassword, env);
  const updated = await db.updateUserContact(user.id, contact, user);
  if (!updated) throw wrongPassword('Please enter your current password.');
  return updated;
}
