import { ArrowUp, Camera, Check, Image, ShoppingBag, Smile, X } from 'lucide-react';
import { type MouseEvent, type ReactNode, useEffect, useId, useRef, useState } from 'react';
import { cx, IconButton, onDemand } from '#/client/kit/index.ts';
import { focusFromKeyboard } from '#/services/lib/index.ts';
import { type ChatMessage, isOwn, triggerHaptic } from '../../chatMessage.ts';
import type { MessageComposerProps } from '../types.ts';
import { createTypingSignal } from './typingSignal.ts';

const ExpressionPicker = onDemand(() => import('../picker/ExpressionPicker.tsx'));

const ATTACHMENTS = [
  { kind: 'gallery', icon: Image, label: 'Open Internal Gallery (Photos & Videos)' },
  { kind: 'offer', icon: ShoppingBag, label: 'Drop Locked DM Offer' },
  { kind: 'camera', icon: Camera, label: 'Take Photo or Video with Camera' },
] as const;

/** The id of the text field. */
export const MESSAGE_FIELD = 'message-field';

/** On a narrow screen, a longer text takes the room of all attachment buttons but the first. */
const SHORT_TEXT = 16;

export function TextBar(props: MessageComposerProps & { microphone: ReactNode }) {
  const { inputText, setInputText, onSendMessage, onTyping, replyingToMessage, isEditing, onOpenTool, microphone } = props;
  const [isPickerOpen, setPickerOpen] = useState(false);
  const closePicker = () => setPickerOpen(false);

  const latestOnTyping = useRef(onTyping);
  useEffect(() => {
    latestOnTyping.current = onTyping;
  });
  const typing = useRef<ReturnType<typeof createTypingSignal>>(undefined);
  useEffect(() => {
    typing.current = createTypingSignal((isTyping) => latestOnTyping.current(isTyping));
    return typing.current.stop;
  }, []);

  const input = useRef<HTMLInputElement>(null);
  const replyBannerId = useId();
  const replyId = replyingToMessage?.id;
  useEffect(() => {
    if (isEditing || replyId !== undefined) input.current?.focus();
  }, [isEditing, replyId]);

  return (
    <>
      {isPickerOpen && (
        <ExpressionPicker
          onSelectEmoji={(emoji) => setInputText(inputText + emoji)}
          onSelectGif={(url) => {
            closePicker();
            props.onSendGif(url);
          }}
          onSelectSticker={(url) => {
            closePicker();
            props.onSendSticker(url);
          }}
          onClose={closePicker}
        />
      )}
      {replyingToMessage && (
        <ReplyBanner
          id={replyBannerId}
          message={replyingToMessage}
          partnerName={props.activePartnerName}
          onCancel={(event) => {
            props.onCancelReply();
            focusFromKeyboard(event, input.current);
          }}
        />
      )}
      <form
        onSubmit={(event) => {
          event.preventDefault();
          closePicker();
          onSendMessage();
        }}
        className="mt-[var(--bottom-stack,0px)] flex items-center gap-2 px-3 py-2"
      >
        <div className="flex h-11 min-w-0 flex-1 items-center rounded-full bg-card pr-1 ring-1 ring-hairline transition-shadow ring-inset has-[input:focus]:ring-amber/60">
          <IconButton
            label="Toggle Emojis"
            icon={Smile}
            variant="faint"
            pressed={isPickerOpen}
            onClick={() => (isPickerOpen ? closePicker() : ExpressionPicker.whenLoaded(() => setPickerOpen(true)))}
            className={cx(isPickerOpen && 'text-amber!')}
          />
          <input
            dir="auto"
            ref={input}
            id={MESSAGE_FIELD}
            aria-label="Message"
            aria-describedby={replyingToMessage ? replyBannerId : undefined}
            placeholder={isEditing ? 'Edit message...' : 'Message...'}
            autoComplete="off"
            enterKeyHint="send"
            value={inputText}
            onFocus={closePicker}
            onChange={({ target }) => {
              setInputText(target.value);
              typing.current?.typed(target.value);
            }}
            className="h-full min-w-0 flex-1 bg-transparent text-[1rem] text-white outline-none placeholder:text-muted"
          />
          {ATTACHMENTS.map(({ kind, icon, label }, index) => (
            <IconButton
              key={kind}
              label={label}
              icon={icon}
              iconSize={20}
              variant="faint"
              onClick={() => {
                triggerHaptic();
                closePicker();
                onOpenTool({ kind });
              }}
              className={cx('w-9.5!', index > 0 && inputText.length > SHORT_TEXT && 'max-[29rem]:hidden')}
            />
          ))}
        </div>
        {isEditing || inputText.trim() ? (
          <IconButton
            type="submit"
            label={isEditing ? 'Confirm Edit' : 'Send Message'}
            icon={isEditing ? Check : ArrowUp}
            variant="accent"
            onClick={(event) => {
              triggerHaptic('send_msg');
              focusFromKeyboard(event, input.current);
            }}
            // Keeps the focus in the field, so that the phone's keyboard stays open.
            onMouseDown={(event) => event.preventDefault()}
          />
        ) : (
          microphone
        )}
      </form>
    </>
  );
}

interface ReplyBannerProps {
  /** Of the text that describes the field. */
  id: string;
  message: ChatMessage;
  partnerName: string;
  onCancel(event: MouseEvent): void;
}

function ReplyBanner({ id, message, partnerName, onCancel }: ReplyBannerProps) {
  const placeholder = message.type === 'sticker' ? '🖼️ Sticker' : message.type === 'audio' ? '🎙️ Voice Note' : '📷 Media';
  return (
    <div className="mx-3 mt-2 flex items-center gap-3 rounded-card bg-card py-1 pl-3 transition duration-200 starting:translate-y-2 starting:opacity-0">
      <span aria-hidden className="h-8 w-[3px] shrink-0 rounded-full bg-amber" />
      <div id={id} className="min-w-0 flex-1 text-sm">
        <p className="truncate font-bold text-amber">Replying to {isOwn(message) ? 'You' : partnerName || 'Partner'}</p>
        <p dir="auto" className="truncate text-left text-soft">
          {message.text || placeholder}
        </p>
      </div>
      <IconButton label="Cancel Reply" icon={X} iconSize={18} variant="faint" onClick={onCancel} />
    </div>
  );
}
