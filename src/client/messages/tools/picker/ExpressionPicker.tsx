/*
 * Frames the emoji, sticker and GIF tabs with a tab bar, a search field and a close button. The
 * chosen tab and the search text are held here and the text is passed down, so each tab does its
 * own filtering. Choices travel back up through the callbacks, with a haptic added on the way for
 * stickers and GIFs.
 */
import { Search, X } from 'lucide-react';
import { useState } from 'react';
import { Button, cx, Field, IconButton, useBackGesture } from '#/client/kit/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import { EmojiTab } from './EmojiTab.tsx';
import { GifTab } from './GifTab.tsx';
import { StickerTab } from './StickerTab.tsx';

/**
 * Emoji has to stay first: when a callback is missing, the bar is cut to the first entry. One
 * missing callback is enough to hide both other tabs.
 */
const TABS = [
  { id: 'emoji', label: 'Emoji' },
  { id: 'sticker', label: 'Stickers' },
  { id: 'gif', label: 'GIFs' },
];

interface ExpressionPickerProps {
  onSelectEmoji(emoji: string): void;
  /** The Stickers and GIFs tabs are hidden without these two. */
  onSelectSticker?(url: string): void;
  onSelectGif?(url: string): void;
  /**
   * The picker has no open state of its own, so the parent has to unmount it in response.
   */
  onClose(): void;
}

export default function ExpressionPicker({ onSelectEmoji, onSelectSticker, onSelectGif, onClose }: ExpressionPickerProps) {
  const [tab, setTab] = useState('emoji');
  // Shared by the tabs, so the words survive a change of tab. Hiding the field does not clear them
  // either, and the tabs go on filtering.
  const [search, setSearch] = useState('');
  const [isSearchShown, setSearchShown] = useState(false);
  // Active for as long as the picker is mounted, so a back gesture closes the picker.
  useBackGesture(true, onClose);
  // Returns a handler instead of running the action, so it can wrap any callback in the markup.
  // The action is called without the click event.
  const tapped = (action: () => void) => () => {
    triggerHaptic();
    action();
  };
  // Used for stickers and GIFs only. `EmojiTab` triggers its own haptic, so wrapping its callback
  // too would give two for one tap.
  const sending = (send: (url: string) => void) => (url: string) => {
    triggerHaptic('send_msg');
    send(url);
  };

  return (
    <section
      aria-label="Emoji, stickers and GIFs"
      className="relative flex h-[min(22.5rem,50dvh)] shrink-0 flex-col bg-panel transition duration-200 ease-out starting:translate-y-4 starting:opacity-0"
    >
      <div className="flex shrink-0 items-center justify-between p-1">
        <IconButton
          label="Search"
          icon={Search}
          iconSize={19}
          variant="faint"
          pressed={isSearchShown}
          onClick={tapped(() => setSearchShown(!isSearchShown))}
          className={cx(isSearchShown && 'text-amber!')}
        />
        <div className="flex rounded-full bg-ground p-1">
          {TABS.slice(0, onSelectSticker && onSelectGif ? undefined : 1).map(({ id, label }) => (
            <button
              key={id}
              type="button"
              aria-pressed={id === tab}
              onClick={tapped(() => setTab(id))}
              className={cx(
                'touch-target h-8 w-[min(5rem,21vw)] rounded-full text-sm font-bold transition-colors',
                id === tab ? 'accent' : 'text-muted hover:text-white',
              )}
            >
              {label}
            </button>
          ))}
        </div>
        <IconButton label="Close picker" icon={X} iconSize={19} variant="faint" onClick={tapped(onClose)} />
      </div>
      {isSearchShown && (
        <Field
          autoFocus
          label="Search"
          labelHidden
          variant="pill"
          autoComplete="off"
          placeholder={`Search ${tab}...`}
          value={search}
          onChange={setSearch}
          end={
            search && (
              <Button size="small" variant="quiet" onClick={() => setSearch('')} className="-mr-3">
                Clear
              </Button>
            )
          }
          className="shrink-0 px-3 pb-2"
        />
      )}
      {tab === 'emoji' && <EmojiTab search={search} onSelect={onSelectEmoji} />}
      {tab === 'sticker' && onSelectSticker && <StickerTab search={search} onSelect={sending(onSelectSticker)} />}
      {tab === 'gif' && onSelectGif && <GifTab search={search} onSelect={sending(onSelectGif)} />}
    </section>
  );
}
