import { constantTimeEqual, sha256Hex, slowHash, verifySlowHash } from '../server/crypto.ts';
import type { UserRow } from '../server/data/users.ts';
import { normalizeEmail } from '../server/emailAddress.ts';
import { plainHandle } from '../shared/handle.ts';
import { normalizePhoneNumber } from '../shared/phone.ts';
import type { WorkerEnv } from './env.ts';
import { queueHash } from './hashQueue.ts';
import { type Call, HttpError } from './router.ts';

type PasswordSettings = Pick<WorkerEnv, 'LEGACY_PASSWORD_PREFIX' | 'CLIENT_ADDRESS'>;

/** Matches no password, but takes as long to check as a real hash. */
const DUMMY_HASH = `pbkdf2:100000:${'0'.repeat(32)}:${'0'.repeat(64)}`;

export const hashPassword = (password: string, { CLIENT_ADDRESS = '' }: PasswordSettings = {}): Promise<string> =>
  queueHash(CLIENT_ADDRESS, () => slowHash(password));

/** Takes equally long for a wrong password, an account without one and an unknown user, so timing reveals no accounts. */
export async function verifyPassword(password: string, stored: string | null | undefined, env: PasswordSettings): Promise<boolean> {
  const client = env.CLIENT_ADDRESS ?? '';
  if (stored?.startsWith('pbkdf2:')) return queueHash(client, () => verifySlowHash(password, stored));
  await queueHash(client, () => verifySlowHash(password, DUMMY_HASH));
  // Legacy accounts store an unsalted SHA-256 of the deployment's prefix and the password.
  const prefix = env.LEGACY_PASSWORD_PREFIX;
  if (!prefix || !stored || !/^[0-9a-f]{64}$/i.test(stored)) return false;
  return constantTimeEqual(await sha256Hex(prefix + password), stored.toLowerCase());
}

/**
 * What a client's wrong passwords are counted under: the account for its handle or id, and for anything else the name itself,
 * however it is spelled. If an e-mail address counted under its account, the limit would reveal whose it is.
 */
function countedName(identifier: string, user?: UserRow): string {
  const name = plainHandle(identifier);
  if (user && [user.id, user.username].some((known) => known.toLowerCase() === name)) return user.id;
  return normalizeEmail(identifier) ?? (normalizePhoneNumber(identifier) || name);
}

/** Returns the user whose password this is, of those with this login name. Throws a 429 if the client has guessed wrong too often. */
export async function findByPassword(
  { db, env }: Pick<Call, 'db' | 'env'>,
  identifier: string,
  password: string,
  users: UserRow[],
): Promise<UserRow | undefined> {
  // A new password starts a new count, so that a reset lets its owner in. Not for an address that accounts share: a stranger among
  // them could change his own password to guess on at theirs.
  const passwordHash = users.length === 1 && users[0]?.password_hash;
  // Hashed, because people also type passwords into the wrong field.
  const name = await sha256Hex(`${countedName(identifier, users[0])} ${passwordHash || ''}`);
  // Counted before the check, so that parallel guesses count too, and apart from the client's guesses at mailed codes.
  const guess = await db.countGuess(`${env.CLIENT_ADDRESS ?? ''} ${name}`, 'password');
  if (!guess) throw new HttpError(429, 'TOO_MANY_GUESSES', 'Too many wrong passwords. Please try again in an hour.');
  for (const user of users.length > 0 ? users : [undefined]) {
    if (!(await verifyPassword(password, user?.password_hash, env))) continue;
    await db.forgetGuess(guess).run();
    return user;
  }
  return undefined;
}

export const wrongPassword = (message = 'Your current password is not correct.') => new HttpError(403, 'INVALID_CURRENT_PASSWORD', message);

const NEW_ACCOUNT_MS = 60 * 60 * 1000;

/** False in an account's first hour, when its password was just chosen, and for accounts without one. */
export const needsCurrentPassword = (user: UserRow): boolean => !!user.password_hash && Date.now() - user.created_at >= NEW_ACCOUNT_MS;

/** Guards changes that could hand the account to the holder of a stolen session. A password that is sent is always checked. */
export async function requireCurrentPassword(call: Pick<Call, 'db' | 'env'>, user: UserRow, currentPassword: string): Promise<void> {
  if (currentPassword) {
    if (!(await findByPassword(call, user.id, currentPassword, [user]))) throw wrongPassword();
  } else if (needsCurrentPassword(user)) {
    throw wrongPassword('Please enter your current password.');
  }
}
