import type { ContactUpdates, UserRow } from '../../../server/data/users.ts';
import { requireCurrentPassword, wrongPassword } from '../../passwords.ts';
import type { Call } from '../../router.ts';
import { isPlaceholderEmail } from '../../userRecords.ts';

/**
 * Stores an unverified e-mail address or phone number. A verified address is how the owner resets the password, so
 * replacing it needs the same proof as changing the password.
 */
export async function changeContact(call: Call, user: UserRow, contact: ContactUpdates, currentPassword: string): Promise<UserRow> {
  const hasVerifiedEmail = user.email_verified === 1 && !isPlaceholderEmail(user.email, call.env);
  if (hasVerifiedEmail && contact.email !== undefined && contact.email !== user.email)
    await requireCurrentPassword(call, user, currentPassword);
  const updated = await call.db.updateUserContact(user.id, contact, user);
  if (!updated) throw wrongPassword('Please enter your current password.');
  return updated;
}
