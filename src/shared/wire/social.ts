// Wire types for relationships, people search and reports.

/** The viewer's relationship to another user. It does not reveal whether that user blocked the viewer. */
export interface RelationshipStatus {
  following: boolean;
  followsYou: boolean;
  blocked: boolean;
  muted: boolean;
}

export interface RelationshipCounts {
  followers: number;
  following: number;
}

export interface FollowListEntry {
  id: string;
  username: string;
  display_name: string;
  avatar_url: string | null;
  bio: string | null;
  /** 1 with the active creator badge, else 0. */
  is_verified: number;
  /** When the follow began. */
  created_at: number;
}

export interface UserSearchResult {
  id: string;
  username: string;
  name: string;
  avatar: string;
  bio: string;
  isVerified: boolean;
}

/** A person from the caller's address book. */
export interface ContactMatch extends UserSearchResult {
  location: string;
  followerCount: number;
  mutualInfo: string;
}

/** A suggested person. */
export interface PeopleCard extends UserSearchResult {
  location: string;
  bannerUrl: string | null;
  videoAvatarUrl: string | null;
  headerVideoUrl: string | null;
  audioIntroUrl: string | null;
  audioIntroDuration: number | null;
  themePreset: string;
  buttonStyle: string;
  category: string;
  subscriptionTier: string;
  website: string | null;
  /** Followers of this person whom the caller follows. */
  mutualCount: number;
  followerCount: number;
}

export const MAX_CONTACTS = 50;

export const CONTENT_REPORT_REASONS = ['spam', 'harassment', 'hate', 'violence', 'sexual_content', 'scam', 'other'] as const;

export interface ContentReport {
  /** The id of a post, reel, comment or user. */
  contentId: string;
  reason: (typeof CONTENT_REPORT_REASONS)[number];
  details?: string;
}

export interface ContentReportResult {
  submitted: true;
  alreadyReported: boolean;
}
