/*
 * Gathers the sheets and dialogs that act on one comment: pin, repost, quote, edit, delete and
 * report. A single name from the parent selects the open one, and the repost sheet can switch that
 * name to the quote sheet. Apart from reporting, the work is done by the shared actions object,
 * after which the sheet asks the parent to close it. All of them stay rendered while closed and
 * learn of opening through their open prop.
 */
import { PenLine, Pin, PinOff, Repeat2 } from 'lucide-react';
import { ReportSheet } from '#/client/common/ReportSheet.tsx';
import { Button, DemoNote, Dialog, Field, Sheet, useFormText } from '#/client/kit/index.ts';
import { LocalPostNote } from '../LocalPostNote.tsx';
import { CommentExcerpt } from './CommentExcerpt.tsx';
import type { CommentSheetName } from './drawer.ts';
import type { CommentSheetProps } from './localActions.ts';
import { QuoteCommentSheet } from './QuoteCommentSheet.tsx';

interface CommentMenusProps extends Omit<CommentSheetProps, 'open'> {
  /**
   * Undefined closes them all without unmounting any, which lets a sheet keep its own state
   * between openings.
   */
  open: CommentSheetName | undefined;
  onOpen(name: CommentSheetName): void;
}

/** The sheets and dialogs for one comment, of which at most one is open. */
export function CommentMenus({ open, onOpen, ...props }: CommentMenusProps) {
  // The rest object still holds onClose and comment, so the spreads below pass them on to the
  // sheets. Each open prop follows its spread and turns the shared name into a boolean.
  const { comment, onClose } = props;
  return (
    <>
      <PinSheet {...props} open={open === 'pin'} />
      <RepostSheet {...props} open={open === 'repost'} onQuote={() => onOpen('quote')} />
      <QuoteCommentSheet {...props} open={open === 'quote'} />
      <EditSheet {...props} open={open === 'edit'} />
      <DeleteDialog {...props} open={open === 'delete'} />
      <ReportSheet
        open={open === 'report'}
        onClose={onClose}
        contentId={comment.id}
        title="Report Comment"
        question={`Help us understand why you are reporting this comment by @${comment.creatorName}:`}
        successMessage={(reason) => `Comment reported for ${reason.toLowerCase()}`}
      />
    </>
  );
}

function PinSheet({ open, onClose, comment, actions }: CommentSheetProps) {
  // One handler serves both pinning and unpinning, because the action toggles. The button's label
  // and icon come from comment.isPinned.
  const pin = () => {
    actions.togglePin(comment);
    onClose();
  };
  return (
    <Sheet open={open} onClose={onClose} title={comment.creatorName}>
      <p dir="auto" className="-mt-2 line-clamp-2 text-muted">
        {comment.commentText || 'Voice comment'}
      </p>
      <DemoNote className="mt-3">Only you see a pin, until the comments reload.</DemoNote>
      <div className="mt-5 flex flex-col gap-2.5">
        <Button fullWidth variant="accent" icon={comment.isPinned ? PinOff : Pin} onClick={pin}>
          {comment.isPinned ? 'Unpin Comment from Top' : 'Pin Comment to Top'}
        </Button>
        <Button fullWidth onClick={onClose}>
          Cancel
        </Button>
      </div>
    </Sheet>
  );
}

function RepostSheet({ open, onClose, comment, actions, onQuote }: CommentSheetProps & { onQuote(): void }) {
  // Toggles as well, so the same button removes an existing repost. Quoting does not pass through
  // here: onQuote changes the open name, which closes this sheet and opens the quote sheet in one
  // update.
  const repost = () => {
    actions.toggleCommentRepost(comment);
    onClose();
  };
  return (
    <Sheet open={open} onClose={onClose} title="Repost Comment" closeLabel="Close">
      <CommentExcerpt comment={comment} />
      <LocalPostNote className="mt-3" />
      <div className="mt-4 flex flex-col gap-2.5">
        <Button fullWidth variant="accent" icon={Repeat2} onClick={repost}>
          {comment.isRepostedByMe ? 'Remove Repost' : 'Repost'}
        </Button>
        <Button fullWidth icon={PenLine} onClick={onQuote}>
          Quote Comment
        </Button>
        <Button fullWidth variant="quiet" onClick={onClose}>
          Cancel
        </Button>
      </div>
    </Sheet>
  );
}

function EditSheet({ open, onClose, comment, actions }: CommentSheetProps) {
  // The form text is tied to open and starts from the comment's present text, so editing works on
  // a draft and the comment changes only on saving.
  const [text, setText] = useFormText(open, comment.commentText);
  const save = () => {
    // Passes the text as typed. The trim on the button only tests for blank input: '  ' disables
    // saving, while ' hi ' is handed over with its spaces.
    actions.saveCommentEdit(comment, text);
    onClose();
  };
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title="Edit Comment"
      closeLabel="Close"
      footer={
        <div className="flex gap-3 *:flex-1">
          <Button onClick={onClose}>Cancel</Button>
          <Button variant="accent" disabled={text.trim() === ''} onClick={save}>
            Save Changes
          </Button>
        </div>
      }
    >
      <Field autoFocus label="Comment" labelHidden rows={3} value={text} onChange={setText} />
    </Sheet>
  );
}

function DeleteDialog({ open, onClose, comment, actions }: CommentSheetProps) {
  // The only path to the deletion. Cancelling or dismissing the dialog calls onClose alone.
  const remove = () => {
    actions.confirmCommentDelete(comment);
    onClose();
  };
  return (
    <Dialog
      open={open}
      onClose={onClose}
      alert
      title="Delete Comment"
      actions={
        <>
          <Button onClick={onClose}>Cancel</Button>
          <Button variant="danger" onClick={remove}>
            Delete
          </Button>
        </>
      }
    >
      Are you sure you want to delete this comment? This action cannot be undone.
    </Dialog>
  );
}
