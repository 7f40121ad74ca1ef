import type { CardMenuProps } from '../card/CardMenu.tsx';
import type { CardLike, FeedCardProps } from '../types.ts';

export interface FeedPostViewerProps extends Pick<FeedCardProps, 'post' | 'onOpenShareModal'> {
  open: boolean;
  onClose(): void;
  /** Shared with the card: changing the item here changes it there too. */
  mediaIndex: number;
  onMediaIndex(index: number): void;
  /** Width divided by height of the card's media box: 0.75 or 1. */
  mediaBoxRatio: number;
  like: CardLike;
  /** Incremented on every bookmark click to replay the animation. */
  bookmarkPulse: number;
  onBookmark(): void;
  /** The card's menu. */
  menu: Omit<CardMenuProps, 'trigger'>;
}

/** State that is kept while the viewer is closed. */
export interface ViewerState {
  replyText: string;
  isCaptionExpanded: boolean;
  isMuted: boolean;
  areControlsShown: boolean;
}

/** Props of `ImageView`, `PortraitVideoView` and `LightVideoPage`. */
export interface ViewProps {
  viewer: FeedPostViewerProps;
  state: ViewerState;
  /** Merges the change into `state`. */
  update(change: Partial<ViewerState> | ((state: ViewerState) => Partial<ViewerState>)): void;
}

export interface LightVideoProps extends ViewProps {
  /** The video fills the screen in landscape. */
  isExpanded: boolean;
  onExpand(isExpanded: boolean): void;
}
