import type { CreatorProfile, FeedPost } from '#/services/records.ts';
import type { CardSheet } from '../card/cardState.ts';

export interface CardSheetProps {
  post: FeedPost;
  /** The author as the card displays them. */
  creator: CreatorProfile;
  open: boolean;
  /** Switches to another of the card's sheets. */
  onOpen(sheet: CardSheet): void;
  onClose(): void;
  onDeleted(): void;
}
