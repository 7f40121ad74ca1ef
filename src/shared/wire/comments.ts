// Wire types for engagement with a post: comments, likes, bookmarks and poll votes.
import type { PostCreator, PostPoll } from './posts.ts';

export const COMMENT_MEDIA_TYPES = ['image', 'gif', 'video'] as const;
export type CommentMediaType = (typeof COMMENT_MEDIA_TYPES)[number];

export interface CommentRecord {
  id: string;
  postId: string;
  /** The comment replied to. */
  parentId?: string;
  commentText: string;
  authorId: string;
  creatorName: string;
  /** The handle without "@"; may be empty. */
  username: string;
  creatorAvatar: string;
  videoAvatarUrl: string;
  isVerified: boolean;
  createdAt: number;
  /** The age as display text. */
  timestamp: string;
  likesCount: number;
  isLikedByMe: boolean;
  isVoiceReply: boolean;
  audioUrl?: string;
  /** Minutes and seconds, as in "0:07". */
  audioDuration?: string;
  mediaUrl?: string;
  mediaType?: CommentMediaType;
  /** A frame of the video. */
  posterUrl?: string;
}

/** A comment as listed on its author's profile. */
export type CreatorComment = Omit<CommentRecord, 'username' | 'videoAvatarUrl'> & { repostsCount: number; isRepostedByMe: boolean };

/** The fields of the parent post that a profile shows with a comment. */
export interface CommentedPost {
  id: string;
  creator: Omit<PostCreator, 'videoAvatarUrl'> & { videoAvatarUrl?: string };
  caption: string;
  mediaUrls: string[];
  mediaType: string;
  posterUrl?: string;
  isVideo: boolean;
  likes: number;
  commentsCount: number;
  shares: number;
  timestamp: string;
  createdAt: number;
  category: string;
}

export interface CreatorCommentEntry {
  comment: CreatorComment;
  parentPost: CommentedPost;
  postId: string;
}

export interface CreatorCommentList {
  creatorId: string;
  comments: CreatorCommentEntry[];
}

export interface EngagementSummary {
  postId: string;
  likes: number;
  commentsCount: number;
  shares: number;
  viewsCount: number;
  isLikedByMe: boolean;
  bookmarkCount: number;
  isBookmarkedByMe: boolean;
  /**
   * Oldest first, at most `COMMENTS_PER_PAGE`. In the response to a new comment, the last entry is always that comment,
   * even if the comments just before it did not fit on the page.
   */
  comments: CommentRecord[];
}

export const COMMENTS_PER_PAGE = 100;

/** The `after` query parameter for the page that follows this comment. */
export const commentCursor = ({ createdAt, id }: Pick<CommentRecord, 'createdAt' | 'id'>): string => `${createdAt}~${id}`;

export type EngagementRequest =
  | { action: 'view'; viewSessionId?: string }
  | { action: 'like'; liked: boolean }
  | { action: 'bookmark'; bookmarked: boolean }
  | { action: 'save_sound'; saved: boolean }
  | { action: 'share' }
  | { action: 'comment_like'; commentId: string; liked: boolean }
  | {
      action: 'comment';
      /** A repeated request with the same key does not post the comment again. */
      key?: string;
      text?: string;
      parentId?: string;
      mediaUrl?: string;
      mediaType?: CommentMediaType;
      posterUrl?: string;
      audioUrl?: string;
      audioDuration?: string;
    };

export interface PollResult extends PostPoll {
  /** The vote count of each option. */
  votes: number[];
  /** The index of the viewer's choice. */
  selectedOption: number | null;
  totalVotes: number;
}
