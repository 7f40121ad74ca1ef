/*
 * Shows the episodes of a reel's series in a sheet and lets the viewer jump between them. The
 * series is worked out on each render from the reel and the list of loaded reels, so the rows
 * follow that list as it changes. Choosing a row or the next-part button closes the sheet and
 * makes that reel the active one through the screen store.
 */
import { ChevronRight, Layers, Play } from 'lucide-react';
import { Button, cx, IconDisc, Sheet, Tag } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { reels } from '#/services/state/reels.ts';
import { closeReelSheet, jumpToReel } from '../reelsScreen.ts';
import { coverOf, type Episode, seriesOf } from './seriesInfo.ts';

/**
 * The sheet closes in either case, but jumpToReel does nothing if the reel is not loaded, is
 * hidden or may not be shown in the feed.
 */
function playEpisode(reelId: string): void {
  closeReelSheet();
  jumpToReel(reelId);
}

/** Lists the loaded episodes of a reel's series, in the order of the feed. */
export function EpisodeSheet({ reel, open }: { reel: ReelItem; open: boolean }) {
  const loaded = useStore(reels, (state) => state.reels);
  const series = seriesOf(reel, loaded);
  // Has to come after useStore, since hooks must run in the same order on every render. A reel
  // without a series renders nothing.
  if (!series) return null;
  const { seriesTitle, episodeNumber, totalEpisodes, nextReelId, episodes } = series;
  // The total comes from the series and not from the number of rows, so it can exceed the episodes
  // listed. The next label is the current number plus one: episode 2 with a next reel reads Part
  // 3. Without a next reel, both that label and the button are left out. The visible title is
  // hidden from screen readers because the sheet receives the same title itself.
  return (
    <Sheet
      open={open}
      onClose={closeReelSheet}
      title={seriesTitle}
      titleHidden
      closeLabel="Close episode list"
      header={
        <>
          <div className="mt-3 flex items-center gap-3 pr-9">
            <IconDisc icon={Layers} />
            <p className="grid text-sm text-muted">
              <span dir="auto" aria-hidden className="truncate text-left text-lg font-extrabold text-white">
                {seriesTitle}
              </span>
              Series • {totalEpisodes} Episodes
            </p>
          </div>
          <p className="mt-4 flex items-center gap-2 text-xs font-semibold whitespace-nowrap text-muted">
            <Tag>
              Episode {episodeNumber} of {totalEpisodes}
            </Tag>
            Now Playing
            {nextReelId && <span className="ml-auto">Next: Part {episodeNumber + 1}</span>}
          </p>
        </>
      }
      footer={
        <div className="flex min-h-11 items-center justify-between gap-x-3 gap-y-2 pl-1 large-text:flex-wrap">
          <p className="flex-1 text-xs text-muted large-text:basis-32">Swipe or tap an episode to navigate</p>
          {nextReelId && (
            <Button variant="accent" icon={Play} onClick={() => playEpisode(nextReelId)}>
              Play Next Part
            </Button>
          )}
        </div>
      }
    >
      {episodes.length === 0 && <p className="py-8 text-center text-muted">Episode list is loading...</p>}
      <div className="-mx-2 grid max-h-[50dvh] gap-1">
        {episodes.map((episode) => (
          <SeriesEpisodeRow key={episode.reel.id} {...episode} isCurrent={episode.reel.id === reel.id} />
        ))}
      </div>
    </Sheet>
  );
}

/**
 * Tapping the current episode takes the same path as any other row, so it closes the sheet and
 * keeps that reel active.
 */
function SeriesEpisodeRow({ reel, episodeNumber, isCurrent }: Episode & { isCurrent: boolean }) {
  // May be missing, in which case the raised background fills the frame and the part number still
  // shows.
  const cover = coverOf(reel);
  return (
    <button
      type="button"
      aria-current={isCurrent}
      onClick={() => playEpisode(reel.id)}
      className={cx(
        'flex min-w-0 items-center gap-3 rounded-media p-2 pr-3 text-left transition-colors duration-150',
        isCurrent ? 'bg-orange/10 ring-1 ring-orange/50 ring-inset' : 'hover:bg-white/5',
      )}
    >
      <span aria-hidden className="relative h-19 w-14 shrink-0 overflow-hidden rounded-card bg-raised">
        {cover && <img src={cover} alt="" loading="lazy" referrerPolicy="no-referrer" className="size-full object-cover" />}
        <span className="absolute bottom-1.5 left-1.5 rounded-tail bg-black/70 px-1 text-2xs font-extrabold text-white">
          P{episodeNumber}
        </span>
      </span>
      <span className="grid flex-1">
        <span className="flex items-center gap-2 font-extrabold text-white">
          Part {episodeNumber}
          {isCurrent && <span className="rounded-full bg-amber/15 px-2 py-0.5 text-2xs text-amber">Current</span>}
        </span>
        <span dir="auto" className="truncate text-sm">
          {reel.caption}
        </span>
        <span className="truncate text-xs text-muted">
          {reel.creator.name} • {reel.category}
        </span>
      </span>
      <span className={cx('grid size-8 shrink-0 place-items-center rounded-full', isCurrent ? 'accent' : 'text-muted')}>
        {isCurrent ? <Play aria-hidden size={14} className="fill-current" /> : <ChevronRight aria-hidden size={18} />}
      </span>
    </button>
  );
}
