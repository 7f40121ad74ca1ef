import { knownPicture } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';

/** A series record whose fields have been checked. Missing texts are empty. */
interface Series {
  seriesId: string;
  seriesTitle: string;
  episodeNumber: number;
  totalEpisodes: number;
  isSeriesContent: boolean;
  nextReelId: string;
  nextReelTitle: string;
  nextReelPosterUrl: string;
}

/** Matched against the title's letters and digits. */
const PLACEHOLDER_TITLE = /^(|n{2,}|undefined|null|none|unknown|placeholder|test)$/;

const text = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');
const number = (value: unknown): number => (typeof value === 'number' || typeof value === 'string' ? Number(value) : Number.NaN);

/** The server stores whatever JSON the author sent, so only fields of the expected type are kept. */
export function normalizeSeriesInfo(value: unknown): Series | undefined {
  if (typeof value !== 'object' || value === null) return;
  const sent: Partial<Record<keyof Series, unknown>> = value;
  const series: Series = {
    seriesId: text(sent.seriesId),
    seriesTitle: text(sent.seriesTitle),
    episodeNumber: number(sent.episodeNumber),
    totalEpisodes: number(sent.totalEpisodes),
    isSeriesContent: sent.isSeriesContent === true,
    nextReelId: text(sent.nextReelId),
    nextReelTitle: text(sent.nextReelTitle),
    nextReelPosterUrl: knownPicture(text(sent.nextReelPosterUrl)) ?? '',
  };
  const { seriesId, seriesTitle, episodeNumber, totalEpisodes } = series;
  const isNamed = seriesId !== '' && !PLACEHOLDER_TITLE.test(seriesTitle.toLowerCase().replace(/[^a-z0-9]/g, ''));
  const isNumbered = episodeNumber >= 1 && totalEpisodes >= episodeNumber && Number.isFinite(totalEpisodes);
  return isNamed && isNumbered ? series : undefined;
}

export interface Episode {
  reel: ReelItem;
  episodeNumber: number;
}

/**
 * A reel's series and its loaded episodes, with a missing next episode filled in from them. Anyone can copy a series id,
 * so only reels by the same creator count.
 */
export function seriesOf(reel: ReelItem, loaded: ReelItem[]): (Series & { episodes: Episode[] }) | undefined {
  const series = normalizeSeriesInfo(reel.seriesInfo);
  if (!series?.isSeriesContent) return;
  const episodes = loaded.flatMap((other) => {
    const info = other.creator.id === reel.creator.id ? normalizeSeriesInfo(other.seriesInfo) : undefined;
    return info?.seriesId === series.seriesId ? [{ reel: other, episodeNumber: info.episodeNumber }] : [];
  });
  const next = episodes.find((episode) =>
    series.nextReelId ? episode.reel.id === series.nextReelId : episode.episodeNumber === series.episodeNumber + 1,
  )?.reel;
  return {
    ...series,
    episodes,
    nextReelId: series.nextReelId || next?.id || '',
    nextReelTitle: series.nextReelTitle || next?.caption || '',
    nextReelPosterUrl: series.nextReelPosterUrl || (next && coverOf(next)) || '',
  };
}

/** A video's poster, or a photo reel's first picture. */
export const coverOf = ({ posterUrl, mediaType, mediaUrls }: ReelItem): string | undefined =>
  posterUrl || (mediaType === 'video' ? undefined : mediaUrls[0]);
