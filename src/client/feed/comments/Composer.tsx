/*
 * Builds the footer in which a user writes a comment or reply, attaches media or records a voice
 * note. Text and attachment live in one hook and the recording in another, and both get the same
 * props. The voice state decides what is shown: the recording panel, the review of a finished
 * note, or the text form. The input's ref belongs to the drawer, which focuses the field when a
 * reply starts. A small chip for the attachment lets the user replace or remove it.
 */
import { ArrowUp, Image, Mic, X } from 'lucide-react';
import { type RefObject, useId, useState } from 'react';
import { Avatar, IconButton, MediaThumb, Spinner, TextArea, useObjectUrl } from '#/client/kit/index.ts';
import { focusFromKeyboard } from '#/services/lib/index.ts';
import { useCurrentUserCard } from '#/services/state/currentUserCard.ts';
import { AttachmentSheet } from './AttachmentSheet.tsx';
import { type ComposerProps, type ComposerState, useComposer } from './useComposer.ts';
import { useVoiceComment } from './useVoiceComment.ts';
import { RecordingPanel, ReviewPanel } from './VoicePanels.tsx';

const EMOJI = ['❤️', '🙌', '🔥', '👏', '😢', '😍', '😮', '😂'];

/**
 * Defined at module level so that its identity is stable. Created during render, it would be a new
 * component type each time and restart the spinner's animation.
 */
const BusyIcon = () => <Spinner size={20} />;

interface Props extends ComposerProps {
  input: RefObject<HTMLTextAreaElement | null>;
  onCancelReply(): void;
}

/** The drawer's footer, for writing comments and replies and recording voice notes. */
export function Composer({ input, onCancelReply, ...props }: Props) {
  const { post, replyTarget } = props;
  // Both hooks run whichever panel is shown. Hiding the text form while recording therefore does
  // not unmount the state that holds the draft.
  const composer = useComposer(props);
  const voice = useVoiceComment(props);
  const user = useCurrentUserCard();
  // Links the field to the reply banner, so that a screen reader announces whom the reply
  // addresses. The link is set only while the banner exists.
  const replyBannerId = useId();
  // Neither recording nor holding a finished note. Together with the two panel conditions below,
  // this keeps exactly one of the three views on screen.
  const isTyping = !voice.isRecording && !voice.note;
  // Uses || so that an empty username also falls through to the name.
  const creatorName = post.creator?.username || post.creator?.name || 'creator';

  // Appends at the end of the text, not at the caret. The updater form keeps quick taps from
  // overwriting each other. The emoji row stays up during recording, when there is no field to
  // focus, hence the optional call.
  const addEmoji = (emoji: string) => {
    composer.setText((text) => text + emoji);
    input.current?.focus();
  };

  return (
    <div className="-mt-1 flex flex-col gap-2">
      {replyTarget && (
        <div className="flex items-center justify-between rounded-card bg-amber/12 pl-3.5 text-sm text-soft">
          <span id={replyBannerId} className="truncate">
            Replying to <b className="text-amber">@{replyTarget.creatorName}</b>
          </span>
          <IconButton
            label="Cancel reply"
            icon={X}
            iconSize={16}
            variant="faint"
            onClick={(event) => {
              // Cancelling removes the banner together with this button, so the focus needs a new
              // place or a keyboard user would lose it.
              onCancelReply();
              focusFromKeyboard(event, input.current);
            }}
          />
        </div>
      )}
      <div className="-my-2 -ml-1 flex">
        {EMOJI.map((emoji) => (
          <button
            key={emoji}
            type="button"
            title={`Add ${emoji}`}
            aria-label={`Add ${emoji}`}
            onClick={() => addEmoji(emoji)}
            className="h-11 min-w-0 flex-1 text-[min(1.25rem,5.5vw)] transition-transform duration-150 hover:scale-115 active:scale-90"
          >
            {emoji}
          </button>
        ))}
        {isTyping && (
          <>
            <IconButton
              label="Attach photo or video from gallery"
              icon={Image}
              variant="faint"
              iconSize={20}
              onClick={async () => {
                // Resolves to a falsy value when nothing was attached, and the focus then stays
                // where it is.
                if (await composer.attachFromGallery()) input.current?.focus();
              }}
            />
            <IconButton
              label={voice.voiceCommentsEnabled ? 'Record voice note' : 'Comment Creator Pro: voice comments'}
              icon={Mic}
              variant="faint"
              iconSize={20}
              onClick={voice.startVoiceRecording}
              className="-ml-2"
            />
          </>
        )}
      </div>
      {voice.isRecording && <RecordingPanel voice={voice} />}
      {!voice.isRecording && voice.note && <ReviewPanel voice={voice} note={voice.note} />}
      {isTyping && (
        <>
          {composer.attachment && <AttachmentChip composer={composer} attachment={composer.attachment} input={input} />}
          <form
            onSubmit={(event) => {
              // Without this, the browser would submit the form itself and reload the page.
              event.preventDefault();
              composer.postComment();
            }}
            className="flex items-end gap-2"
          >
            {user && <Avatar src={user.avatar} person={user.name} size={32} className="mb-1.5" />}
            <TextArea
              ref={input}
              aria-label="Comment"
              aria-describedby={replyTarget && replyBannerId}
              enterKeyHint="send"
              placeholder={replyTarget ? `Reply to @${replyTarget.creatorName}...` : `Add a comment for ${creatorName}...`}
              value={composer.text}
              onChange={(event) => composer.setText(event.target.value)}
              onKeyDown={(event) => {
                // Shift+Enter is left to insert a line break. While an input method is composing,
                // as in Japanese, Enter confirms the candidate and must not send a half-written
                // comment.
                if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
                // Keeps Enter from also adding a line break to the text.
                event.preventDefault();
                // Calls the hook directly instead of going through the button, so the button's
                // disabled state has no say on this path.
                composer.postComment();
              }}
              className="max-h-29 min-w-0 flex-1 rounded-media bg-card px-4 py-2.5 text-[1rem] leading-6 text-white ring-1 ring-white/10 outline-none ring-inset placeholder:truncate placeholder:text-base placeholder:leading-6 placeholder:text-muted focus:ring-2 focus:ring-amber"
            />
            <IconButton
              type="submit"
              label="Post Comment"
              icon={composer.isBusy ? BusyIcon : ArrowUp}
              variant="accent"
              disabled={!composer.canPost}
              aria-busy={composer.isBusy}
              onClick={(event) => focusFromKeyboard(event, input.current)}
              // Keeps the focus in the field, so that the phone's keyboard stays open.
              onMouseDown={(event) => event.preventDefault()}
            />
          </form>
        </>
      )}
    </div>
  );
}

interface AttachmentChipProps extends Pick<Props, 'input'> {
  composer: ComposerState;
  /**
   * The chip is rendered only while there is an attachment, so the type rules out null and the
   * code below needs no checks.
   */
  attachment: NonNullable<ComposerState['attachment']>;
}

function AttachmentChip({ composer, attachment, input }: AttachmentChipProps) {
  const { file, type, poster } = attachment;
  const [isOpen, setIsOpen] = useState(false);
  // The picked file is local and not uploaded for this preview; an object URL makes it
  // displayable. The URL can be missing, so the thumbnail waits for it.
  const url = useObjectUrl(file);
  const posterUrl = useObjectUrl(poster);
  const isVideo = type === 'video';
  const focusInput = () => input.current?.focus();
  return (
    <div className="flex items-center rounded-card bg-card p-1.5">
      <button type="button" onClick={() => setIsOpen(true)} className="flex min-w-0 flex-1 items-center gap-3 rounded-card text-left">
        <span className="relative size-12 shrink-0 overflow-hidden rounded-card bg-raised">
          {url && <MediaThumb src={url} poster={posterUrl} kind={isVideo ? 'video' : 'image'} className="size-full" />}
          {isVideo && <span className="glass absolute bottom-0.5 left-0.5 rounded-full px-1.5 text-2xs font-bold text-white">HD</span>}
        </span>
        <span className="min-w-0">
          <span className="block truncate text-sm font-bold text-white">
            {file.name || (isVideo ? 'Video attached' : 'Photo attached')}
          </span>
          <span className="block truncate text-xs text-muted">Tap to replace or delete</span>
        </span>
      </button>
      <IconButton label="Remove attachment" icon={X} iconSize={18} variant="faint" onClick={composer.removeAttachment} />
      <AttachmentSheet
        open={isOpen}
        onClose={() => setIsOpen(false)}
        url={url}
        isVideo={isVideo}
        onReplace={async () => {
          // If no replacement was attached, the sheet stays open and the user can choose again.
          if (!(await composer.attachFromGallery())) return;
          // Closes the sheet before focusing, because the field lies behind it.
          setIsOpen(false);
          focusInput();
        }}
        onDelete={() => {
          setIsOpen(false);
          // Also takes away the chip and the sheet inside it, since the composer renders them only
          // while an attachment exists.
          composer.removeAttachment();
        }}
      />
    </div>
  );
}
