/*
 * Checks badgesAt for a 20-second video, where the middle badge spans seconds 9 to 14 and, if
 * monetized, invites between seconds 11 and 12.5.
 */
import { expect, test } from 'vitest';
import { badgesAt } from './watermark.ts';

test.each([
  [1, true, { opening: 0.85, middle: 0 }],
  [2.25, true, { opening: 0.425 }],
  [9, true, { opening: 0, middle: 0 }],
  [10.5, true, { middle: 0.85, invites: false }],
  [12, true, { middle: 0.85, invites: true }],
  [12, false, { invites: false }],
  [14, true, { middle: 0 }],
])('at second %d of 20, monetized: %s', (seconds, isMonetized, expected) => {
  expect(badgesAt(seconds, 20, isMonetized)).toMatchObject(expected);
});
