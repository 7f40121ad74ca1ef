import { expect, test } from 'vitest';
import { formatAge, formatCount, formatDuration, formatHandle, formatNaira, truncate } from './format.ts';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
const age = (ms: number) => formatAge(0, ms);

test.each([
  [formatNaira(24_500), '₦24,500'],
  [formatNaira(0.05), '₦0.05'],
  [formatNaira(-1500), '-₦1,500'],
  [formatNaira(4357, { exact: true }), '₦4,357.00'],
  [formatCount(undefined), '0'],
  [formatCount(999), '999'],
  [formatCount(1000), '1k'],
  [formatCount(1049), '1k'],
  [formatCount(1150), '1.2k'],
  [formatCount(999_950), '1000k'],
  [formatCount(1_050_000), '1.1M'],
  [formatCount(1000, { upper: true, keepZero: true }), '1.0K'],
  [formatDuration(Number.NaN), '0:00'],
  [formatDuration(42.9), '0:42'],
  [formatDuration(3723), '1:02:03'],
  [age(59_999), 'now'],
  [age(-5000), 'now'],
  [age(59 * MINUTE), '59m'],
  [age(23 * 60 * MINUTE), '23h'],
  [age(6 * DAY), '6d'],
  [age(34 * DAY), '4w'],
  [age(35 * DAY), '1mo'],
  [age(400 * DAY), '13mo'],
  [formatHandle(' @amara '), '@amara'],
  [formatHandle(null), ''],
  [truncate('Lagos', 5), 'Lagos'],
  [truncate('Lagos 🎉 tonight', 7), 'Lagos '],
  [truncate('Lagos 🇳🇬 tonight', 8), 'Lagos '],
  [truncate('Lagos 👩‍👩‍👧 tonight', 13), 'Lagos '],
  [truncate('S\u0323ade\u0301', 5), 'S\u0323ad'],
])('%s', (formatted, expected) => {
  expect(formatted).toBe(expected);
});
