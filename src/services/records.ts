// The client's records for users, posts, reels and comments. The API's records are in `src/shared/wire/`.
import type { CreatorComment } from '#/shared/wire/comments.ts';
import type { PostCreator, PostDetails, PostLiker, PostPoll, ReelRecord } from '#/shared/wire/posts.ts';

/** A user as shown in cards and lists. `followers` is already formatted, `totalTipped` is in naira. */
export type CreatorProfile = Omit<PostCreator, 'videoAvatarUrl'> & { videoAvatarUrl?: string | null };

export interface QuotedCommentNote {
  id: string;
  creatorName: string;
  commentText: string;
}

export interface PostComment extends Omit<CreatorComment, 'mediaType'> {
  /** The author's handle, if the server sent it. */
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

  // Only on local posts: reposts, quotes and posts that are being published.
  videoUrl?: string;
  filter?: string;
  textOverlay?: string;
  taggedUsers?: unknown[];
  repostedBy?: CreatorProfile;
  /** The id of the saved post that this one reposts. */
  repostOf?: string;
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
  /** Just published from this device. The post is kept even if a loaded page does not include it yet. */
  __localPublished?: boolean;
}

/** An entry of the reels list. */
export type ReelItem = ReelRecord & { __localPublished?: boolean };
