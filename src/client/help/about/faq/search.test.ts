/*
 * Checks the FAQ data and its search against the real articles, not samples, so a change to the
 * texts can change the numbers expected here.
 */
import { expect, test } from 'vitest';
import { FAQ_DATA } from './articles.ts';
import { searchFaqArticles } from './search.ts';

const found = (text: string) => searchFaqArticles(text).map(({ question }) => question);

test('the help centre holds every article and list', () => {
  expect(FAQ_DATA.map(({ items }) => items.length)).toEqual([3, 5, 4, 3, 8, 2, 2, 1, 3]);
  const lists = FAQ_DATA.flatMap(({ items }) => items.flatMap(({ content }) => content.filter((text) => text.includes('•'))));
  expect(lists).toHaveLength(19);
  // The dot does not match a line break, so each line needs its own bullet and some text. The
  // group after the first line allows one to nine more.
  for (const list of lists) expect(list).toMatch(/^• .+(\n• .+){1,9}$/);
});

// The blank finds all 31 articles, the sum of the lengths above.
test.each([
  ['a blank', ' ', 31],
  ['the name of a category', 'Getting Started', 0],
  ['the name of a category', 'Wallet & Payments', 0],
  ['the name of a category', 'AI Features', 0],
  ['a suggested word that no article holds', 'payout', 0],
  ['a word across two lines of a list', 'username\n• a password', 1],
  ['a question in other letters', 'NEED MORE HELP?', 1],
])('searching for %s: "%s"', (_, text, count) => {
  expect(found(text)).toHaveLength(count);
});

test('a search ignores case and the blank that a phone keyboard adds', () => {
  expect(found('Wallet ')).toEqual(found('wallet'));
  // Matches keep the order of FAQ_DATA.
  expect(searchFaqArticles('badge')[0]).toMatchObject({ category: 'Creator Badges', question: 'What is a Creator Badge?' });
  expect(found('comment').length).toBeGreaterThan(0);
});
