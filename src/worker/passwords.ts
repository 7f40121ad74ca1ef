import { constantTimeEqual, sha256Hex, slowHash, verifySlowHash } from '../server/crypto.ts';
import type { UserRow } from '../server/data/users.ts';
import type { WorkerEnv } from './env.ts';
import { queuePasswordHash } from './hashQueue.ts';
import { HttpError } from './router.ts';

type PasswordSettings = Pick<WorkerEnv, 'LEGACY_PASSWORD_PREFIX' | 'CLIENT_ADDRESS'>;

/** Matches no password, but takes as long to check as a real hash. */
const DUMMY_HASH = `pbkdf2:100000:${'0'.repeat(32)}:${'0'.repeat(64)}`;

export const hashPassword = (password: string, { CLIENT_ADDRESS = '' }: PasswordSettings = {}): Promise<string> =>
  queuePasswordHash(CLIENT_ADDRESS, () => slowHash(password));

/** Takes equally long for a wrong password, an account without one and an unknown user, so timing reveals no accounts. */
export async function verifyPassword(password: string, stored: string | null | undefined, env: PasswordSettings): Promise<boolean> {
  const client = env.CLIENT_ADDRESS ?? '';
  if (stored?.startsWith('pbkdf2:')) return queuePasswordHash(client, () => verifySlowHash(password, stored));
  await queuePasswordHash(client, () => verifySlowHash(password, DUMMY_HASH));
  // Legacy accounts store an unsalted SHA-256 of the deployment's prefix and the password.
  const prefix = env.LEGACY_PASSWORD_PREFIX;
  if (!prefix || !stored || !/^[0-9a-f]{64}$/i.test(stored)) return false;
  return constantTimeEqual(await sha256Hex(prefix + password), stored.toLowerCase());
}

export const wrongPassword = (message = 'Your current password is not correct.') => new HttpError(403, 'INVALID_CURRENT_PASSWORD', message);

/** Provider sign-ups have no password until they set one. */
export const needsCurrentPassword = (user: UserRow): boolean => !!user.password_hash;

/** Guards changes that could hand the account to the holder of a stolen session. A password that is sent is always checked. */
export async function requireCurrentPassword(user: UserRow, currentPassword: string, env: PasswordSettings): Promise<void> {
  if (currentPassword) {
    if (!(await verifyPassword(currentPassword, user.password_hash, env))) throw wrongPassword();
  } else if (needsCurrentPassword(user)) {
    throw wrongPassword('Please enter your current password.');
  }
}
