import type { CreatorIdentity } from '#/client/common/creatorLike/useCreatorLike.ts';
import type { PressPoint } from '#/client/kit/index.ts';
import type { CreatorProfile, FeedPost } from '#/services/records.ts';

/** The card calls the app-wide actions itself. The optional callbacks are for a host that needs something else, such as a mock-up. */
export interface FeedCardProps {
  /** The card shows this record's counts and caption. Keep it in a list registered with `registerPostList`. */
  post: FeedPost;
  /** Position in the Home feed. The first three cards show the tip guide. */
  postIndex?: number;
  /** Records a view and keeps the view count fresh while the card is on screen. */
  trackViews?: boolean;
  /** Shows the post as liked even if its `isLikedByMe` is false. */
  isLiked?: boolean;
  /** Replaces `toggleLike`. Receives the saved state, or no argument when a guest tries to like. */
  onToggleLike?(liked?: boolean): void;
  /** Replaces `openTip`. */
  onTipClick?(creator: CreatorProfile, post: FeedPost): void;
  /** Replaces `openComments`. */
  onOpenComments?(post: FeedPost): void;
  /** Replaces `openProfile` in the card's header. */
  onOpenProfile?(creator: CreatorProfile): void;
  /** Replaces `openCreatorStore`. */
  onOpenStore?(creator: CreatorProfile): void;
  /** Handles the viewer's Save and Share buttons. Without it they download the media and copy the link. */
  onOpenShareModal?(post: FeedPost): void;
}

/** The like state of one card, shared by its action rail and its viewer. */
export interface CardLike {
  liked: boolean;
  count: number;
  /** The creator's Custom Like settings; undefined while loading. */
  identity: CreatorIdentity | undefined;
  /** `icon` is where the Custom Like animation starts. It defaults to the rail's icon. */
  toggle(icon?: Element | null): void;
  /** Like `toggle`, for the landscape video page (`LightVideoPage`), without the animation. */
  toggleViewerLike(): void;
  /** Likes, never unlikes, and shows a heart rising from the point. */
  likeFromDoubleTap(surface: Element, point: PressPoint): void;
}

export interface FeedVideoPlayerProps {
  src: string;
  /** The URL of the 480p rendition, if there is one. */
  rendition?: string;
  poster?: string;
  /** A key of `MEDIA_FILTERS`. */
  filter?: string;
  /** Called on a single tap. Without it, a tap toggles playback. */
  onClick?(): void;
  onDoubleTap?(x: number, y: number): void;
  onExpand?(): void;
  onAspectRatio?(width: number, height: number): void;
  showScrubber?: boolean;
  initialMuted?: boolean;
  initialTime?: number;
  onPlaybackStart?(): void;
}
