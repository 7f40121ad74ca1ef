import { bareHandle } from '#/shared/handle.ts';
import { buildLegendBio, shownBio } from '#/shared/legendBio.ts';
import { LOGO_URL } from '#/shared/logo.ts';
import type { AuthUser } from '#/shared/wire/auth.ts';

export { buildLegendBio };

const placeholderDomain = (import.meta.env.VITE_PLACEHOLDER_EMAIL_DOMAIN ?? '').trim().toLowerCase();

/** An account that has signed in on this device: its user as last received, and what only the device knows. */
export interface StoredAccount extends Partial<AuthUser> {
  id: string;
  name: string;
  username: string;
  avatar: string;
  category: string;
  location: string;
  bio: string;
  statusVibe: string;
  postsCount: number;
  followersCount: string;
  followingCount: string;
  isVerified: boolean;
  isRealUser: boolean;
  pinnedPostId?: string | null;
}

function realEmail(email: string | null | undefined): string | null {
  const isPlaceholder = placeholderDomain !== '' && email?.toLowerCase().endsWith(`@${placeholderDomain}`);
  return (!isPlaceholder && email) || null;
}

/** Fills in display fallbacks. */
export function normalizeUser(record: Partial<AuthUser> & Pick<AuthUser, 'id'>): AuthUser {
  const handle = bareHandle(record.handle || record.username);
  const email = realEmail(record.email);
  const hasEmail = record.hasEmail ?? email !== null;
  const phoneNumber = record.phoneNumber || null;
  const hasPhone = record.hasPhone ?? phoneNumber !== null;
  return {
    ...(record as AuthUser),
    username: handle,
    handle: `@${handle}`,
    name: record.name || record.displayName || handle,
    callName: record.callName || record.name || handle,
    email,
    hasEmail,
    emailVerified: hasEmail && record.emailVerified === true,
    phoneNumber,
    hasPhone,
    phoneVerified: hasPhone && record.phoneVerified === true,
    bio: shownBio(record.bio, record.interests, record.creatorInterests),
  };
}

export function toStoredAccount(record: AuthUser): StoredAccount {
  const user = normalizeUser(record);
  return { ...user, avatar: user.avatar || LOGO_URL, postsCount: 0, followersCount: '0', followingCount: '0', isRealUser: true };
}

/** Rebuilds a user from a stored account when the server is unreachable. Contact details are left out. */
export const fromStoredAccount = (account: StoredAccount): AuthUser =>
  normalizeUser({ ...account, email: null, hasEmail: false, phoneNumber: null, hasPhone: false });

/** Whether the bio is missing or generated, and may therefore be replaced. One that was cleared stays empty. */
export const isUnwrittenBio = (bio: string | null | undefined): boolean =>
  typeof bio !== 'string' || /^(KELUMI Creator|A (.+ )?legend has arrived)$/.test(bio.trim());
