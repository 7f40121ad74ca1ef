import { expect, test } from 'vitest';
import type { PostType, PublishPayload } from '../../publish/payload.ts';
import { NO_EDITS, type WizardMediaItem } from '../selection.ts';
import { buildPublishPayload, NO_DETAILS, type PostDetails, refusalOf } from './postDetails.ts';
import { openSeriesOf } from './series.ts';

const itemsOf = (names: string): WizardMediaItem[] =>
  names.split(' ').map((url) => ({ ...NO_EDITS, url, type: url.startsWith('video') ? 'video' : 'image' }));

const walks = { seriesId: 'series_1', seriesTitle: 'Walks', totalEpisodes: 5, nextEpisode: 3 };

test.each<[PostType, string, Partial<PostDetails>, Partial<PublishPayload>]>([
  ['post', 'photo', { price: '500' }, { mediaType: 'image', category: 'General', ecommercePrice: undefined, seriesInfo: undefined }],
  ['post', 'photo video', {}, { mediaType: 'carousel', mediaUrls: ['photo', 'video'] }],
  ['post', 'video photo', { categories: ['NCB'] }, { mediaType: 'video', categories: [], category: 'General' }],
  ['post', 'photo', { isEcommerce: true, price: '5,000' }, { isEcommerce: true, ecommercePrice: '5,000' }],
  ['reels', 'video', { categories: ['Military', 'Science'] }, { categories: ['Military', 'Science'], category: 'Military' }],
  ['status', 'a', { caption: 'Plain', isSeries: true, seriesTitle: 'Left over' }, { caption: 'Plain', seriesInfo: undefined }],
  ['status', 'a b c', { writeUps: { c: 'Three', b: ' Two ', removed: 'Gone' } }, { caption: 'Two\n\nThree' }],
  ['status', 'a b', { caption: 'One', writeUps: { b: 'Two' } }, { caption: 'One\n\nTwo' }],
  [
    'reels',
    'video',
    { isSeries: true, seriesTitle: ' Steps ', nextTitle: ' ' },
    { seriesInfo: { seriesId: expect.stringMatching(/^series_./), seriesTitle: 'Steps', totalEpisodes: 3, nextReelTitle: undefined } },
  ],
  [
    'post',
    'video',
    { isSeries: true, existingSeries: walks, episodeNumber: 3, nextTitle: 'Home' },
    { seriesInfo: { seriesId: 'series_1', episodeNumber: 3, totalEpisodes: 5, isSeriesContent: true, nextReelTitle: 'Home' } },
  ],
])('the payload of a %s of "%s" with %j', (type, items, details, expected) => {
  expect(buildPublishPayload(type, itemsOf(items), { ...NO_DETAILS, ...details })).toMatchObject(expected);
});

test.each<[Partial<PostDetails>, string | undefined]>([
  [{ isSeries: true, seriesTitle: ' ' }, 'Enter a title'],
  [{ isSeries: true, seriesTitle: 'Steps', episodeNumber: 4 }, 'Episode number'],
  [{ isSeries: true, seriesTitle: 'Steps', episodeNumber: 1.5 }, 'Episode number'],
  [{ isSeries: true, existingSeries: walks, episodeNumber: 5 }, undefined],
  ...['5k', '2,500 - 3,000', '2,50', '1.000.000', '-5', '', '0', '₦0.00'].map((price): [object, string] => [
    { isEcommerce: true, price },
    'one number',
  ]),
  ...['5000', ' ₦1,250,000.50 ', '0.50'].map((price): [object, undefined] => [{ isEcommerce: true, price }, undefined]),
])('%j is refused with: %s', (details, refusal) => {
  expect(refusalOf('post', { ...NO_DETAILS, ...details })).toEqual(refusal && expect.stringContaining(refusal));
});

test('only well-formed series with an episode to come are offered', () => {
  const episodes: [string, number, number][] = [
    ['Walks', 2, 4],
    ['Walks', 1, 6],
    ['Finished', 2, 2],
    ['Broken', 3, 1],
    [' ', 1, 2],
    ['Art', 1, 2],
  ];
  const posts = episodes.map(([id, episodeNumber, totalEpisodes]) => ({
    seriesInfo: { seriesId: id, seriesTitle: id, episodeNumber, totalEpisodes },
  }));
  expect(openSeriesOf([{}, ...posts])).toMatchObject([
    { seriesId: 'Art', nextEpisode: 2 },
    { seriesId: 'Walks', nextEpisode: 3, totalEpisodes: 6 },
  ]);
});
