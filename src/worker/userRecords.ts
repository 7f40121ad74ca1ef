import type { UserRow } from '../server/data/users.ts';
import { normalizeEmail } from '../server/emailAddress.ts';
import { bareHandle } from '../shared/handle.ts';
import { buildLegendBio, shownBio } from '../shared/legendBio.ts';
import { PROFILE_FIELD_LIST, type ProfileField, type ProfileValues, PUBLIC_FIELD_LIST } from '../shared/profileFields.ts';
import { type AuthUser, PUBLIC_USER_FIELDS, type PublicProfile } from '../shared/wire/auth.ts';
import type { RouteEnv } from './env.ts';
import { currentMediaUrl } from './media/ownMediaUrl.ts';

// A second name, for callers.
export { buildLegendBio as buildLegendBioFromInterests };

type MailSettings = Pick<RouteEnv, 'VITE_PLACEHOLDER_EMAIL_DOMAIN'>;

/** The part of a route's `Call` that a user's record depends on. */
interface RecordContext {
  env: MailSettings;
  origin: string;
}

/** Legacy accounts without an address have a placeholder in the deployment's own domain, which counts as no address. */
export function isPlaceholderEmail(email: string | null | undefined, env: MailSettings): boolean {
  const address = email?.trim().toLowerCase();
  const domain = env.VITE_PLACEHOLDER_EMAIL_DOMAIN?.trim().toLowerCase();
  return !address || (!!domain && address.endsWith(`@${domain}`));
}

/** Normalizes an address that was entered or comes from a provider. Returns null if it is malformed or a placeholder. */
export function readEmail(typed: string, env: MailSettings): string | null {
  const email = normalizeEmail(typed);
  return isPlaceholderEmail(email, env) ? null : email;
}

/** Parses a list column: a JSON array, or the comma-separated text that older clients sent. */
export function safeParseArray(text: string | null | undefined): string[] {
  if (!text) return [];
  try {
    const list = JSON.parse(text);
    return Array.isArray(list) ? list : [];
  } catch {
    return text
      .split(',')
      .map((piece) => piece.trim())
      .filter(Boolean);
  }
}

const CATEGORY_OF_TYPE = new Map([
  ['creator', 'Creator'],
  ['business', 'Business'],
]);

function readColumn({ column, kind, keepsEmpty, ...field }: ProfileField, user: UserRow, origin: string): unknown {
  const stored = user[column];
  if (kind === 'media') return currentMediaUrl(stored, origin) || null;
  if (kind === 'list') return safeParseArray(stored as string | null);
  if (kind === 'number') return typeof stored === 'number' ? stored : null;
  return (keepsEmpty ? stored : stored || null) ?? field.default ?? field.fallback ?? null;
}

/** Formats a user for auth responses. `isVerified` is always false here; routes that need it look up the badge and override it. */
export function formatAuthUser(user: UserRow, { env, origin }: RecordContext, callName = ''): AuthUser {
  const username = bareHandle(user.username);
  const hasEmail = !isPlaceholderEmail(user.email, env);
  const hasPhone = !!user.phone_number?.trim();
  const emailVerified = hasEmail && user.email_verified === 1;
  const phoneVerified = hasPhone && user.phone_verified === 1;
  const profile = Object.fromEntries(
    PROFILE_FIELD_LIST.map((field) => [field.name, readColumn(field, user, origin)]),
  ) as unknown as ProfileValues;
  return {
    ...profile,
    id: user.id,
    kelumiId: `KLU-${user.id.replace(/^usr_/, '').slice(0, 10).toUpperCase()}`,
    username,
    handle: `@${username}`,
    name: user.display_name,
    displayName: user.display_name,
    callName: callName || profile.callName || user.display_name,
    email: hasEmail ? user.email : null,
    hasEmail,
    emailVerified,
    phoneNumber: hasPhone ? user.phone_number : null,
    hasPhone,
    phoneVerified,
    subscriptionTier: user.subscription_tier || 'free',
    bio: shownBio(user.bio, profile.interests, profile.creatorInterests),
    category: profile.category || CATEGORY_OF_TYPE.get(user.account_type) || '',
    role: user.account_type === 'creator' ? 'creator' : 'user',
    isVerified: false,
    statusVibe: user.mood && !user.mood.startsWith('Feeling ') ? `Feeling ${user.mood}` : profile.statusVibe,
    onboardingStage: emailVerified || phoneVerified ? 'verified' : hasEmail || hasPhone ? 'contact_added' : 'initial_complete',
    onboardingStatus: user.onboarding_status,
    onboardingStep: user.onboarding_step,
    onboardingCompletedAt: user.onboarding_completed_at || null,
  };
}

const PUBLIC_FIELDS = [...PUBLIC_USER_FIELDS, ...PUBLIC_FIELD_LIST.map(({ name }) => name)];

export function formatPublicProfile(user: UserRow, context: RecordContext): PublicProfile {
  const record = formatAuthUser(user, context);
  return Object.fromEntries(PUBLIC_FIELDS.map((field) => [field, record[field]])) as unknown as PublicProfile;
}
