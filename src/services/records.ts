// What the client holds of people, posts, reels and comments. The API's own records stand in `src/shared/wire/`.
import type { CreatorComment } from '#/shared/wire/comments.ts';
import type { PostCreator, PostDetails, PostLiker, PostPoll, ReelRecord } from '#/shared/wire/posts.ts';

/** Somebody as cards and lists show them. `username` begins with "@", `followers` is ready to show, `totalTipped` is naira. */
export type CreatorProfile = Omit<PostCreator, 'videoAvatarUrl'> & { videoAvatarUrl?: string | null };

export interface QuotedCommentNote {
  id: string;
  creatorName: string;
  commentText: string;
}

export interface PostComment extends Omit<CreatorComment, 'mediaType'> {
  /** The author's handle without "@", when the server told it. */
  username?: string;
  videoAvatarUrl?: string;
  mediaType?: string;
  replies: PostComment[];
  isPinned?: boolean;
  isEdited?: boolean;
  quotedComment?: QuotedCommentNote;
  imageUrl?: string;
  videoUrl?: string;
  stickerUrl?: string;
  posterUrl?: string;
}

export interface FeedPost extends PostDetails {
  id: string;
  creator: CreatorProfile;
  caption: string;
  mediaUrls: string[];
  likes: number;
  likedBy: PostLiker[];
  isLikedByMe: boolean;
  commentsCount: number;
  shares: number;
  viewsCount: number;
  /** Naira. */
  tippedAmount: number;
  location: string;
  timestamp: string;
  category: string;
  mediaType?: string;
  mediaDimensions?: { width: number; height: number }[];
  poll?: PostPoll;

  // Only on posts that this device made or has not finished publishing.
  videoUrl?: string;
  filter?: string;
  textOverlay?: string;
  taggedUsers?: unknown[];
  repostedBy?: CreatorProfile;
  quotedBy?: CreatorProfile;
  originalPost?: FeedPost;
  parentPost?: FeedPost;
  isCommentRepost?: boolean;
  isCommentQuote?: boolean;
  quotedComment?: PostComment;
  uploadStatus?: 'uploading' | 'failed';
  /** 0 to 100. */
  uploadProgress?: number;
  isReel?: boolean;
  createdAt?: number;
  categories?: string[];
  musicTitle?: string;
  /** Published from here a moment ago: kept when a load does not bring it yet. */
  __localPublished?: boolean;
}

/** A reel as the reels list holds it. */
export type ReelItem = ReelRecord & { __localPublished?: boolean };
