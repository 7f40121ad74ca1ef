/*
 * Changes a signed-in member's e-mail address, phone number and password. Both handlers load the
 * account first, then check the input, and write last, so a refused field leaves the row
 * untouched. The user row from the start is passed on to the write, which is how a concurrent
 * password change is noticed. Both end in the same password step when a new password is given.
 */
import type { ContactUpdates, UserRow } from '../../../server/data/users.ts';
import { normalizePhoneNumber } from '../../../shared/phone.ts';
import { boundedText, readFields } from '../../fieldLimits.ts';
import { hashPassword, requireCurrentPassword, wrongPassword } from '../../passwords.ts';
import { type Call, HttpError } from '../../router.ts';
import { formatAuthUser, readEmail } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { closeEndedSockets } from '../messages/events.ts';
import { requireAccount } from './caller.ts';
import { changeContact } from './contactChange.ts';
import { firstText, present } from './fields.ts';
import { claim, phoneTaken, requireFreeEmail } from './taken.ts';

/**
 * A new password with any contact updates that must be stored in the same write.
 */
interface PasswordChange extends ContactUpdates {
  newPassword: string;
  currentPassword: string;
}

/**
 * Stores a new password together with any contact updates, and ends the account's other sessions. Fails if the password was
 * changed concurrently.
 */
async function changePassword(call: Call, user: UserRow, sessionId: string, change: PasswordChange): Promise<UserRow> {
  // What remains after taking out the two passwords is the contact part; neither may reach the
  // write as a column.
  const { newPassword, currentPassword, ...contact } = change;
  await requireCurrentPassword(call, user, currentPassword);
  // Hashing takes time, so the password can change after the check above. The write compares with
  // the row read earlier and returns nothing if it is outdated. The session id names the one
  // session to keep.
  const updated = await call.db.updateUserPassword(user, await hashPassword(newPassword, call.env), contact, sessionId);
  if (!updated) throw wrongPassword();
  // Runs after the write, when the other sessions have already ended.
  await closeEndedSockets(call, user.id);
  return updated;
}

export async function updateContact(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const { user, sessionId } = await requireAccount(call, 'Authentication required to update contact info.');
  const body = await readFields(request);

  // Stays empty for fields that were not sent or are blank, so those keep their stored values.
  const contact: ContactUpdates = {};
  const typedEmail = firstText(body, 'email');
  if (typedEmail) {
    const email = readEmail(typedEmail, env);
    if (!email) throw new HttpError(422, 'VALIDATION_FAILED', 'Please enter a valid email address.');
    // The member's own id is passed so that sending the current address again is no conflict.
    await requireFreeEmail(db, email, 'This email address is already linked to another Kelumi account.', user.id);
    contact.email = email;
  }
  const phone = boundedText(present(body, 'phone_number', 'phoneNumber', 'phone')).trim();
  if (phone) {
    contact.phone_number = normalizePhoneNumber(phone);
    if (!contact.phone_number) throw new HttpError(422, 'VALIDATION_FAILED', 'Please enter a valid phone number.');
  }
  const newPassword = boundedText(body.password);
  // Blanks alone count as no password, but the length is measured untrimmed: two letters with two
  // spaces on each side make six and pass.
  const withPassword = newPassword.trim() !== '';
  if (withPassword && newPassword.length < 6) throw new HttpError(422, 'VALIDATION_FAILED', 'Password must be at least 6 characters.');

  const currentPassword = boundedText(body.currentPassword);
  // Still a pending promise here. A phone number is not checked beforehand, so a duplicate shows
  // up in this write, and claim turns it into the error for a taken number.
  const change = withPassword
    ? changePassword(call, user, sessionId, { ...contact, newPassword, currentPassword })
    : changeContact(call, user, contact, currentPassword);
  const updated = await claim(change, { phone: phoneTaken('This phone number is already linked to another Kelumi account.') });
  return successResponse({ user: formatAuthUser(updated, call) });
}

export async function updatePassword(call: Call): Promise<Response> {
  const { user, sessionId } = await requireAccount(call, 'Authentication required to update password.');
  const body = await readFields(call.request);
  // newPassword wins, and password is read only when it is empty. Unlike on /contact, the minimum
  // is eight and an empty value is an error.
  const newPassword = boundedText(body.newPassword) || boundedText(body.password);
  if (newPassword.length < 8) throw new HttpError(422, 'VALIDATION_FAILED', 'Password must be at least 8 characters long.');
  await changePassword(call, user, sessionId, { newPassword, currentPassword: boundedText(body.currentPassword) });
  return successResponse({ updated: true, message: 'Password updated successfully.' });
}
