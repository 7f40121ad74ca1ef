/*
 * Pins down the edge cases of the clock time, caption preview and media URL helpers.
 */
import { expect, test } from 'vitest';
import { formatClockTime } from '#/services/lib/index.ts';
import { captionPreview, normalizeMediaUrl } from './reelFormat.ts';

// Fractions are cut off, minutes run past 59 instead of turning into hours, and negative or
// infinite input reads as zero.
test.each([
  [5.7, '00:05'],
  [6000, '100:00'],
  [-3, '00:00'],
  [Number.POSITIVE_INFINITY, '00:00'],
])('%d seconds read %s', (seconds, text) => {
  expect(formatClockTime(seconds)).toBe(text);
});

// Collapsed whitespace does not count as a cut. The drum emoji takes two UTF-16 units, so the last
// case proves that the limit counts code points and splits no character.
test.each([
  ['One\n\n\ntwo three ', 'One two three', false],
  ['One two three four', 'One two three', true],
  ['#AsoEbiInspiration #LagosFashionWeek @amara.designs', '#AsoEbiInspiration #LagosFashionWeek @amara.designs', false],
  ['🥁'.repeat(300), '🥁'.repeat(100), true],
])('caption preview %#', (caption, text, isCut) => {
  expect(captionPreview(caption)).toEqual({ text, isCut });
});

test.each([
  ['/café b.mp4', '/caf%C3%A9%20b.mp4'],
  ['/a%20b.mp4', '/a%20b.mp4'],
  ['/50%.mp4', '/50%.mp4'],
  [' blob:a b ', 'blob:a b'],
])('the media URL "%s" becomes "%s"', (url, normalized) => {
  expect(normalizeMediaUrl(url)).toBe(normalized);
});
