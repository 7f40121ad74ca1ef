/*
 * Checks the journal's plain functions without rendering a component: paths, categories, filters,
 * swipes, merging and dates. The built-in articles serve as test data, so a change to their ids,
 * categories or order can change the expected results.
 */
import { expect, test } from 'vitest';
import type { JournalPost } from '#/services/journalService.ts';
import { swipeDirection } from './ArticleView.tsx';
import { JOURNAL_FALLBACK_POSTS, mergeFallbackArticle } from './builtInArticles.ts';
import { categoriesOf, filterPosts, NO_FILTER } from './JournalListing.tsx';
import { formatJournalDate } from './untrusted.ts';
import { slugFromPath } from './useJournal.ts';

// The last path ends in a broken percent sequence, on which `decodeURIComponent` throws; the raw
// text is expected instead.
test.each([
  ['/blog', ''],
  ['/blog//', ''],
  ['/', ''],
  ['/elsewhere/some-slug', ''],
  ['/blog/some%20slug', 'some slug'],
  ['/blog/some-slug/more', 'some-slug'],
  ['/blog/%E0%A4%A', '%E0%A4%A'],
])('the path %s shows the article "%s"', (path, slug) => {
  expect(slugFromPath(path)).toBe(slug);
});

test('offers each category once, in alphabetical order', () => {
  const categories = ['All', 'African Digital Culture', 'Creator Playbook', 'Culture & Entertainment', 'Money & Monetisation'];
  expect(categoriesOf(JOURNAL_FALLBACK_POSTS)).toEqual(categories);
});

// Each row overrides part of `NO_FILTER`. The first shows that case and a trailing space do not
// matter, the last that both conditions must hold.
test.each([
  [{ query: 'PLAYBOOK ' }, ['blog_viral_people', 'blog_more_than_content']],
  [{ category: 'Money & Monetisation' }, ['blog_charge_for_work']],
  [{ category: 'Money & Monetisation', query: 'playbook' }, []],
])('the filter %j', (filter, ids) => {
  expect(filterPosts(JOURNAL_FALLBACK_POSTS, { ...NO_FILTER, ...filter }).map(({ id }) => id)).toEqual(ids);
});

// Moving left gives 1 and right gives -1. A movement of 80 pixels is too short, and 100 across
// with 70 down is too slanted.
test.each([
  [-100, 30, 1],
  [100, -30, -1],
  [-80, 0, 0],
  [-100, 70, 0],
])('a movement by %i and %i pixels turns the page by %i', (dx, dy, direction) => {
  expect(swipeDirection(dx, dy)).toBe(direction);
});

test.each([
  ['plain paragraphs', false],
  [undefined, false],
  ['> “A quote.” — Wumble', true],
  [':::conversation\nWumble: Hello\n:::', true],
])('a loaded version of a built-in article with the body %j', (bodyMarkdown, keepsBody) => {
  const [builtIn] = JOURNAL_FALLBACK_POSTS as [JournalPost];
  // The newer title must survive the merge, while the empty cover must be filled in.
  const loaded = { ...builtIn, title: 'Newer', coverImageUrl: '', bodyMarkdown } as JournalPost;
  const { coverImageUrl } = builtIn;
  expect(mergeFallbackArticle(loaded)).toEqual({ ...loaded, coverImageUrl, bodyMarkdown: keepsBody ? bodyMarkdown : builtIn.bodyMarkdown });
  expect(mergeFallbackArticle({ ...loaded, slug: 'unknown' })).toEqual({ ...loaded, slug: 'unknown' });
});

test('an article without a valid date shows the journal instead', () => {
  expect([null, undefined, 'soon', Number.POSITIVE_INFINITY].map(formatJournalDate)).toEqual(Array(4).fill('Kelumi Journal'));
  // Checks only the year, which leaves the wording of the date open.
  expect(formatJournalDate('2026-03-09T12:00:00Z')).toContain('2026');
});
