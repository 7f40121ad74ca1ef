/*
 * Checks the picker's emoji functions, the built-in pictures and the requests to the GIF service.
 * The service is replaced by stubs for the environment and for fetch, so no test needs a network.
 * The emoji keywords and the picture files are the real ones, which makes these tests fail when a
 * listed file is gone.
 */
import { existsSync } from 'node:fs';
import { afterEach, expect, test, vi } from 'vitest';
import { builtInGifs, builtInStickers } from './builtInPictures.ts';
import { findEmojis, loadEmojiKeywords, withTone } from './emojis.ts';
import { gifQuery, searchPictures } from './gifSearch.ts';

// Without this, the stubbed service settings and fetch would carry over into later tests.
afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

// The rows add a tone, replace one, drop the variation selector, keep the emoji for an empty tone,
// and pass by an emoji that takes none.
test.each([
  ['👍', '🏾', '👍🏾'],
  ['👍🏾', '🏻', '👍🏻'],
  ['✌️', '🏿', '✌🏿'],
  ['✌️', '', '✌️'],
  ['🔥', '🏾', '🔥'],
])('%s with the tone "%s" is %s', (emoji, tone, expected) => {
  expect(withTone(emoji, tone)).toBe(expected);
});

test('emojis are found by the beginning of a word, in every category', async () => {
  const keywords = await loadEmojiKeywords();
  const found = (search: string) => findEmojis(search, keywords);
  // Other emojis have the word as well, so only these three are required, in any order.
  expect(found('heart')).toEqual(expect.arrayContaining(['❤️', '💔', '😍']));
  // The leading space and the capital letter show that the query is trimmed and lowercased.
  expect(found(' Nigeria')).toEqual(['🇳🇬']);
  expect(found('🔥')).toEqual(['🔥']);
  expect(found('qqq')).toEqual([]);
});

test('the built-in GIFs are filtered by chip and text, and every built-in picture has its file', () => {
  expect(builtInGifs('Afrobeats', '')).toHaveLength(5);
  expect(builtInGifs('Happy', '')).toEqual([]);
  // Both ng2 and g3 match, but they share the clip no-wahala, so only the earlier row is left.
  expect(builtInGifs('All', 'WAHALA').map(({ id }) => id)).toEqual(['ng2']);
  const pictures = [...builtInGifs('All', ''), ...['coffee', 'memes', 'animals', 'lifestyle'].flatMap(builtInStickers)];
  // Compares the pictures without a file to an empty list, so a failure names them. The path is
  // relative to the directory the tests run in.
  expect(pictures.filter(({ url }) => !existsSync(`public${url}`))).toEqual([]);
});

/**
 * Works because searchPictures reads its settings at each call, not on import. Returns the mock so
 * that a test can look at the requested URL.
 */
function stubService(key: string, body: unknown) {
  vi.stubEnv('VITE_GIF_SERVICE_ORIGIN', 'https://gifs.test');
  vi.stubEnv('VITE_GIF_SERVICE_KEY', key);
  const fetch = vi.fn(async (_url: string) => Response.json(body));
  vi.stubGlobal('fetch', fetch);
  return fetch;
}

test.each([
  ['gifs', gifQuery(' ', 'All'), '/v1/gifs/trending?api_key=k&limit=60&rating=g'],
  ['gifs', gifQuery('', '🇳🇬 Naija Vibes'), '/v1/gifs/search?api_key=k&q=Naija%20Vibes&limit=60&rating=g'],
  ['gifs', gifQuery('a&b', 'Dance'), '/v1/gifs/search?api_key=k&q=a%26b&limit=60&rating=g'],
  ['stickers', 'food', '/v1/stickers/search?api_key=k&q=food&limit=48&rating=g'],
] as const)('%s for "%s" are requested from %s', async (kind, query, path) => {
  // There is no fixed_height here, so the original must win over the downsized one. The second
  // item has no images and must be left out.
  const images = { original: { url: 'original' }, downsized: { url: 'downsized' } };
  const fetch = stubService('k', { data: [{ id: '1', title: 'One', images }, { id: 'no picture' }] });
  expect(await searchPictures(kind, query)).toEqual([{ id: '1', title: 'One', url: 'original' }]);
  expect(fetch.mock.lastCall?.[0]).toBe(`https://gifs.test${path}`);
});

test('a refusal finds nothing, and without a key nothing is requested', async () => {
  // This reply has status 200 but no data list; reading it throws inside searchPictures, whose
  // catch gives the empty list.
  stubService('k', { message: 'Unauthorized' });
  expect(await searchPictures('gifs', 'dance')).toEqual([]);
  // Replaces the first mock, so the last check counts only the search made without a key.
  const fetch = stubService('', { data: [] });
  expect(await searchPictures('gifs', 'dance')).toEqual([]);
  expect(fetch).not.toHaveBeenCalled();
});
