import { constantTimeEqual, sha256Hex, slowHash, verifySlowHash } from '../server/crypto.ts';
import type { ContactUpdates, UserRow } from '../server/data/users.ts';
import type { KelumiDatabase } from '../server/db.ts';
import type { WorkerEnv } from './env.ts';
import { HttpError } from './router.ts';

type PasswordSettings = Pick<WorkerEnv, 'LEGACY_PASSWORD_PREFIX'>;

/** No password has this hash. Checking against it costs what a real check costs. */
const NOBODYS_HASH = `pbkdf2:100000:${'0'.repeat(32)}:${'0'.repeat(64)}`;

const NEW_ACCOUNT_MS = 24 * 60 * 60 * 1000;

export const hashPassword = slowHash;

/** Takes equally long for a wrong password, an account without one and a person who does not exist. */
export async function verifyPassword(password: string, stored: string | null | undefined, env: PasswordSettings): Promise<boolean> {
  if (stored?.startsWith('pbkdf2:')) return verifySlowHash(password, stored);
  await verifySlowHash(password, NOBODYS_HASH);
  // Old accounts keep a plain SHA-256 under the deployment's own prefix.
  const prefix = env.LEGACY_PASSWORD_PREFIX;
  if (!prefix || !stored || !/^[0-9a-f]{64}$/i.test(stored)) return false;
  return constantTimeEqual(await sha256Hex(prefix + password), stored.toLowerCase());
}

const wrongPassword = (message = 'Your current password is not correct.') => new HttpError(403, 'INVALID_CURRENT_PASSWORD', message);

interface PasswordChange extends ContactUpdates {
  newPassword: string;
  currentPassword: string;
}

/**
 * Stores a new password, with the contact data that came along. A session alone is no proof: the current password must be
 * right. It may be left out where there is none yet, and on the account's first day.
 */
export async function changePassword(db: KelumiDatabase, user: UserRow, change: PasswordChange, env: PasswordSettings): Promise<UserRow> {
  const { newPassword, currentPassword, ...contact } = change;
  if (currentPassword) {
    if (!(await verifyPassword(currentPassword, user.password_hash, env))) throw wrongPassword();
  } else if (user.password_hash && Date.now() - user.created_at >= NEW_ACCOUNT_MS) {
    throw wrongPassword('Please enter your current password.');
  }
  const updated = await db.updateUserPassword(user, await hashPassword(newPassword), contact);
  if (!updated) throw wrongPassword();
  return updated;
}
