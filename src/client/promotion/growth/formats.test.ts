/*
 * Checks the dashboard's formatters and the payout progress, mostly at their edges.
 */
import { expect, test } from 'vitest';
import { formatGrowthDate, formatKoboAsNaira, payoutProgress, titleCase, toDateTimeLocalValue } from './formats.ts';

// Dates are built from local parts, with month 2 being March, so the results hold in any time
// zone. The largest number is beyond the range of dates and must give an empty text, not an
// exception.
test.each([
  [formatKoboAsNaira(500_000), '₦5,000'],
  [formatKoboAsNaira(-100), '₦0'],
  [formatKoboAsNaira(undefined), '₦0'],
  [formatGrowthDate(new Date(2026, 2, 5).getTime()), '5 Mar 2026'],
  [formatGrowthDate('not a date'), 'Not set'],
  [formatGrowthDate(null), 'Not set'],
  [titleCase('creator_tools_subscription'), 'Creator Tools Subscription'],
  [toDateTimeLocalValue(new Date(2026, 2, 5, 9, 7, 30).getTime()), '2026-03-05T09:07'],
  [toDateTimeLocalValue(null), ''],
  [toDateTimeLocalValue(Number.MAX_VALUE), ''],
])('formats as "%s"', (formatted, expected) => {
  expect(formatted).toBe(expected);
});

const totals = { referrals: 0, qualifyingPurchases: 0, pendingKobo: 0 };

test.each([
  ['no data', {}, { minimum: '₦5,000', remaining: '₦5,000', percent: 0 }],
  ['the default minimum', { totals: { ...totals, availableKobo: 250_000 } }, { minimum: '₦5,000', remaining: '₦2,500', percent: 50 }],
  [
    'more than the minimum',
    { campaign: { minPayoutKobo: 100_000 }, totals: { ...totals, availableKobo: 250_000 } },
    { minimum: '₦1,000', remaining: '₦0', percent: 100 },
  ],
])('payout progress with %s', (_, dashboard, expected) => {
  // Leaves the available amount unchecked. In the last case, 250,000 of 100,000 kobo would be 250
  // percent and is capped at 100.
  expect(payoutProgress(dashboard)).toMatchObject(expected);
});
