import { Pin } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { cx } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { type ChatMessage, isOwn, keyOf, triggerHaptic } from '../chatMessage.ts';
import { useMessagePress } from '../conversation/rowGestures.ts';
import { ReadReceipt } from '../ReadReceipt.tsx';
import { openTool, type Thread } from '../thread/thread.ts';

export interface BubbleProps {
  thread: Thread;
  message: ChatMessage;
}

/** The fill and shape of a bubble. The screen sets the two variables from the chat theme. */
export const surfaceOf = (message: ChatMessage): string =>
  cx(
    'max-w-full rounded-media',
    isOwn(message) ? 'rounded-br-tail bg-(--bubble) text-(--on-bubble)' : 'rounded-bl-tail bg-raised text-white',
  );

/** The time, with the marks that belong beside it. */
export function Meta({ thread, message, className }: BubbleProps & { className?: string }) {
  const isPinned = useStore(thread.store, ({ pinnedKeys }) => thread.variant.hasCreatorTools && pinnedKeys.includes(keyOf(message)));
  return (
    <span dir="ltr" className={cx('flex h-4 shrink-0 items-center gap-1 text-2xs font-semibold whitespace-nowrap tabular-nums', className)}>
      {isPinned && <Pin role="img" aria-label="Pinned" size={11} className="fill-current" />}
      {message.isEdited && !message.deletedAt && <span className="opacity-80">Edited</span>}
      <span className="opacity-80">{message.time}</span>
      {isOwn(message) && <ReadReceipt status={message.status} activeNow={thread.chat.activeNow} />}
    </span>
  );
}

/** The text of a message, with the time on its last line if it fits there. */
export function TextLine({ thread, message, className }: BubbleProps & { className?: string }) {
  return (
    <span dir="auto" className={cx('flow-root text-start', className)}>
      <span className={cx('whitespace-pre-wrap wrap-anywhere', Boolean(message.deletedAt) && 'italic opacity-80')}>{message.text}</span>
      <Meta thread={thread} message={message} className="float-right mt-1.5 ml-2.5" />
    </span>
  );
}

interface TappableProps extends BubbleProps {
  onTap(): void;
  label?: string;
  style?: CSSProperties;
  className?: string;
  children: ReactNode;
}

/** A button inside a row that still lets a long press select the message. */
export function Tappable({ thread, message, onTap, label, style, className, children }: TappableProps) {
  const press = useMessagePress(thread, message, () => {
    triggerHaptic();
    onTap();
  });
  return (
    <button type="button" aria-label={label} {...press} style={style} className={className}>
      {children}
    </button>
  );
}

export function viewMedia(thread: Thread, message: ChatMessage, url: string, isVideo: boolean, creatorName?: string): void {
  const sender = creatorName || (isOwn(message) ? 'You' : thread.chat.name || 'Partner');
  openTool(thread, { kind: 'media', item: { url, isVideo, sender, time: message.time, messageId: message.id } });
}
