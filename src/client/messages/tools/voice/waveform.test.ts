/*
 * Pins all 24 bar heights for one id, so a changed formula fails here.
 */
import { expect, test } from 'vitest';
import { waveformOf } from './waveform.ts';

test('a message has the same waveform on every device', () => {
  expect(waveformOf('abc')).toEqual([17, 19, 22, 25, 10, 13, 15, 18, 21, 23, 9, 11, 14, 17, 19, 22, 24, 10, 13, 15, 18, 20, 23, 9]);
});
