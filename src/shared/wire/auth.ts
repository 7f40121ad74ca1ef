// Wire types for users: the private account record and the public profile.
import type { ProfileValues, PublicProfileValues } from '../profileFields.ts';

export interface AuthUser extends ProfileValues {
  id: string;
  /** "KLU-" and ten characters of the id, short enough to read aloud. */
  kelumiId: string;
  username: string;
  /** The username with "@". */
  handle: string;
  name: string;
  displayName: string;
  email: string | null;
  hasEmail: boolean;
  emailVerified: boolean;
  phoneNumber: string | null;
  hasPhone: boolean;
  phoneVerified: boolean;
  subscriptionTier: string;
  role: 'creator' | 'user';
  isVerified: boolean;
  onboardingStage: 'initial_complete' | 'contact_added' | 'verified';
  onboardingStatus: string | null;
  onboardingStep: string | null;
  onboardingCompletedAt: number | null;
}

/** The only fields that other people may see, besides the profile's public ones. */
export const PUBLIC_USER_FIELDS = ['id', 'username', 'handle', 'name', 'displayName', 'subscriptionTier', 'role', 'isVerified'] as const;

export type PublicProfile = Pick<AuthUser, (typeof PUBLIC_USER_FIELDS)[number]> & PublicProfileValues;

export const ONBOARDING_STEPS = ['mood', 'name', 'interests', 'future_direction', 'creator_interests', 'promise', 'completed'] as const;
