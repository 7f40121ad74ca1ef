import type { UserRow } from '../server/data/users.ts';
import { buildLegendBio, isOldMoodBio } from '../shared/legendBio.ts';
import { type AuthUser, PUBLIC_PROFILE_FIELDS, type PublicProfile } from '../shared/wire/auth.ts';
import type { WorkerEnv } from './env.ts';

export { buildLegendBio as buildLegendBioFromInterests };

type MailSettings = Pick<WorkerEnv, 'PLACEHOLDER_EMAIL_DOMAIN'>;

/** Characters that mailers use to separate or wrap addresses: "ada@mail.test,1" is a different string but reaches the same mailbox. */
const ADDRESS_DELIMITERS = /[\s\p{Cc}<>()[\]\\,;:"]/u;

/** Whether a trimmed, lower-cased string looks like an e-mail address. Mail servers accept at most 254 characters. */
export function isEmailForm(email: string): boolean {
  const [local, domain = '', ...more] = email.length > 254 || ADDRESS_DELIMITERS.test(email) ? [] : email.split('@');
  return !!local && more.length === 0 && domain.slice(1, -1).includes('.');
}

/** Legacy accounts without an address have a placeholder in the deployment's own domain, which counts as no address. */
export function isPlaceholderEmail(email: string | null | undefined, env: MailSettings): boolean {
  const address = email?.trim().toLowerCase();
  const domain = env.PLACEHOLDER_EMAIL_DOMAIN?.trim().toLowerCase();
  return !address || (!!domain && address.endsWith(`@${domain}`));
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

function statusVibe(mood: string | null): string {
  if (!mood) return 'Just joined...';
  return mood.startsWith('Feeling ') ? mood : `Feeling ${mood}`;
}

/** Formats a user for auth responses. `isVerified` is always false here; routes that need it look up the badge and override it. */
export function formatAuthUser(user: UserRow, env: MailSettings, callName = ''): AuthUser {
  const username = user.username.replace(/^@/, '');
  const hasEmail = !isPlaceholderEmail(user.email, env);
  const hasPhone = !!user.phone_number?.trim();
  const emailVerified = hasEmail && user.email_verified === 1;
  const phoneVerified = hasPhone && user.phone_verified === 1;
  const bio = user.bio?.trim() ?? '';
  const interests = safeParseArray(user.interests);
  const creatorInterests = safeParseArray(user.creator_interests);
  return {
    id: user.id,
    kelumiId: `KLU-${user.id.replace(/^usr_/, '').slice(0, 10).toUpperCase()}`,
    username,
    handle: `@${username}`,
    name: user.display_name,
    displayName: user.display_name,
    callName: callName || user.first_name || user.display_name,
    email: hasEmail ? user.email : null,
    hasEmail,
    emailVerified,
    phoneNumber: hasPhone ? user.phone_number : null,
    hasPhone,
    phoneVerified,
    avatar: user.avatar_url || null,
    bannerUrl: user.banner_url || null,
    videoAvatarUrl: user.video_avatar_url || null,
    headerVideoUrl: user.header_video_url || null,
    audioIntroUrl: user.audio_intro_url || null,
    audioIntroDuration: typeof user.audio_intro_duration === 'number' ? user.audio_intro_duration : null,
    themePreset: user.theme_preset || 'default',
    buttonStyle: user.button_style || 'solid',
    subscriptionTier: user.subscription_tier || 'free',
    bio: !bio || isOldMoodBio(bio) ? buildLegendBio(interests, creatorInterests) : bio,
    location: user.location || 'Lagos, Nigeria',
    website: user.website || null,
    birthDate: user.birth_date || null,
    gender: user.gender || null,
    handedness: user.handedness || 'right',
    category: user.category || CATEGORY_OF_TYPE.get(user.account_type) || '',
    accountType: user.account_type || 'personal',
    role: user.account_type === 'creator' ? 'creator' : 'user',
    isVerified: false,
    statusVibe: statusVibe(user.mood),
    onboardingStage: emailVerified || phoneVerified ? 'verified' : hasEmail || hasPhone ? 'contact_added' : 'initial_complete',
    onboardingStatus: user.onboarding_status,
    onboardingStep: user.onboarding_step,
    onboardingCompletedAt: user.onboarding_completed_at || null,
    interests,
    futureDirection: safeParseArray(user.future_direction),
    creatorInterests,
  };
}

export function formatPublicProfile(user: UserRow): PublicProfile {
  const record = formatAuthUser(user, {});
  return Object.fromEntries(PUBLIC_PROFILE_FIELDS.map((field) => [field, record[field]])) as PublicProfile;
}
