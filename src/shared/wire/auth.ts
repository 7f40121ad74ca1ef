// Wire types for users: the private account record and the public profile.

export interface AuthUser {
  id: string;
  /** "KLU-" and ten characters of the id, short enough to read aloud. */
  kelumiId: string;
  username: string;
  /** The username with "@". */
  handle: string;
  name: string;
  displayName: string;
  callName: string;
  email: string | null;
  hasEmail: boolean;
  emailVerified: boolean;
  phoneNumber: string | null;
  hasPhone: boolean;
  phoneVerified: boolean;
  avatar: string | null;
  bannerUrl: string | null;
  videoAvatarUrl: string | null;
  headerVideoUrl: string | null;
  audioIntroUrl: string | null;
  audioIntroDuration: number | null;
  themePreset: string;
  buttonStyle: string;
  subscriptionTier: string;
  bio: string;
  location: string;
  website: string | null;
  /** YYYY-MM-DD */
  birthDate: string | null;
  gender: string | null;
  handedness: string;
  category: string;
  accountType: string;
  role: 'creator' | 'user';
  isVerified: boolean;
  statusVibe: string;
  onboardingStage: 'initial_complete' | 'contact_added' | 'verified';
  onboardingStatus: string | null;
  onboardingStep: string | null;
  onboardingCompletedAt: number | null;
  interests: string[];
  futureDirection: string[];
  creatorInterests: string[];
}

/** The only user fields that other people may see. */
export const PUBLIC_PROFILE_FIELDS = [
  'id',
  'username',
  'handle',
  'name',
  'displayName',
  'avatar',
  'bannerUrl',
  'videoAvatarUrl',
  'headerVideoUrl',
  'audioIntroUrl',
  'audioIntroDuration',
  'themePreset',
  'buttonStyle',
  'subscriptionTier',
  'bio',
  'location',
  'website',
  'category',
  'accountType',
  'role',
  'isVerified',
] as const;

export type PublicProfile = Pick<AuthUser, (typeof PUBLIC_PROFILE_FIELDS)[number]>;

export const ONBOARDING_STEPS = ['mood', 'name', 'interests', 'future_direction', 'creator_interests', 'promise', 'completed'] as const;
