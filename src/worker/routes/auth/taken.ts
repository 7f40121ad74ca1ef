import { uniqueFailure } from '../../../server/data/connection.ts';
import { HttpError } from '../../router.ts';

export const handleTaken = (handle: string) => new HttpError(409, 'USERNAME_TAKEN', `The handle @${handle} is already taken on Kelumi.`);
export const emailTaken = (message: string) => new HttpError(409, 'EMAIL_TAKEN', message);
export const phoneTaken = (message: string) => new HttpError(409, 'PHONE_TAKEN', message);

/**
 * Waits for a change that claims something unique. When somebody else holds it, the refusal whose name the unique key
 * contains is thrown.
 */
export async function claim<T>(change: Promise<T>, refusals: Record<string, HttpError>): Promise<T> {
  try {
    return await change;
  } catch (error) {
    const key = uniqueFailure(error) ?? '';
    throw Object.entries(refusals).find(([name]) => key.includes(name))?.[1] ?? error;
  }
}
