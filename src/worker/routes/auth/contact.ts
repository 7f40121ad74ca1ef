import type { ContactUpdates } from '../../../server/data/users.ts';
import { normalizePhoneNumber } from '../../../shared/phone.ts';
import { boundedText, readFields } from '../../fieldLimits.ts';
import { changePassword } from '../../passwords.ts';
import { type Call, HttpError } from '../../router.ts';
import { formatAuthUser, isEmailForm, isPlaceholderEmail } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { requireAccount } from './caller.ts';
import { changeContact } from './contactChange.ts';
import { firstText, present } from './fields.ts';
import { claim, emailTaken, phoneTaken } from './taken.ts';

export async function updateContact(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const { user } = await requireAccount(call, 'Authentication required to update contact info.');
  const body = await readFields(request);

  const contact: ContactUpdates = {};
  const email = firstText(body, 'email').toLowerCase();
  if (email) {
    if (!isEmailForm(email) || isPlaceholderEmail(email, env))
      throw new HttpError(422, 'VALIDATION_FAILED', 'Please enter a valid email address.');
    contact.email = email;
  }
  const phone = boundedText(present(body, 'phone_number', 'phoneNumber', 'phone')).trim();
  if (phone) {
    contact.phone_number = normalizePhoneNumber(phone);
    if (!contact.phone_number) throw new HttpError(422, 'VALIDATION_FAILED', 'Please enter a valid phone number.');
  }
  const newPassword = boundedText(body.password);
  const withPassword = newPassword.trim() !== '';
  if (withPassword && newPassword.length < 6) throw new HttpError(422, 'VALIDATION_FAILED', 'Password must be at least 6 characters.');

  const currentPassword = boundedText(body.currentPassword);
  const change = withPassword
    ? changePassword(db, user, { ...contact, newPassword, currentPassword }, env)
    : changeContact(call, user, contact, currentPassword);
  const updated = await claim(change, {
    email: emailTaken('This email address is already linked to another Kelumi account.'),
    phone: phoneTaken('This phone number is already linked to another Kelumi account.'),
  });
  return successResponse({ user: formatAuthUser(updated, env) });
}

export async function updatePassword(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const { user } = await requireAccount(call, 'Authentication required to update password.');
  const body = await readFields(request);
  const newPassword = boundedText(body.newPassword) || boundedText(body.password);
  if (newPassword.length < 8) throw new HttpError(422, 'VALIDATION_FAILED', 'Password must be at least 8 characters long.');
  await changePassword(db, user, { newPassword, currentPassword: boundedText(body.currentPassword) }, env);
  return successResponse({ updated: true, message: 'Password updated successfully.' });
}
