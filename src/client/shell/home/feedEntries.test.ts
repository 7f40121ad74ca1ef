/*
 * Checks the order of Home's entries and which posts pass its filter. The order is compared as a
 * short string in which posts are numbered from 1, so a misplaced suggestion is easy to spot.
 */
import { expect, test } from 'vitest';
import { post } from '#/services/testing/posts.ts';
import { feedEntries, visibleIds } from './feedEntries.ts';

const outline = (postCount: number, reelCount: number): string =>
  feedEntries(
    Array.from({ length: postCount }, (_, index) => String(index + 1)),
    reelCount,
  )
    .map((entry) => (entry.kind === 'post' ? entry.key : entry.kind === 'reel' ? `reel${entry.reelIndex}` : entry.kind))
    .join(' ');

// With 12 posts and 2 reels, position 5 gives slot 1 and reel1, while position 10 gives slot 2,
// which wraps round to reel0.
test.each([
  [1, 3, '1 people'],
  [4, 3, '1 people 2 reel0 3 support 4'],
  [12, 2, '1 people 2 3 support 4 5 reel1 6 7 8 9 10 reel0 11 12'],
  [5, 0, '1 people 2 3 support 4 5'],
])('%i posts and %i reels', (postCount, reelCount, expected) => {
  expect(outline(postCount, reelCount)).toBe(expected);
});

// The people entry is left out because its fixed key keeps it after the first post, whichever post
// that is.
test('a post added on top moves no post past a reel or the support suggestion', () => {
  const ids = [...'abcdefghijkl'];
  const keys = (postIds: string[]) => feedEntries(postIds, 2).flatMap(({ key, kind }) => (kind === 'people' ? [] : key));
  const [before, after] = [keys(ids), keys(['new', ...ids])];
  expect(after.filter((key) => before.includes(key))).toEqual(before.filter((key) => after.includes(key)));
});

// Both c and d are muted, but d is in `kept`, so it stays visible and searchable.
test('search matches caption, author and location; muted authors are hidden unless their card offers Undo', () => {
  const posts = [post('a', { caption: 'Jọ́lọ́f at noon' }), post('b', { location: 'Accra, GHANA' }), post('c'), post('d')];
  const canShow = (account: string) => account !== 'author of c' && account !== 'author of d';
  const seen = (search: string) => visibleIds(posts, { search, canShow, kept: ['d'] }).join(' ');
  expect(seen('')).toBe('a b d');
  expect(seen('JOLOF')).toBe('a');
  expect(seen('ghana ')).toBe('b');
  expect(seen('by_d')).toBe('d');
});
