/*
 * Checks how the accepted phone number forms are rewritten and which are refused, and that
 * duplicates go before the list is cut.
 */
import { expect, test } from 'vitest';
import { normalizeContactPhone, numbersToMatch } from './suggestions.ts';

test.each([
  [' +233 (24) 123-4567', '+233241234567'],
  ['002712345678', '+2712345678'],
  ['0803 123 4567', '+2348031234567'],
  ['2348031234567', '+2348031234567'],
  ['+123456', ''],
  ['803 123 4567', ''],
])('"%s" is matched as "%s"', (number, expected) => {
  expect(normalizeContactPhone(number)).toBe(expected);
});

test('only the first fifty distinct numbers leave the device', () => {
  const numbers = Array.from({ length: 60 }, (_, index) => `+23480312345${10 + index}`);
  // The leading national number normalizes to the first generated one, so it must add no entry,
  // and "none" must not use up a place.
  expect(numbersToMatch(['08031234510', 'none', ...numbers])).toEqual(numbers.slice(0, 50));
});
