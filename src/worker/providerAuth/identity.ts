import type { Claims } from '../../server/crypto.ts';
import type { ProviderName, RegistrationIdentity } from '../../server/data/providers.ts';
import { asText } from '../../server/values.ts';
import type { Settings } from '../env.ts';
import { readEmail } from '../userRecords.ts';

/** The user's identity according to a verified provider token. */
export interface VerifiedProviderIdentity {
  provider: ProviderName;
  subject: string;
  email: string | null;
  /** The provider has verified the address. */
  emailVerified: boolean;
  /** The address is an Apple relay that hides the real one. */
  isPrivateRelay: boolean;
  displayName: string | null;
  firstName: string | null;
  lastName: string | null;
  avatarUrl: string | null;
}

/** The database classes name these fields after their columns. */
export const toStored = ({ subject, email, displayName, ...others }: VerifiedProviderIdentity): RegistrationIdentity => ({
  ...others,
  providerSubject: subject,
  providerEmail: email,
  profileName: displayName,
});

export const fromStored = ({ providerSubject, providerEmail, profileName, ...others }: RegistrationIdentity): VerifiedProviderIdentity => ({
  ...others,
  subject: providerSubject,
  email: providerEmail,
  displayName: profileName,
});

export const textOrNull = (value: unknown): string | null => asText(value).trim() || null;

/** A name cut to 80 characters: it is sent with every post, and Apple's comes unsigned from the browser. */
export const nameOrNull = (value: unknown): string | null => textOrNull(value)?.slice(0, 80).trim() || null;

export const joinNames = (...names: (string | null)[]): string | null => nameOrNull(names.filter(Boolean).join(' '));

export function splitFullName(name: string | null): [first: string | null, rest: string | null] {
  const [first = '', ...others] = (name ?? '').trim().split(/\s+/);
  return [first || null, joinNames(...others)];
}

/** Providers send booleans as booleans, numbers or strings. */
export function parseBoolClaim(value: unknown): boolean {
  return value === true || value === 1 || (typeof value === 'string' && ['true', '1'].includes(value.trim().toLowerCase()));
}

/** The token's e-mail address, or null if it is missing, malformed or a placeholder. */
export const emailClaim = (claims: Claims, env: Settings): string | null => readEmail(asText(claims.email), env);
