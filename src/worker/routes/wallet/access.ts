import { type Call, HttpError } from '../../router.ts';

/** The secret that signs wallet tokens. Unlike the session secret, it is not trimmed and has no development fallback. */
export function tokenSecret({ env }: Pick<Call, 'env'>): string {
  if (!env.JWT_SECRET) throw new HttpError(500, 'SERVER_CONFIGURATION_ERROR', 'Wallet authorization is not configured on the server.');
  return env.JWT_SECRET;
}
