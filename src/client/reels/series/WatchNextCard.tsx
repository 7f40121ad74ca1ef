import { Play, X } from 'lucide-react';
import { Button, cx } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { reels } from '#/services/state/reels.ts';
import { LOGO_URL } from '#/shared/logo.ts';
import { jumpToReel, setReelFlag, useReelFlag } from '../reelsScreen.ts';
import { seriesOf } from './seriesInfo.ts';

interface WatchNextCardProps {
  reel: ReelItem;
  /** Above a landscape video, where it does not cover the "Full screen" button. */
  isAtTop: boolean;
}

/** Offers the next episode of a series, if there is one. */
export function WatchNextCard({ reel, isAtTop }: WatchNextCardProps) {
  const loaded = useStore(reels, (state) => state.reels);
  const isDismissed = useReelFlag('watchNextDismissed', reel.id);
  const series = seriesOf(reel, loaded);
  if (!series?.nextReelId || isDismissed) return null;
  const title = series.nextReelTitle || 'Next Episode';
  const watchNext = () => jumpToReel(series.nextReelId);
  return (
    <div
      data-own-press
      className={cx(
        'pointer-events-auto relative grid origin-bottom-right gap-2 self-end transition duration-300 ease-spring starting:translate-3 starting:scale-85 starting:opacity-0',
        isAtTop && 'mb-auto',
      )}
    >
      <button
        type="button"
        title="Tap to continue watching next episode"
        onClick={watchNext}
        className="relative h-36 overflow-hidden rounded-card bg-card text-left shadow-xl ring-1 ring-white/25"
      >
        <img
          src={series.nextReelPosterUrl || LOGO_URL}
          alt={title}
          referrerPolicy="no-referrer"
          className="absolute inset-0 size-full object-cover"
        />
        <Play aria-hidden size={24} className="absolute inset-0 m-auto fill-white drop-shadow-md" />
        <span className="absolute inset-x-0 bottom-0 grid bg-linear-to-t from-black/90 via-black/65 px-2.5 pt-7 pb-2 text-xs">
          <span className="font-extrabold text-amber">Part {series.episodeNumber + 1}</span>
          <span dir="auto" className="truncate font-semibold">
            {title}
          </span>
        </span>
      </button>
      <Button size="small" variant="accent" icon={Play} onClick={watchNext}>
        Watch Next
      </Button>
      <button
        type="button"
        title="Dismiss"
        aria-label="Dismiss"
        onClick={() => setReelFlag('watchNextDismissed', reel.id, true)}
        className="touch-target absolute top-1.5 right-1.5 grid size-6 place-items-center rounded-full bg-black/65"
      >
        <X aria-hidden size={14} />
      </button>
    </div>
  );
}
