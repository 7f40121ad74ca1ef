/*
 * Checks the pixel version of each camera filter against recorded canvas results.
 */
import { expect, test } from 'vitest';
import { CAMERA_FILTERS, filterPixels } from './cameraFilters.ts';

/** What Chromium's canvas makes of two pixels with each filter's CSS. */
const EXPECTED = {
  none: [200, 100, 50, 255, 30, 180, 220, 255],
  warm: [195, 112, 63, 255, 74, 181, 200, 255],
  vivid: [252, 87, 4, 255, 0, 201, 255, 255],
  noir: [116, 116, 116, 255, 155, 155, 155, 255],
};

test.each(CAMERA_FILTERS)('the filter "$id" changes pixels as its CSS does', (filter) => {
  const pixels = new Uint8ClampedArray(EXPECTED.none);
  filterPixels(pixels, filter);
  const differences = EXPECTED[filter.id].map((value, index) => Math.abs(value - (pixels[index] ?? 0)));
  // One step of rounding is allowed: `warm` turns the first red of 200 into about 195.7, stored as
  // 196, where 195 is expected.
  expect(Math.max(...differences)).toBeLessThanOrEqual(1);
});
