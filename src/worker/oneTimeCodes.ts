import { sha256Hex } from '../server/crypto.ts';
import { type Call, HttpError } from './router.ts';

export const CODE_TTL_MS = 10 * 60 * 1000;

export function newCode(): string {
  const [random = 0] = crypto.getRandomValues(new Uint32Array(1));
  return String(100_000 + (random % 900_000));
}

export const isCode = (text: string): boolean => /^\d{6}$/.test(text);

/** The stored hash of a code, bound to its user, channel and target. */
export function hashOtpCode(userId: string, channel: string, code: string, target: string, prefix = 'kelumi_otp_v1_'): Promise<string> {
  return sha256Hex(`${prefix}${userId}_${channel}_${target}_${code.trim()}`);
}

/** Counts a guess at the mailed codes of `target` before it is compared with them, so that parallel guesses count too. */
export async function countGuess({ db, env }: Call, target: string) {
  const guess = await db.countGuess(env.CLIENT_ADDRESS ?? '', target);
  if (!guess) throw new HttpError(429, 'TOO_MANY_GUESSES', 'Too many wrong codes. Please try again in an hour.');
  return guess;
}
