/*
 * Draws the controls at the foot of an open status and turns taps and typed text into recorded
 * interactions. A reaction and a reply both end in the same helper, which joins the creator's
 * details, a short reference to the story and either an emoji or a text, and passes them to the
 * local dialogue store. The draft reply, the hidden state and the tip action belong to the parent
 * and arrive as props. The bar in turn reports focus on its field, so that the parent can hold
 * playback while someone types.
 */
import './stories.css';
import { Send } from 'lucide-react';
import type { FormEvent } from 'react';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { useFloatingReactions } from '#/client/common/useFloatingReactions.ts';
import { cx, DemoNote, IconButton } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';
import { triggerFirstLikeBanner } from '#/services/state/firstLikeBanner.ts';
import { recordStatusInteraction } from '#/services/state/localDialogueStore.ts';
import { useCanTip } from '#/services/state/tip.ts';
import type { StatusStory, StoryGroup } from './storyGroups.ts';

/**
 * Each emoji is the React key, the button label and the recorded value at once, so the entries
 * must stay distinct.
 */
const REACTIONS = ['🔥', '💖', '😂', '😮', '🙌', '👑'];
interface StoryReplyBarProps {
  group: StoryGroup;
  story: StatusStory;
  /**
   * Fades the bar out and stops its pointer events, but keeps it mounted. The delay class applies
   * only while hidden, so the bar waits 150 ms before it fades and comes back without that wait.
   */
  isHidden: boolean;
  reply: string;
  setReply(text: string): void;
  /**
   * Follows focus and blur of the field, not keystrokes: an empty field that has focus counts as
   * typing.
   */
  onTypingChange(isTyping: boolean): void;
  onTip(): void;
}

/** The story's caption, quick reactions, reply field and tip button. */
export function StoryReplyBar({ group, story, isHidden, reply, setReply, onTypingChange, onTip }: StoryReplyBarProps) {
  const { creatorId, creatorName, creatorAvatar } = group;
  const { floating, float } = useFloatingReactions();
  const canTip = useCanTip(creatorId);

  // Takes either an emoji or a text, never an object with neither. An empty caption falls back as
  // a missing one does, so a story by Ada without a caption is stored as "Ada's status".
  const record = (content: { emoji: string } | { text: string }) => {
    const { id, mediaUrl, mediaType } = story;
    const caption = story.caption || `${creatorName}'s status`;
    const reference = { id, mediaUrl, mediaType, caption, creatorName, creatorAvatar };
    recordStatusInteraction({ creatorId, creatorName, creatorAvatar, ...content, story: reference });
  };
  const react = (emoji: string) => {
    float(emoji);
    notify(`Reacted ${emoji} to status`, 'success', { subject: 'reaction' });
    triggerFirstLikeBanner();
    record({ emoji });
  };
  // The trimmed text is used only for the check: "   " is ignored, while " hi " is recorded with
  // its spaces. Without preventDefault the browser would submit the form and reload the page. The
  // draft is cleared last, after the record and the notice have used it.
  const send = (event: FormEvent) => {
    event.preventDefault();
    if (!reply.trim()) return;
    record({ text: reply });
    notify(`Replied to ${creatorName}: "${reply}"`, 'gold');
    setReply('');
  };
  // The floating emojis sit outside the fading container, so hiding the bar does not hide a
  // reaction in flight.
  return (
    <>
      {floating.map(({ id, emoji, place }) => (
        <span
          key={id}
          aria-hidden
          className="story-reaction pointer-events-none absolute bottom-36 text-5xl"
          style={{ left: `${30 + 40 * place}%` }}
        >
          {emoji}
        </span>
      ))}
      <div
        className={cx(
          'absolute inset-x-0 bottom-0 bg-linear-to-t from-black/85 via-black/60 via-60% to-transparent px-4 pt-24 pb-[calc(env(safe-area-inset-bottom)+1rem)] transition-opacity duration-200',
          isHidden && 'pointer-events-none opacity-0 delay-150',
        )}
      >
        {story.caption && (
          <p dir="auto" className="mb-3 line-clamp-4 text-base font-semibold text-white text-shadow-lg">
            {story.caption}
          </p>
        )}
        <DemoNote variant="glass" className="mb-3">
          Replies and reactions stay on this device. Nothing is sent.
        </DemoNote>
        <div className="mb-3 flex justify-between">
          {REACTIONS.map((emoji) => (
            <button
              key={emoji}
              type="button"
              aria-label={`React ${emoji}`}
              onClick={() => react(emoji)}
              className="glass grid size-12 place-items-center rounded-full text-2xl transition-transform duration-150 active:scale-125"
            >
              {emoji}
            </button>
          ))}
        </div>
        <form onSubmit={send} className="flex items-center gap-2">
          <input
            dir="auto"
            aria-label={`Reply to ${creatorName}`}
            placeholder={`Reply to ${creatorName}...`}
            value={reply}
            onChange={(event) => setReply(event.target.value)}
            onFocus={() => onTypingChange(true)}
            onBlur={() => onTypingChange(false)}
            className="glass h-12 min-w-0 flex-1 rounded-full px-4 text-[1rem] text-white ring-1 ring-white/15 outline-none ring-inset placeholder:text-soft focus:ring-2 focus:ring-amber"
          />
          {canTip && (
            <button
              type="button"
              title="Tip Creator"
              onClick={onTip}
              className="glass flex h-12 items-center gap-1.5 rounded-full pr-4 pl-2 text-sm font-extrabold text-amber active:scale-95"
            >
              <MetallicNairaCoin id="story" size={30} />
              Tip
            </button>
          )}
          <IconButton
            type="submit"
            label="Send Reply"
            icon={Send}
            variant="accent"
            iconSize={20}
            disabled={!reply.trim()}
            className="size-12"
          />
        </form>
      </div>
    </>
  );
}
