import type { Claims } from '../../server/crypto.ts';
import type { ProviderName } from '../../server/data/providers.ts';
import { asText } from '../../server/values.ts';
import type { Settings } from '../env.ts';
import { isEmailForm, isPlaceholderEmail } from '../userRecords.ts';

/** Who a provider says is signing in. */
export interface VerifiedProviderIdentity {
  provider: ProviderName;
  subject: string;
  email: string | null;
  /** The provider vouches for the address. */
  emailVerified: boolean;
  /** The address relays to one that Apple keeps hidden. */
  isPrivateRelay: boolean;
  displayName: string | null;
  firstName: string | null;
  lastName: string | null;
  avatarUrl: string | null;
}

export const textOrNull = (value: unknown): string | null => asText(value).trim() || null;

/** A person's name. It travels with every post, and Apple's comes from the browser, so its length is bounded. */
export const nameOrNull = (value: unknown): string | null => textOrNull(value)?.slice(0, 80).trim() || null;

export const joinNames = (...names: (string | null)[]): string | null => nameOrNull(names.filter(Boolean).join(' '));

/** A full name's first word and the rest. */
export function splitFullName(name: string | null): [first: string | null, rest: string | null] {
  const [first = '', ...others] = (name ?? '').trim().split(/\s+/);
  return [first || null, joinNames(...others)];
}

/** Providers send truth as a boolean, a number or a text. */
export function parseBoolClaim(value: unknown): boolean {
  return value === true || value === 1 || (typeof value === 'string' && ['true', '1'].includes(value.trim().toLowerCase()));
}

/** The token's address, unless it is none or one of the deployment's own placeholders. */
export function emailClaim(claims: Claims, env: Settings): string | null {
  const email = asText(claims.email).trim().toLowerCase();
  return isEmailForm(email) && !isPlaceholderEmail(email, env) ? email : null;
}
