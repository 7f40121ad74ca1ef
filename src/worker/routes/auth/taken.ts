import { uniqueFailure } from '../../../server/data/connection.ts';
import type { RegistrationIdentity } from '../../../server/data/providers.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import { HttpError } from '../../router.ts';

export const handleTaken = (handle: string) => new HttpError(409, 'USERNAME_TAKEN', `The handle @${handle} is already taken on Kelumi.`);
export const emailTaken = (message: string) => new HttpError(409, 'EMAIL_TAKEN', message);
export const phoneTaken = (message: string) => new HttpError(409, 'PHONE_TAKEN', message);

export const registrationExpired = (reason: string) =>
  new HttpError(
    401,
    'INVALID_OAUTH_REGISTRATION',
    `Your registration through the sign-in provider ${reason}. Please choose the provider again.`,
  );

export const alreadyRegistered = ({ provider }: RegistrationIdentity) =>
  new HttpError(
    409,
    'ACCOUNT_ALREADY_REGISTERED',
    `This ${provider === 'apple' ? 'Apple' : 'Google'} account is already registered on Kelumi. Please sign in instead.`,
  );

/** Throws if another user has verified the address. One that was only typed is free. */
export async function requireFreeEmail(db: KelumiDatabase, email: string, message: string, userId?: string): Promise<void> {
  const owner = await db.findEmailOwner(email);
  if (owner && owner.id !== userId) throw emailTaken(message);
}

/** Awaits a write that may violate a unique key. On a violation, throws the entry of `errors` whose name appears in the key's name. */
export async function claim<T>(change: Promise<T>, errors: Record<string, HttpError>): Promise<T> {
  try {
    return await change;
  } catch (error) {
    const key = uniqueFailure(error) ?? '';
    throw Object.entries(errors).find(([name]) => key.includes(name))?.[1] ?? error;
  }
}
