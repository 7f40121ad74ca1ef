import { ReportSheet } from '#/client/common/ReportSheet.tsx';
import type { CreatorProfile, FeedPost } from '#/services/records.ts';
import type { CardSheet } from '../card/cardState.ts';
import type { AddToast, FeedCardProps } from '../types.ts';
import { FeedCardShareSheet } from './FeedCardShareSheet.tsx';
import { DeletePostDialog, EditPostDialog } from './OwnerDialogs.tsx';
import { QuoteComposer } from './QuoteComposer.tsx';
import { RepostOptionsSheet } from './RepostOptionsSheet.tsx';

export interface CardSheetsProps {
  post: FeedPost;
  /** The author as the card shows them. */
  creator: CreatorProfile;
  open: CardSheet | null;
  onOpen(sheet: CardSheet): void;
  onClose(): void;
  onAddToast: AddToast;
  onCaption(caption: string): void;
  onDeleted(): void;
  /** The server counted a share. */
  onShared(count: number | ((count: number) => number)): void;
  onRepost: FeedCardProps['onRepost'];
  onQuote: FeedCardProps['onQuote'];
}

/** Everything that a card opens over the window, but its viewer. */
export default function CardSheets(props: CardSheetsProps) {
  const { post, open, onClose } = props;
  return (
    <>
      <FeedCardShareSheet {...props} open={open === 'share'} />
      <RepostOptionsSheet {...props} open={open === 'repost'} />
      <QuoteComposer {...props} open={open === 'quote'} />
      <EditPostDialog {...props} open={open === 'edit'} />
      <DeletePostDialog {...props} open={open === 'delete'} />
      <ReportSheet open={open === 'report'} onClose={onClose} contentId={post.id} />
    </>
  );
}

/** What one of them takes. */
export type CardSheetProps = Omit<CardSheetsProps, 'open'> & { open: boolean };
