// Wire types for posts and reels.

export type PostKind = 'feed' | 'status' | 'reel';
export type MediaKind = 'image' | 'video' | 'carousel';

export const HOME_FEED_TABS = ['foryou', 'following'] as const;
export type HomeFeedTab = (typeof HOME_FEED_TABS)[number];

export const REEL_TOPICS = ['Science', 'Military', 'NCB'] as const;
export const REELS_CATEGORIES = ['For You', 'Following', ...REEL_TOPICS] as const;
export type ReelsCategory = (typeof REELS_CATEGORIES)[number];

export interface PostCreator {
  id: string;
  name: string;
  /** The handle with "@". */
  username: string;
  avatar: string;
  videoAvatarUrl: string | null;
  isVerified: boolean;
  location: string;
  bio: string;
  followers: string;
  /** Naira. */
  totalTipped: number;
}

export interface PostLiker {
  id: string;
  name: string;
  avatar: string;
}

export interface PostPoll {
  question: string;
  options: string[];
}

/** Stored as the author sent it. */
export interface AudioTrack {
  title?: string;
  artist?: string;
  [member: string]: unknown;
}

/** Stored as the author sent it, without validation: fields may have any type. */
export interface SeriesInfo {
  seriesId?: string;
  seriesTitle?: string;
  episodeNumber?: number;
  totalEpisodes?: number;
  isSeriesContent?: boolean;
  nextReelTitle?: string;
  nextReelId?: string;
  nextReelPosterUrl?: string;
  [member: string]: unknown;
}

/** The URLs of the 480p renditions that exist, by the video's index in `mediaUrls`. */
export type Renditions = Record<number, string>;

/** The fields of a post that the client stores unchanged. */
export interface PostDetails {
  isVideo: boolean;
  posterUrl?: string;
  renditions?: Renditions;
  videoWidth?: number;
  videoHeight?: number;
  /** Width divided by height. */
  aspectRatio?: number;
  allowSoundReuse: boolean;
  isEcommerce: boolean;
  /** Naira. */
  ecommercePrice?: string;
  repostsCount: number;
  isRepost: boolean;
  isQuote: boolean;
  parentPostId?: string;
  audioTrack?: AudioTrack;
  seriesInfo?: SeriesInfo;
}

/** A post in a list. Each list omits the optional fields that its screen does not show. */
export interface PostRecord extends PostDetails {
  id: string;
  creator: PostCreator;
  caption: string;
  mediaUrls: string[];
  likes: number;
  /** Up to three of the viewer's mutual follows who liked the post. */
  likedBy?: PostLiker[];
  isLikedByMe?: boolean;
  isBookmarkedByMe?: boolean;
  commentsCount: number;
  shares: number;
  viewsCount?: number;
  /** Naira. */
  tippedAmount: number;
  /** Where the author lives. */
  location: string;
  /** Where the post was made, if its author named a place. Cards prefer it to `location`. */
  place?: string;
  /** The age as display text. */
  timestamp: string;
  createdAt?: number;
  category: string;
  categories?: string[];
  poll?: PostPoll;
  mediaType: string;
  postType?: string;
}

export interface ReelRecord {
  id: string;
  creator: PostCreator;
  videoUrl: string;
  mediaUrls: string[];
  mediaType: string;
  aspectRatio?: number;
  videoWidth?: number;
  videoHeight?: number;
  durationSeconds?: number;
  posterUrl?: string;
  renditions?: Renditions;
  caption: string;
  category: string;
  categories: string[];
  likesCount: number;
  bookmarkCount: number;
  isBookmarkedByMe: boolean;
  commentsCount: number;
  sharesCount: number;
  viewsCount: number;
  /** Where the reel was made, if its author named a place. */
  location?: string;
  musicTitle: string;
  allowSoundReuse: boolean;
  seriesInfo?: SeriesInfo;
  createdAt: number;
}

/** Opaque. Pass it as `cursor` to get the next page. */
export type FeedCursor = string;

export interface HomeFeedPage {
  feedType: HomeFeedTab;
  count: number;
  nextCursor: FeedCursor | null;
  posts: PostRecord[];
}

export interface RankedIdsPage {
  feedType: HomeFeedTab;
  count: number;
  nextCursor: FeedCursor | null;
  rankedIds: string[];
}

export interface ReelsPage {
  category: ReelsCategory;
  count: number;
  nextCursor: FeedCursor | null;
  reels: ReelRecord[];
}

export interface ReelBookmarks {
  bookmarkCount: number;
  isBookmarkedByMe: boolean;
}

export interface PostList {
  count: number;
  posts: PostRecord[];
}

/** A published post looked up by its id. */
export interface PostSummary {
  id: string;
  authorId: string;
  caption: string;
  mediaUrls: string[];
  createdAt: number;
  /** The full record. Absent when the author is hidden from the viewer's lists. */
  post?: PostRecord;
}

export interface SavedSound {
  id: string;
  reelId: string;
  title: string;
  artist: string;
  /** Minutes and seconds, "—" when unknown. */
  duration: string;
  coverUrl: string;
  category: 'Sounds';
  audioUrl: string;
  videoUrl: string;
  allowSoundReuse: boolean;
  creatorId: string;
  creatorUsername: string;
}
