/*
 * Lets the user write a post that quotes a comment, with optional media. The text is form state
 * tied to the sheet's opening, while the attachment comes from a shared hook and can be a picked
 * file or one of the built-in GIFs. Publishing passes comment, text and media to the actions
 * object, then releases the attachment and closes. Dismissing and cancelling differ: only Cancel
 * drops the attachment.
 */
import { AudioLines, ImagePlus, Smile, X } from 'lucide-react';
import { useState } from 'react';
import { Button, Field, IconButton, Sheet, useBackGesture, useFormText } from '#/client/kit/index.ts';
import { LocalPostNote } from '../LocalPostNote.tsx';
import { type QuoteMedia, useQuoteMedia } from '../useQuoteMedia.ts';
import { CommentExcerpt } from './CommentExcerpt.tsx';
import type { CommentSheetProps } from './localActions.ts';

/**
 * Paths served by the app itself. They also act as React keys below, so they must stay unique.
 */
const REACTIONS = ['/reactions/laughing.gif', '/reactions/love.gif', '/reactions/shocked.gif'];

/** Quotes a comment in a new local post. Dismissing the sheet keeps the attachment; reopening it clears the text. */
export function QuoteCommentSheet({ open, onClose, comment, actions }: CommentSheetProps) {
  const [text, setText] = useFormText(open);
  // Calling attach with media sets the attachment, and calling it with no argument clears it. The
  // sheet stays mounted while closed, which is why the attachment survives a dismissal.
  const { media, attach, attachFile, handOver } = useQuoteMedia();
  const [isChoosingGif, setIsChoosingGif] = useState(false);
  // While the GIF panel is open, going back closes just the panel and leaves the sheet. Testing
  // open as well keeps a closed sheet from catching the gesture, as isChoosingGif can still be
  // true after a dismissal.
  useBackGesture(open && isChoosingGif, () => setIsChoosingGif(false));

  // Bound to the Cancel button alone. The sheet's own dismissal calls onClose directly and so
  // skips the clearing.
  const cancel = () => {
    attach();
    setIsChoosingGif(false);
    onClose();
  };
  const publish = () => {
    // The media must be passed on before handOver gives it up. Text or media alone is enough to
    // publish: the button is disabled only when the text is blank and nothing is attached.
    actions.publishQuote(comment, text, media);
    // Takes the place of the attach() call in cancel, because the new post has just received this
    // media and it is not being discarded.
    handOver();
    setIsChoosingGif(false);
    onClose();
  };

  return (
    <Sheet
      open={open}
      onClose={onClose}
      title="Quote Comment"
      closeLabel="Close"
      footer={
        <div className="flex gap-3 *:flex-1">
          <Button onClick={cancel}>Cancel</Button>
          <Button variant="accent" disabled={text.trim() === '' && !media} onClick={publish}>
            Publish Quote
          </Button>
        </div>
      }
    >
      <LocalPostNote className="mb-3" />
      <Field autoFocus label="Your thoughts" labelHidden rows={3} placeholder="Add your thoughts..." value={text} onChange={setText} />
      {media && (
        <div className="relative mt-3 overflow-hidden rounded-card bg-card">
          <AttachedMedia media={media} />
          <IconButton
            label="Remove attached media"
            icon={X}
            variant="glass"
            iconSize={18}
            onClick={() => attach()}
            className="absolute top-1.5 right-1.5"
          />
        </div>
      )}
      <div className="scroll-row mt-3 gap-2">
        <Button size="small" icon={ImagePlus} onClick={() => attachFile('image/*,video/*')}>
          Photo / Video
        </Button>
        <Button size="small" icon={AudioLines} onClick={() => attachFile('audio/*')}>
          Audio
        </Button>
        <Button size="small" icon={Smile} aria-expanded={isChoosingGif} onClick={() => setIsChoosingGif(!isChoosingGif)}>
          GIF
        </Button>
      </div>
      {isChoosingGif && (
        <div className="mt-3 rounded-card bg-card p-3 pt-1">
          <div className="flex items-center justify-between text-sm font-bold text-white">
            Select GIF
            <IconButton
              label="Close GIFs"
              icon={X}
              iconSize={16}
              variant="faint"
              onClick={() => setIsChoosingGif(false)}
              className="-mr-2"
            />
          </div>
          <div className="grid grid-cols-3 gap-2">
            {REACTIONS.map((url) => (
              <button
                key={url}
                type="button"
                onClick={() => {
                  attach({ url, type: 'gif' });
                  // Closes the panel after a choice; the chosen GIF then appears in the attachment
                  // preview above the buttons.
                  setIsChoosingGif(false);
                }}
              >
                <img src={url} alt="Reaction GIF" className="aspect-square w-full rounded-card bg-raised object-cover" />
              </button>
            ))}
          </div>
        </div>
      )}
      <div className="mt-4">
        <CommentExcerpt comment={comment} />
      </div>
    </Sheet>
  );
}

/**
 * Chooses the element by type. Whatever is neither video nor audio is drawn as an image, so photos
 * and GIFs share one branch, and a new kind of media would land there too.
 */
function AttachedMedia({ media: { url, type } }: { media: QuoteMedia }) {
  const mediaClass = 'max-h-56 w-full object-contain';
  if (type === 'video') return <video src={url} controls playsInline className={mediaClass} />;
  if (type !== 'audio') return <img src={url} alt="Attached media" className={mediaClass} />;
  // Audio has no picture, so it gets an icon and a player. The wide right padding leaves room for
  // the remove button laid over the corner.
  return (
    <div className="flex items-center gap-3 p-3 pr-14">
      <AudioLines aria-hidden size={22} className="shrink-0 text-amber" />
      <audio src={url} controls className="h-11 min-w-0 flex-1" />
    </div>
  );
}
