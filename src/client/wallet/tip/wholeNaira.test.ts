import { expect, test } from 'vitest';
import { wholeNaira } from './wholeNaira.ts';

test.each([
  ['5000', 5000],
  ['5,000', 5000],
  ['1,250,000', 1_250_000],
  ['500.50', 500],
  ['5,000.00', 5000],
  ['500,50', 500],
  ['1,5', 1],
  ['5.000', 5],
  ['007', 7],
  ['.', 0],
  ['', 0],
])('%j is %i naira', (text, naira) => {
  expect(wholeNaira(text)).toBe(naira);
});
