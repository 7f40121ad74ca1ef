import { expect, test } from 'vitest';
import { ids, post } from '../testing/posts.ts';
import { appendPage, mergeFirstPage, mergeRanked } from './homeFeedMerge.ts';

const published = { __localPublished: true };

/** "a b*": two posts, of which b was published from here. */
const posts = (text: string) =>
  text
    .split(' ')
    .filter(Boolean)
    .map((name) => post(name.replace('*', ''), name.endsWith('*') ? published : {}));

test.each([
  ['drops reposts and old pages', 'repost a b c', 'c d', null, 'c d'],
  ['keeps what was published from here until the answer has it', 'new* old* a', 'old a', null, 'new old a'],
  ['puts the pinned post first, once', 'a b*', 'c a d', 'a', 'a b c d'],
])('a new first page %s', (_, current, answer, pinned, expected) => {
  expect(ids(mergeFirstPage(posts(answer), posts(current), pinned ? post(pinned) : null))).toBe(expected);
});

test('the ranked page drops what it leaves out of the first, and keeps what came in since', () => {
  const current = posts('new* repost a b c');
  expect(ids(mergeRanked(posts('c x a'), posts('a b c'), current))).toBe('new c x a repost');
  expect(ids(mergeRanked(posts('c x a'), posts('a b c'), current, post('opened')))).toBe('opened new c x a repost');
});

test('a further page adds only what is not there yet', () => {
  expect(ids(appendPage(posts('a b'), posts('b c c d')))).toBe('a b c d');
});
