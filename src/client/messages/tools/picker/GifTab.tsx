/*
 * Offers GIFs in a grid, narrowed by a category chip and the search text. Both are merged into one
 * query for the online search, and the built-in pictures fill in whenever that has no results. A
 * tap passes the picture's URL to `onSelect`.
 */
import { useState } from 'react';
import { Chips } from '#/client/kit/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import { builtInGifs, GIF_CHIPS } from './builtInPictures.ts';
import { gifQuery, usePictureSearch } from './gifSearch.ts';
import { TAB_BODY, TabNote } from './parts.tsx';

/**
 * The text of a chip is also its value, so renaming one changes what is searched for.
 */
const CHIPS = GIF_CHIPS.map((value) => ({ value, label: value }));

export function GifTab({ search, onSelect }: { search: string; onSelect(url: string): void }) {
  const [chip, setChip] = useState('All');
  const { results, isLoading } = usePictureSearch('gifs', gifQuery(search, chip));
  // This also covers the time before the first results arrive, so the loading note appears only
  // when no built-in picture matches either.
  const gifs = results.length > 0 ? results : builtInGifs(chip, search);
  return (
    <>
      <Chips
        label="GIF categories"
        variant="accent"
        options={CHIPS}
        value={chip}
        onChange={(value) => {
          triggerHaptic();
          setChip(value);
        }}
        className="mb-1 shrink-0 px-3 pb-1 *:h-9"
      />
      <div className={TAB_BODY}>
        <div className="grid grid-cols-3 gap-2">
          {gifs.map(({ id, title, url }) => (
            <button
              key={id}
              type="button"
              title={title}
              onClick={() => onSelect(url)}
              className="aspect-square overflow-hidden rounded-card bg-card transition active:scale-95"
            >
              <img src={url} alt={title} loading="lazy" className="size-full object-cover" />
            </button>
          ))}
        </div>
        {gifs.length === 0 && <TabNote>{isLoading ? 'Loading Giphy GIFs...' : 'No GIFs found. Try another category or search.'}</TabNote>}
      </div>
    </>
  );
}
