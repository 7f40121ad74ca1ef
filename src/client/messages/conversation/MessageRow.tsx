/*
 * Renders one message with its quote, bubble and reactions, and connects the gestures that act on
 * it. Pressing, swiping and the context menu change the thread's store, and the row reads back
 * whether it is the selected one or the one being reacted to. Hover buttons offer the same actions
 * to a mouse or keyboard. A deleted message keeps its bubble but loses everything else.
 */
import { Ellipsis, Pin, PinOff, Reply } from 'lucide-react';
import { type MouseEvent, memo, useState } from 'react';
import { cx, IconButton } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { Bubble } from '../bubbles/Bubble.tsx';
import { type BubbleProps, Tappable } from '../bubbles/parts.tsx';
import { excerptOf, isOwn, keyOf, triggerHaptic } from '../chatMessage.ts';
import { startReply, togglePin } from '../thread/actions.ts';
import { showMessage } from '../thread/sync.ts';
import { clearSelection, findMessage } from '../thread/thread.ts';
import { ReactionBar, ReactionChip } from './Reactions.tsx';
import { selectMessage, useMessagePress, useSwipeRight } from './rowGestures.ts';

/**
 * The message types that get a pin button, and only where the variant has creator tools. A message
 * without a type is treated as text.
 */
const PINNABLE = new Set(['text', 'audio', 'disappearing_media']);

/** Memoised by hand, because the React Compiler does not memoise the items of a list. */
export const MessageRow = memo(function MessageRow({ thread, message }: BubbleProps) {
  const { store } = thread;
  const key = keyOf(message);
  const isMe = isOwn(message);
  // Guards each handler and extra below, so a deleted message cannot be replied to, selected or
  // given a reaction from its row.
  const isLive = !message.deletedAt;
  // Comparing inside the selector gives each row a boolean. When the selection moves, the result
  // changes only for the row that loses it and the row that gains it.
  const isSelected = useStore(store, ({ selectedKey }) => selectedKey === key);
  const isReacting = useStore(store, ({ reactingKey }) => reactingKey === key);

  // The selection is cleared whether or not a search is open. The store is read at the moment of
  // the call, so the row need not subscribe to the search text.
  const press = useMessagePress(thread, message, () => {
    clearSelection(thread);
    // Shows a search result among its neighbours.
    if (store.get().search?.trim()) showMessage(thread, key);
  });
  const swipe = useSwipeRight(() => {
    triggerHaptic();
    startReply(thread, message);
  });
  const onContextMenu = (event: MouseEvent) => {
    // Keeps the browser's own menu from covering the reaction bar.
    event.preventDefault();
    triggerHaptic();
    // The store holds a single `reactingKey`, so opening the bar on one row closes it on another.
    store.set({ reactingKey: key });
  };

  return (
    <article
      aria-label={isMe ? 'You' : thread.chat.name}
      data-own={isMe}
      data-key={key}
      {...(isLive && { ...press, onContextMenu })}
      // Without pointer events on media, `protectMedia` does not swallow the row's context menu.
      className={cx(
        'group/row touch-pan-y px-3 py-0.5 transition-colors select-none [-webkit-touch-callout:none] **:[img,video]:pointer-events-none',
        isSelected && 'bg-amber/12',
        // `conversation.css` would otherwise clip the reaction bar.
        isReacting && '[content-visibility:visible]!',
      )}
    >
      <div
        {...(isLive && swipe)}
        className={cx(
          'relative flex items-center transition-[translate] duration-200 ease-out',
          isMe && 'flex-row-reverse',
          isReacting && 'z-10',
        )}
      >
        <div className={cx('flex max-w-[80%] min-w-0 flex-col', isMe ? 'items-end' : 'items-start')}>
          {isLive && (message.replyTo || message.replyToId) && <Quote thread={thread} message={message} />}
          <Bubble thread={thread} message={message} isSelected={isSelected} />
          {isLive && message.reaction && <ReactionChip thread={thread} message={message} />}
        </div>
        {isLive && <HoverActions thread={thread} message={message} />}
        {isLive && isReacting && <ReactionBar thread={thread} message={message} />}
      </div>
    </article>
  );
});

/** The message that this one replies to. A tap scrolls to it. */
function Quote({ thread, message }: BubbleProps) {
  const [isSeeking, setSeeking] = useState(false);
  const seek = async () => {
    // Compared with undefined below, so a key of 0 or an empty string would still be looked up.
    const key = message.replyTo?.id ?? message.replyToId;
    // `showMessage` is awaited, so further taps are ignored until it has finished; the quote
    // pulses in the meantime.
    if (isSeeking || key === undefined) return;
    setSeeking(true);
    await showMessage(thread, key);
    setSeeking(false);
  };
  // Takes the best source there is: the reply details stored on the message, then the original if
  // the thread has it, then the quoted copy. When none exists, the quote reads "Earlier message"
  // with no name, and a tap can still look for the original by `replyToId`.
  const { senderName, text } = useStore(thread.store, (state) => {
    if (message.replyTo) return message.replyTo;
    const original = findMessage(state, message.replyToId) ?? message.quoted;
    if (!original) return { senderName: '', text: 'Earlier message' };
    return { senderName: isOwn(original) ? 'You' : thread.chat.name, text: excerptOf(original) };
  });
  return (
    <blockquote className="mt-1 mb-0.5 max-w-full">
      <Tappable
        thread={thread}
        message={message}
        onTap={seek}
        className={cx(
          'flex max-w-full gap-2 rounded-card bg-card py-2 pr-3.5 pl-2.5 text-start text-xs before:w-0.75 before:shrink-0 before:rounded-full before:bg-amber',
          isSeeking && 'animate-pulse',
        )}
      >
        <span className="min-w-0">
          <span dir="auto" className="block truncate text-left font-bold text-amber">
            {senderName}
          </span>
          <span dir="auto" className="line-clamp-2 text-soft">
            {text}
          </span>
        </span>
      </Tappable>
    </blockquote>
  );
}

/** What the gestures offer, for a mouse or a keyboard. */
function HoverActions({ thread, message }: BubbleProps) {
  const isPinned = useStore(thread.store, ({ pinnedKeys }) => pinnedKeys.includes(keyOf(message)));
  // `as const` keeps the literal types, so 'faint' is accepted as a button variant instead of
  // widening to string.
  const look = { variant: 'faint', iconSize: 16, className: 'h-7! w-7! min-w-0 shrink!' } as const;
  // The hidden buttons ignore the pointer, so they cannot catch a tap meant for the row. They can
  // still take keyboard focus, which makes them visible.
  return (
    <span className="pointer-events-none flex min-w-0 px-0.5 opacity-0 transition-opacity group-hover/row:pointer-events-auto group-hover/row:opacity-100 has-focus-visible:opacity-100">
      <IconButton {...look} label="Reply to this message" icon={Reply} onClick={() => startReply(thread, message)} />
      {thread.variant.hasCreatorTools && PINNABLE.has(message.type ?? 'text') && (
        <IconButton
          {...look}
          label={isPinned ? 'Unpin message' : 'Pin message'}
          icon={isPinned ? PinOff : Pin}
          onClick={() => togglePin(thread, message)}
        />
      )}
      <IconButton {...look} label="Select message" icon={Ellipsis} onClick={() => selectMessage(thread, message)} />
    </span>
  );
}
