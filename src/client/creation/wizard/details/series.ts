import type { PostRecord } from '#/shared/wire/posts.ts';

export interface ExistingSeries {
  seriesId: string;
  seriesTitle: string;
  totalEpisodes: number;
  nextEpisode: number;
}

const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

/** The series among the user's posts that still have an episode to come, by title. The server stores these records unchecked. */
export function openSeriesOf(posts: Pick<PostRecord, 'seriesInfo'>[]): ExistingSeries[] {
  const byId = new Map<string, ExistingSeries>();
  for (const { seriesInfo: info } of posts) {
    const [seriesId, seriesTitle] = [trimmed(info?.seriesId), trimmed(info?.seriesTitle)];
    const [episode, total] = [Number(info?.episodeNumber), Number(info?.totalEpisodes)];
    if (!seriesId || !seriesTitle || !Number.isInteger(episode) || !Number.isInteger(total) || episode < 1 || total < episode) continue;
    const known = byId.get(seriesId) ?? { seriesId, seriesTitle, totalEpisodes: 0, nextEpisode: 0 };
    byId.set(seriesId, {
      ...known,
      totalEpisodes: Math.max(known.totalEpisodes, total),
      nextEpisode: Math.max(known.nextEpisode, episode + 1),
    });
  }
  return [...byId.values()]
    .filter(({ nextEpisode, totalEpisodes }) => nextEpisode <= totalEpisodes)
    .sort((a, b) => a.seriesTitle.localeCompare(b.seriesTitle));
}
