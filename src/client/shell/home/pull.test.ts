/*
 * Pins the curve and the limits of pull-to-refresh.
 */
import { expect, test } from 'vitest';
import { isPulledFarEnough, mayPull, pullHeight } from './pull.ts';

// For 104 pixels, 79 ** 0.82 * 1.4 is about 50.4: it rounds to 50 yet exceeds the threshold. At
// 400 the cap of 75 applies.
test.each([
  [25, 0, false],
  [100, 48, false],
  [104, 50, true],
  [400, 75, true],
])('a pull of %i pixels makes the indicator %i pixels high', (travel, height, refreshes) => {
  expect(Math.round(pullHeight(travel))).toBe(height);
  expect(isPulledFarEnough(pullHeight(travel))).toBe(refreshes);
});

test('a pull starts only at the top of a page that has stopped scrolling', () => {
  expect(mayPull(0, 1000, 1351)).toBe(true);
  expect(mayPull(0, 1000, 1350)).toBe(false);
  expect(mayPull(1, 0, 9999)).toBe(false);
});
