/*
 * Shows the recently used emojis above a grid that holds either one category or the matches of a
 * search. A tap goes through `choose`, which applies the preferred skin tone, updates the recents
 * and reports the emoji. A long press on an emoji with skin tones opens a palette instead, and
 * picking there goes through `chooseTone`, which also changes the preferred tone. Recents and tone
 * are read from storage on mount and written back on every change.
 */
import { X } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { cx, IconButton, useBackGesture } from '#/client/kit/index.ts';
import { notifyFailure } from '#/services/lib/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import {
  acceptsTone,
  EMOJI_CATEGORIES,
  type EmojiKeywords,
  findEmojis,
  loadEmojiKeywords,
  preferredTone,
  recentEmojis,
  SKIN_TONES,
  withRecent,
  withTone,
} from './emojis.ts';
import { CategoryBar, TAB_BODY, TabNote } from './parts.tsx';

const EMOJI = 'relative h-11 shrink-0 rounded-card text-2xl -outline-offset-2! transition-transform hover:bg-white/7 active:scale-85';
const LONG_PRESS_MS = 500;

export function EmojiTab({ search, onSelect }: { search: string; onSelect(emoji: string): void }) {
  const [category, setCategory] = useState('smileys');
  // The read function itself is passed, so React calls it for the first render and not on later
  // ones.
  const [recents, setRecents] = useState(recentEmojis.read);
  const [tone, setTone] = useState(preferredTone.read);
  const [paletteFor, setPaletteFor] = useState<string>();
  // While the palette is open, a back gesture closes it.
  useBackGesture(paletteFor !== undefined, () => setPaletteFor(undefined));
  // The recents come from state, so that category follows each new choice at once. An unknown
  // category gives an empty grid.
  const all = category === 'recents' ? recents : (EMOJI_CATEGORIES.find(({ id }) => id === category)?.emojis ?? []);

  const isSearching = search.trim() !== '';
  const [keywords, setKeywords] = useState<EmojiKeywords>();
  // The keywords are not loaded until a search begins. The effect depends on `isSearching` and not
  // on the text, so further typing does not ask for them again.
  useEffect(() => {
    if (!isSearching) return;
    loadEmojiKeywords().then(setKeywords, (error) => notifyFailure(error, 'Could not load the names of the emojis.'));
  }, [isSearching]);
  // Until the keywords arrive the search runs on an empty set. The note about no matches waits for
  // them, so it does not appear too early.
  const shown = isSearching ? findEmojis(search, keywords ?? {}) : all;

  const choose = (base: string) => {
    // The toned emoji is what enters the recents, not its base form.
    const emoji = withTone(base, tone);
    const list = withRecent(recents, emoji);
    setRecents(list);
    recentEmojis.write(list);
    triggerHaptic();
    onSelect(emoji);
  };
  // Takes the new tone as an argument because `tone` still holds the old one during this render.
  // Later taps in the grid use the new tone as well.
  const chooseTone = (base: string, chosen: string) => {
    setTone(chosen);
    preferredTone.write(chosen);
    setPaletteFor(undefined);
    triggerHaptic();
    onSelect(withTone(base, chosen));
  };

  return (
    <>
      <div key={category} className={TAB_BODY}>
        <p className="px-1 text-xs font-bold text-muted">Recently Used Emojis</p>
        <div className="scroll-row mb-1 border-b border-hairline pb-1 *:w-1/8">
          {recents.map((emoji) => (
            <EmojiButton key={emoji} emoji={emoji} onChoose={choose} onOpenPalette={setPaletteFor} />
          ))}
        </div>
        <div className="grid grid-cols-8">
          {shown.map((emoji) => (
            <EmojiButton key={emoji} emoji={emoji} marked onChoose={choose} onOpenPalette={setPaletteFor} />
          ))}
        </div>
        {shown.length === 0 && (keywords || !isSearching) && <TabNote>No emoji here matches your search.</TabNote>}
      </div>
      <CategoryBar categories={EMOJI_CATEGORIES} selected={category} onSelect={setCategory} />
      {paletteFor && (
        <fieldset
          aria-label="Skin tone"
          className="absolute top-13 left-1/2 flex -translate-x-1/2 rounded-full bg-raised p-1 pl-3 shadow-xl ring-1 ring-hairline"
        >
          {SKIN_TONES.map((choice) => (
            <button key={choice} type="button" onClick={() => chooseTone(paletteFor, choice)} className={cx(EMOJI, 'w-11')}>
              {withTone(paletteFor, choice)}
            </button>
          ))}
          <IconButton label="Close skin tones" icon={X} iconSize={18} variant="faint" onClick={() => setPaletteFor(undefined)} />
        </fieldset>
      )}
    </>
  );
}

interface EmojiButtonProps {
  emoji: string;
  /** Marks an emoji that has skin tones. */
  marked?: boolean;
  onChoose(emoji: string): void;
  onOpenPalette(emoji: string): void;
}

/**
 * Tells a tap from a long press in two ways: by the context menu event, and by the time between
 * press and click. With a press at 1000 and a click at 1620, the 620 ms exceed the limit and the
 * palette opens.
 */
function EmojiButton({ emoji, marked, onChoose, onOpenPalette }: EmojiButtonProps) {
  const hasTones = acceptsTone(emoji);
  // A ref is enough, since the time is only read in the click handler and must not cause a render.
  const pressedAt = useRef(0);
  return (
    <button
      type="button"
      onPointerDown={({ timeStamp }) => {
        // A click from the keyboard has no pointer press before it and would be measured against
        // an old time. The `detail > 0` test below excludes it, because such clicks report a
        // detail of 0.
        pressedAt.current = timeStamp;
      }}
      // An iPhone reports a long press as a late click instead of a context menu.
      onClick={({ detail, timeStamp }) =>
        (hasTones && detail > 0 && timeStamp - pressedAt.current > LONG_PRESS_MS ? onOpenPalette : onChoose)(emoji)
      }
      onContextMenu={(event) => {
        // An emoji without skin tones has no palette to offer, so the event is left alone.
        if (!hasTones) return;
        event.preventDefault();
        onOpenPalette(emoji);
      }}
      className={EMOJI}
    >
      {emoji}
      {marked && hasTones && <span className="absolute right-1 bottom-1 size-1 rounded-full bg-muted" />}
    </button>
  );
}
