import { expect, test } from 'vitest';
import { ids, post } from '../testing/posts.ts';
import { mergeFirstPage, mergeRanked } from './homeFeedMerge.ts';
import { appendPage } from './pagedList.ts';

const published = { __localPublished: true };

/** "a b*" is two posts, of which b was just published from this device. */
const posts = (text: string) =>
  text
    .split(' ')
    .filter(Boolean)
    .map((name) => post(name.replace('*', ''), name.endsWith('*') ? published : {}));

test.each([
  ['drops reposts and old pages', 'repost a b c', 'c d', null, 'c d'],
  ['keeps just-published posts that the page lacks', 'new* old* a', 'old a', null, 'new old a'],
  ['puts the pinned post first, once', 'a b*', 'c a d', 'a', 'a b c d'],
])('a new first page %s', (_, current, page, pinned, expected) => {
  expect(ids(mergeFirstPage(posts(page), posts(current), pinned ? post(pinned) : null))).toBe(expected);
});

test('the ranked page replaces the first page and keeps posts added in between', () => {
  const current = posts('new* repost a b c');
  expect(ids(mergeRanked(posts('c x a'), posts('a b c'), current))).toBe('new c x a repost');
  expect(ids(mergeRanked(posts('c x a'), posts('a b c'), current, post('opened')))).toBe('opened new c x a repost');
});

test('the next page adds only unknown posts', () => {
  expect(ids(appendPage(posts('a b'), posts('b c c d')))).toBe('a b c d');
});
