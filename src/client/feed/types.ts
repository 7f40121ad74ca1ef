import type { CreatorIdentity } from '#/client/common/creatorLike/useCreatorLike.ts';
import type { PressPoint } from '#/client/kit/index.ts';
import type { NoticeKind } from '#/services/lib/index.ts';
import type { CreatorProfile, FeedPost } from '#/services/records.ts';

export type Handedness = 'left' | 'right';
export type AddToast = (text: string, kind: NoticeKind) => void;

/** A card of the Home feed. The profile's post detail and the perk preview give only some of the callbacks. */
export interface FeedCardProps {
  post: FeedPost;
  currentUser?: CreatorProfile;
  /** The side of the action rail. */
  handedness?: Handedness;
  /** Place in the Home feed: the first three cards point at their tip button until somebody has found it. */
  postIndex?: number;
  isLiked?: boolean;
  isBookmarked?: boolean;

  onAddToast: AddToast;
  onTipClick(creator: CreatorProfile, post: FeedPost): void;
  onOpenComments(post: FeedPost): void;
  onOpenStore?(creator: CreatorProfile): void;
  onOpenProfile?(creator: CreatorProfile): void;
  onSelectPost?(post: FeedPost): void;
  onPromoteClick?(post: FeedPost, goal: string): void;
  onToggleBookmark?(): void;
  /** Told what the server now holds; without a value when a guest wanted to like. */
  onToggleLike?(liked?: boolean): void;
  onRepost?(post: FeedPost): void;
  onQuote?(post: FeedPost, text: string, mediaUrl: string | undefined, mediaType: 'image' | 'video'): void;
  onOpenShareModal?(post: FeedPost): void;
  onOpenCommentContext?(post: FeedPost, commentId: string): void;
  onView?(postId: string, creatorId: string, category: string): void;
  onRefreshViews?(postId: string): void;
  onRetryUpload?(postId: string): void;
  onRemoveDraft?(postId: string): void;
  onSimulateFail?(postId: string): void;
}

/** The like of one card, shared by its rail and its viewer. */
export interface CardLike {
  liked: boolean;
  count: number;
  /** The creator's own like; undefined until it is known. */
  identity: CreatorIdentity | undefined;
  /** Likes or takes it back. The icon is where the Custom Like takes off from. */
  toggle(icon?: Element | null): void;
  /** The same from a video page, where guests are only told to sign in. */
  toggleViewerLike(): void;
  /** A double tap: likes, never takes back, and lets a heart rise from the point. */
  likeFromDoubleTap(surface: Element, point: PressPoint): void;
}

/** `viewer/FeedPostViewer.tsx`, a default export. It stays mounted after its first opening, so its own state outlives a closing. */
export interface FeedPostViewerProps {
  open: boolean;
  onClose(): void;
  post: FeedPost;
  /** Shared with the card: a picture chosen here is the card's picture too. */
  mediaIndex: number;
  onMediaIndex(index: number): void;
  /** Width divided by height of the card's media box: 0.75 or 1. */
  mediaBoxRatio: number;
  like: CardLike;
  isBookmarked: boolean;
  /** Rises with every press of a bookmark button and starts its wave anew. */
  bookmarkPulse: number;
  onBookmark(): void;
  handedness: Handedness;
  onAddToast: AddToast;
  onTipClick: FeedCardProps['onTipClick'];
  onOpenComments: FeedCardProps['onOpenComments'];
  onOpenProfile?: FeedCardProps['onOpenProfile'];
  onRepost?: FeedCardProps['onRepost'];
  onOpenShareModal?: FeedCardProps['onOpenShareModal'];
}

/** `video/FeedVideoPlayer.tsx`, a default export. */
export interface FeedVideoPlayerProps {
  src: string;
  poster?: string;
  /** A name of `MEDIA_FILTERS`. */
  filter?: string;
  /** A single tap; without it the tap plays and pauses. */
  onClick?(): void;
  onDoubleTap?(x: number, y: number): void;
  onExpand?(): void;
  onAspectRatio?(width: number, height: number): void;
  showScrubber?: boolean;
  showPlayButton?: boolean;
  initialMuted?: boolean;
  initialTime?: number;
  pauseOnGlobalEvent?: boolean;
  autoPlayWhenVisible?: boolean;
  deferSourceUntilPlayback?: boolean;
  onPlaybackStart?(): void;
}
