import type { CreatorIdentity } from '#/client/common/creatorLike/useCreatorLike.ts';
import type { PressPoint } from '#/client/kit/index.ts';
import type { FeedPost } from '#/services/records.ts';

export interface FeedCardProps {
  /** The card shows this record's counts and caption. Keep it in a list registered with `registerPostList`. */
  post: FeedPost;
  /** Position in the Home feed. The first three cards show the tip guide. */
  postIndex?: number;
  /** Records a view and keeps the view count fresh while the card is on screen. */
  trackViews?: boolean;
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
