import { Sticker } from 'lucide-react';
import { cx, IconButton, useOwnPresses } from '#/client/kit/index.ts';
import type { BubbleProps } from '../bubbles/parts.tsx';
import { isOwn, keyOf, QUICK_REACTION_EMOJIS, triggerHaptic } from '../chatMessage.ts';
import { toggleReaction } from '../thread/actions.ts';
import { clearSelection, openTool } from '../thread/thread.ts';

const reveal = (bar: HTMLElement | null) => void bar?.scrollIntoView({ block: 'nearest' });

export function ReactionBar({ thread, message }: BubbleProps) {
  // For a message at the top of the screen, revealing the bar moves it under the finger.
  const ownPresses = useOwnPresses();
  // Voice notes and videos carry an `imageUrl` too, but cannot become stickers.
  const picture = message.type !== 'audio' && !message.videoUrl && message.imageUrl;
  const saveSticker = (url: string) => {
    triggerHaptic();
    clearSelection(thread);
    openTool(thread, { kind: 'sticker', url });
  };
  return (
    <div
      ref={reveal}
      {...ownPresses}
      role="toolbar"
      aria-label="Reactions"
      className={cx(
        'absolute bottom-full mb-1.5 flex scroll-mt-3 rounded-full bg-raised p-1 shadow-[0_12px_40px_rgb(0_0_0/0.7)] ring-1 ring-white/12 transition duration-200 ease-spring starting:scale-75 starting:opacity-0',
        isOwn(message) ? 'right-0 origin-bottom-right' : 'left-0 origin-bottom-left',
      )}
    >
      {QUICK_REACTION_EMOJIS.map((emoji) => (
        <button
          key={emoji}
          type="button"
          aria-pressed={emoji === message.ownReaction}
          onClick={() => toggleReaction(thread, message, emoji)}
          className="grid size-11 place-items-center rounded-full text-2xl text-white transition hover:scale-115 active:scale-90 aria-pressed:bg-white/16"
        >
          {emoji}
        </button>
      ))}
      {thread.variant.hasFanTools && picture && <IconButton label="Save Sticker" icon={Sticker} onClick={() => saveSticker(picture)} />}
    </div>
  );
}

export function ReactionChip({ thread: { store }, message }: BubbleProps) {
  const toggleBar = () => {
    triggerHaptic();
    store.set(({ reactingKey }) => ({ reactingKey: reactingKey === keyOf(message) ? null : keyOf(message) }));
  };
  return (
    <button
      type="button"
      aria-label={`Reaction: ${message.reaction}`}
      onClick={toggleBar}
      className="touch-target mx-2.5 -mt-1.5 mb-0.5 grid h-6 place-items-center rounded-full bg-raised px-1.5 text-sm text-white ring-2 ring-ground transition duration-200 ease-spring starting:scale-0"
    >
      {message.reaction}
    </button>
  );
}
