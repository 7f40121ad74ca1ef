import { buildLegendBio, isOldMoodBio } from '#/shared/legendBio.ts';
import { LOGO_URL } from '#/shared/logo.ts';
import type { AuthUser } from '#/shared/wire/auth.ts';

export { buildLegendBio };

const DEFAULT_BIO = 'A legend has arrived';
const placeholderDomain = (import.meta.env.VITE_PLACEHOLDER_EMAIL_DOMAIN ?? '').trim().toLowerCase();

type Details = Pick<
  AuthUser,
  | 'callName'
  | 'email'
  | 'hasEmail'
  | 'emailVerified'
  | 'phoneNumber'
  | 'hasPhone'
  | 'phoneVerified'
  | 'bannerUrl'
  | 'videoAvatarUrl'
  | 'headerVideoUrl'
  | 'audioIntroUrl'
  | 'audioIntroDuration'
  | 'themePreset'
  | 'buttonStyle'
  | 'subscriptionTier'
  | 'website'
  | 'birthDate'
  | 'gender'
  | 'onboardingStage'
>;

/** An account that has signed in on this device. */
export interface StoredAccount extends Partial<Details> {
  id: string;
  name: string;
  /** Starts with "@". */
  username: string;
  avatar: string;
  category: string;
  location: string;
  bio: string;
  statusVibe: string;
  postsCount: number;
  followersCount: string;
  followingCount: string;
  hasActiveStatus: boolean;
  isVerified: boolean;
  isRealUser: boolean;
  pinnedPostId?: string | null;
  isProPreviewEnabled?: boolean;
}

export const bareHandle = (username: string | null | undefined): string => (username ?? '').replace(/^@/, '');

function realEmail(email: string | null | undefined): string | null {
  const isPlaceholder = placeholderDomain !== '' && email?.toLowerCase().endsWith(`@${placeholderDomain}`);
  return (!isPlaceholder && email) || null;
}

/** Fills in display fallbacks and prefixes the username with "@". */
export function normalizeUser(record: Partial<AuthUser> & Pick<AuthUser, 'id'>): AuthUser {
  const handle = bareHandle(record.handle || record.username);
  const email = realEmail(record.email);
  const hasEmail = record.hasEmail ?? email !== null;
  const phoneNumber = record.phoneNumber || null;
  const hasPhone = record.hasPhone ?? phoneNumber !== null;
  const bio = record.bio?.trim() ?? '';
  return {
    ...(record as AuthUser),
    username: `@${handle}`,
    handle: `@${handle}`,
    name: record.name || record.displayName || handle,
    callName: record.callName || record.name || handle,
    email,
    hasEmail,
    emailVerified: hasEmail && record.emailVerified === true,
    phoneNumber,
    hasPhone,
    phoneVerified: hasPhone && record.phoneVerified === true,
    bio: !bio || isOldMoodBio(bio) ? buildLegendBio(record.interests, record.creatorInterests) : bio,
  };
}

export function toStoredAccount(record: AuthUser): StoredAccount {
  const user = normalizeUser(record);
  return {
    id: user.id,
    name: user.name,
    username: user.username,
    callName: user.callName,
    email: user.email,
    hasEmail: user.hasEmail,
    emailVerified: user.emailVerified,
    phoneNumber: user.phoneNumber,
    hasPhone: user.hasPhone,
    phoneVerified: user.phoneVerified,
    avatar: user.avatar || LOGO_URL,
    bannerUrl: user.bannerUrl || null,
    videoAvatarUrl: user.videoAvatarUrl || null,
    headerVideoUrl: user.headerVideoUrl || null,
    audioIntroUrl: user.audioIntroUrl || null,
    audioIntroDuration: user.audioIntroDuration || null,
    themePreset: user.themePreset || 'default',
    buttonStyle: user.buttonStyle || 'solid',
    subscriptionTier: user.subscriptionTier || 'free',
    bio: user.bio || DEFAULT_BIO,
    category: user.category || '',
    location: user.location || 'Lagos, Nigeria',
    website: user.website || null,
    birthDate: user.birthDate || null,
    gender: user.gender || null,
    postsCount: 0,
    followersCount: '0',
    followingCount: '0',
    hasActiveStatus: false,
    statusVibe: user.statusVibe || 'Just joined...',
    onboardingStage: user.onboardingStage || 'initial_complete',
    isVerified: user.isVerified || false,
    isRealUser: true,
  };
}

/** Rebuilds a user from a stored account when the server is unreachable. Contact details are left out. */
export function fromStoredAccount(account: StoredAccount): AuthUser {
  const { id, username, name, callName, avatar, bannerUrl, bio, location, website } = account;
  const { birthDate, gender, category, isVerified, statusVibe, onboardingStage } = account;
  return normalizeUser({
    ...{ id, username, name, callName: callName || name, avatar, bannerUrl, bio, location, website },
    ...{ birthDate, gender, category, isVerified, statusVibe, onboardingStage },
    role: category === 'Creator' ? 'creator' : 'user',
  });
}

/** Whether the bio is empty or generated, and may therefore be replaced. */
export const isUnwrittenBio = (bio: string | null | undefined): boolean =>
  /^(|KELUMI Creator|A (.+ )?legend has arrived)$/.test(bio?.trim() ?? '');
