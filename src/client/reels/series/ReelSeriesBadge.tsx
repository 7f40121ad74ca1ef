import { ChevronRight, Layers } from 'lucide-react';
import type { ReelItem } from '#/services/records.ts';
import { ReelChip } from '../overlay/ReelChip.tsx';
import { openReelSheet } from '../reelsScreen.ts';
import { normalizeSeriesInfo } from './seriesInfo.ts';

/** Names the series that a reel belongs to, and opens its episode list. */
export function ReelSeriesBadge({ reel }: { reel: ReelItem }) {
  const series = normalizeSeriesInfo(reel.seriesInfo);
  if (!series?.isSeriesContent) return null;
  return (
    <ReelChip icon={Layers} title="Tap to view all series episodes" onClick={() => openReelSheet('episodes', reel)}>
      <span dir="auto" className="max-w-45 truncate font-extrabold sm:max-w-55">
        {series.seriesTitle}
      </span>
      <span className="text-soft tabular-nums">
        • Part {series.episodeNumber} of {series.totalEpisodes}
      </span>
      <ChevronRight aria-hidden size={14} className="-mr-1 shrink-0" />
    </ReelChip>
  );
}
