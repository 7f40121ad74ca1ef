import { expect, test } from 'vitest';
import type { ReelItem } from '#/services/records.ts';
import { normalizeSeriesInfo, seriesOf } from './seriesInfo.ts';

const VALID = { seriesId: 's1', seriesTitle: 'Bus Stories', episodeNumber: 2, totalEpisodes: 2, isSeriesContent: true };

test.each([
  [{ seriesTitle: 'Test 2' }, true],
  [{ seriesTitle: 'N/A' }, true],
  [{ seriesTitle: 'Test' }, false],
  [{ seriesTitle: 'NULL' }, false],
  [{ seriesTitle: 'n-n-n' }, false],
  [{ seriesTitle: '!!' }, false],
  [{ seriesTitle: ['Bus Stories'] }, false],
  [{ seriesId: '  ' }, false],
  [{ episodeNumber: 3 }, false],
  [{ episodeNumber: 0 }, false],
  [{ totalEpisodes: 'Infinity' }, false],
  // Converting this one to a number throws.
  [{ episodeNumber: { valueOf: 1, toString: 1 } }, false],
])('a series with %j is usable: %s', (change, isUsable) => {
  expect(normalizeSeriesInfo({ ...VALID, ...change }) !== undefined).toBe(isUsable);
});

test('trims texts, reads numeric text and drops fields of the wrong type and pictures on other servers', () => {
  const next = { nextReelTitle: { a: 1 }, nextReelId: 7, nextReelPosterUrl: 'https://tracker.example/1.png' };
  const sent = { ...VALID, seriesId: ' s1 ', totalEpisodes: '5', ...next, extra: {} };
  expect(normalizeSeriesInfo(sent)).toEqual({ ...VALID, totalEpisodes: 5, nextReelId: '', nextReelTitle: '', nextReelPosterUrl: '' });
});

test('fills in the next episode from a reel of the same series and creator', () => {
  const episode = (id: string, creator: string, episodeNumber: number) =>
    ({
      id,
      creator: { id: creator },
      caption: `${id} caption`,
      posterUrl: `/${id}.jpg`,
      seriesInfo: { ...VALID, episodeNumber },
    }) as unknown as ReelItem;
  const first = episode('first', 'ada', 1);
  const impostor = episode('impostor', 'eve', 2);
  expect(seriesOf(first, [first, impostor])).toMatchObject({ nextReelId: '', episodes: [{ reel: first }] });
  expect(seriesOf(first, [first, impostor, episode('second', 'ada', 2)])).toMatchObject({
    nextReelId: 'second',
    nextReelTitle: 'second caption',
    nextReelPosterUrl: '/second.jpg',
  });
});
