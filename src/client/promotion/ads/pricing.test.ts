/*
 * Holds prices, reach and budget parsing to exact figures, so a change in rounding or in the order
 * of the arithmetic fails a row.
 */
import { expect, test } from 'vitest';
import { formatNaira } from '#/services/lib/index.ts';
import { estimateReach, type Plan, parseBudget, priceOf } from './pricing.ts';

/**
 * The type asks for a budget and days, but the price of a pack ignores them.
 */
const pack = (packId: string): Plan => ({ mode: 'pack', packId, dailyBudget: 790, days: 30 });
const custom = (dailyBudget: number, days: number): Plan => ({ mode: 'custom', packId: 'pack_2', dailyBudget, days });

test.each([
  [pack('pack_1'), '₦790.00', '₦59.25', '₦849.25'],
  // 7.5 % is 326.775 naira, which floating point rounds down.
  [pack('pack_2'), '₦4,357.00', '₦326.77', '₦4,683.77'],
  [pack('pack_3'), '₦7,625.00', '₦571.88', '₦8,196.88'],
  [custom(790, 30), '₦23,700.00', '₦1,777.50', '₦25,477.50'],
  [custom(500, 1), '₦500.00', '₦37.50', '₦537.50'],
  [custom(15_000, 30), '₦450,000.00', '₦33,750.00', '₦483,750.00'],
])('prices %o at %s plus %s VAT', (plan, subtotal, tax, total) => {
  const price = priceOf(plan);
  expect([price.subtotal, price.tax, price.total].map((amount) => formatNaira(amount, { exact: true }))).toEqual([subtotal, tax, total]);
});

// ₦500 for one day is 500 of the 23,700 naira of the reference plan: 70,569 × 500 / 23,700 =
// 1,488.8, rounded to 1,489.
test.each([
  [790, 30, 70_569, 185_535],
  [500, 1, 1489, 3914],
  [15_000, 30, 1_339_918, 3_522_816],
])('₦%i a day for %i days reaches %i to %i people', (dailyBudget, days, low, high) => {
  expect(estimateReach({ dailyBudget, days })).toEqual({ low, high });
});

// 'naira' parses to NaN, which becomes 0 and is then raised to 500.
test.each([
  ['', 500],
  ['0', 500],
  ['499', 500],
  ['naira', 500],
  ['1250.75', 1250],
  ['60000', 60_000],
])('the typed budget "%s" becomes %i', (text, budget) => {
  expect(parseBudget(text)).toBe(budget);
});
