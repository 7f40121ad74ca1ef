import { ReportSheet } from '#/client/common/ReportSheet.tsx';
import { originalId } from '#/services/state/posts.ts';
import type { CardSheet } from '../card/cardState.ts';
import { preloadQuotedContent } from '../card/QuotedContent.tsx';
import { FeedCardShareSheet } from './FeedCardShareSheet.tsx';
import { DeletePostDialog, EditPostDialog } from './OwnerDialogs.tsx';
import { QuoteComposer } from './QuoteComposer.tsx';
import { RepostOptionsSheet } from './RepostOptionsSheet.tsx';
import type { CardSheetProps } from './types.ts';

// Quoting needs no request, so it works offline. Preloaded so that the new card can render then too.
preloadQuotedContent();

type CardSheetsProps = Omit<CardSheetProps, 'open'> & { open: CardSheet | null };

/** All of a card's sheets and dialogs, in one chunk. */
export default function CardSheets(props: CardSheetsProps) {
  const { post, open, onClose } = props;
  return (
    <>
      <FeedCardShareSheet {...props} open={open === 'share'} />
      <RepostOptionsSheet {...props} open={open === 'repost'} />
      <QuoteComposer {...props} open={open === 'quote'} />
      <EditPostDialog {...props} open={open === 'edit'} />
      <DeletePostDialog {...props} open={open === 'delete'} />
      <ReportSheet
        open={open === 'report'}
        onClose={onClose}
        contentId={(post.isCommentRepost && post.quotedComment?.id) || originalId(post)}
      />
    </>
  );
}
