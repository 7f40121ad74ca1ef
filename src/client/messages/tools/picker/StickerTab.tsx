/*
 * Shows stickers by category and lets the user create new ones from a photo. Favourites and own
 * stickers come from the sticker store, while the other categories search online and fall back to
 * built-in pictures. All of them end in `StickerGrid`, which reports a tap as a choice and a
 * context menu or corner button as a request for options. That request sets a URL here, which
 * opens the options sheet.
 */
import { Coffee, Images, Laugh, PawPrint, Pencil, Plus, Sparkles, Star } from 'lucide-react';
import { useState } from 'react';
import { Button, type Icon, IconButton, pickFiles, useLast } from '#/client/kit/index.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import { builtInStickers } from './builtInPictures.ts';
import { usePictureSearch } from './gifSearch.ts';
import { CategoryBar, TAB_BODY, TabNote } from './parts.tsx';
import StickerOptionsSheet from './StickerOptionsSheet.tsx';
import { addCustomSticker, stickerFromFile, stickers } from './stickerStore.ts';

/**
 * A category with `words` is filled by a search for them. The two without are the stored lists,
 * which the search text does not affect.
 */
const CATEGORIES = [
  { id: 'favorites', name: 'Favorites', icon: Star },
  { id: 'custom', name: 'My Stickers', icon: Images },
  { id: 'coffee', name: 'Food & Drinks', icon: Coffee, words: 'food cute' },
  { id: 'memes', name: 'Reactions & Memes', icon: Laugh, words: 'reaction meme' },
  { id: 'animals', name: 'Pets & Cute', icon: PawPrint, words: 'cute animals' },
  { id: 'lifestyle', name: 'Lifestyle & Vibe', icon: Sparkles, words: 'lifestyle' },
];

/**
 * Takes the first built-in picture of each category; the empty array makes `flatMap` leave out a
 * category that has none.
 */
const SAMPLE_FAVORITES = ['coffee', 'memes'].flatMap((category) => builtInStickers(category)[0]?.url ?? []);

export function StickerTab({ search, onSelect }: { search: string; onSelect(url: string): void }) {
  const [categoryId, setCategoryId] = useState('favorites');
  const [optionsUrl, setOptionsUrl] = useState<string | null>(null);
  // Keeps the sheet mounted with its sticker after `optionsUrl` goes back to null, so it is closed
  // through `isOpen` instead of vanishing at once.
  const lastOptionsUrl = useLast(optionsUrl);
  // The samples show only until favourites have been stored. After that the stored list counts
  // even when it is empty, which is when the note about no favourites appears.
  const favorites = useStore(stickers, (state) => (state.hasStoredFavorites ? state.favorites : SAMPLE_FAVORITES));
  const custom = useStore(stickers, (state) => state.custom);
  const category = CATEGORIES.find(({ id }) => id === categoryId);
  // Only the stored lists show a count; the other categories fall back to their name.
  const captions: Record<string, string> = { favorites: `⭐ Favorites (${favorites.length})`, custom: `🖼️ My Custom (${custom.length})` };
  const handlers = { onSelect, onOptions: setOptionsUrl };

  const create = async () => {
    const [file] = await pickFiles({ accept: 'image/*' });
    // Leaving the file dialog without a choice gives no file, and that is not reported as an
    // error.
    if (!file) return;
    // Turning a rejection into undefined lets one check handle both a failure and a missing URL.
    const url = await stickerFromFile(file).catch(() => undefined);
    if (!url) return notify('Could not load image', 'error');
    // The switch to the user's own stickers and the notice come only after the sticker was really
    // added.
    if (!addCustomSticker(url)) return;
    setCategoryId('custom');
    triggerHaptic('send_msg');
    notify('New Sticker Created 🎨', 'gold');
  };

  return (
    <>
      <div className="flex shrink-0 items-center justify-between px-3 pb-2">
        <Button size="small" icon={Plus} onClick={create}>
          Create sticker
        </Button>
        <span className="pr-1 text-xs font-bold text-muted">{captions[categoryId] ?? category?.name}</span>
      </div>
      <div key={categoryId} className={TAB_BODY}>
        {categoryId === 'favorites' && <StickerGrid urls={favorites} {...handlers} />}
        {categoryId === 'favorites' && favorites.length === 0 && (
          <TabNote>
            <b className="text-white">No favorite stickers saved yet.</b>
            Tap any sticker in chat or picker options to save it here!
          </TabNote>
        )}
        {categoryId === 'custom' && <StickerGrid urls={custom} optionsIcon={Pencil} {...handlers} />}
        {categoryId === 'custom' && custom.length === 0 && (
          <TabNote>
            You haven't created any stickers yet.
            <Button size="small" variant="accent" onClick={create}>
              Upload Photo to Create
            </Button>
          </TabNote>
        )}
        {category?.words && <FoundStickers category={categoryId} query={search.trim() || category.words} {...handlers} />}
      </div>
      <CategoryBar categories={CATEGORIES} selected={categoryId} onSelect={setCategoryId} />
      {lastOptionsUrl && (
        <StickerOptionsSheet
          key={lastOptionsUrl}
          isOpen={optionsUrl !== null}
          stickerUrl={lastOptionsUrl}
          onClose={() => setOptionsUrl(null)}
          onOpenStickerPack={setCategoryId}
        />
      )}
    </>
  );
}

/**
 * Passed unchanged from the tab through `FoundStickers` to the grid, so the tiles need no state of
 * their own.
 */
interface TileHandlers {
  onSelect(url: string): void;
  onOptions(url: string): void;
}

/**
 * The typed text replaces the category's words instead of adding to them: "cat" under memes
 * searches for "cat" alone. The category then matters only for the built-in pictures.
 */
function FoundStickers({ category, query, ...handlers }: TileHandlers & { category: string; query: string }) {
  const { results, isLoading } = usePictureSearch('stickers', query);
  // Built-in pictures also stand in while a search is loading, so the grid shows neither a gap nor
  // the results of the previous query.
  const pictures = isLoading || results.length === 0 ? builtInStickers(category) : results;
  return (
    <>
      {isLoading && <p className="px-1 pb-2 text-xs text-muted">Loading stickers...</p>}
      <StickerGrid urls={pictures.map(({ url }) => url)} {...handlers} />
    </>
  );
}

/**
 * The order and any duplicates of `urls` are kept. The corner button opens the same options as the
 * context menu, for those who do not find the long press or right click.
 */
function StickerGrid({ urls, optionsIcon = Star, onSelect, onOptions }: TileHandlers & { urls: string[]; optionsIcon?: Icon }) {
  return (
    <ul className="grid grid-cols-4 gap-2">
      {urls.map((url, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the same picture can be in the list twice, and tiles hold no state
        <li key={index} className="relative">
          <button
            type="button"
            onClick={() => onSelect(url)}
            onContextMenu={(event) => {
              // Keeps the browser's own menu from opening over the options sheet.
              event.preventDefault();
              onOptions(url);
            }}
            className="block aspect-square w-full overflow-hidden rounded-card bg-card p-1 transition hover:bg-raised active:scale-92"
          >
            {/* The app swallows context menus on images, so the button has to be the target. */}
            <img src={url} alt="Sticker" loading="lazy" className="pointer-events-none size-full object-contain" />
          </button>
          <IconButton
            label="Options"
            icon={optionsIcon}
            iconSize={13}
            variant="glass"
            onClick={() => onOptions(url)}
            className="absolute top-0.5 right-0.5 size-6.5!"
          />
        </li>
      ))}
    </ul>
  );
}
