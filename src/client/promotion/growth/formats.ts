import type { GrowthDashboardData } from '#/services/growthService.ts';

const DEFAULT_MINIMUM_KOBO = 500_000;

const naira = new Intl.NumberFormat('en-NG', { style: 'currency', currency: 'NGN', minimumFractionDigits: 0, maximumFractionDigits: 0 });
const grouped = new Intl.NumberFormat('en-NG');
const day = new Intl.DateTimeFormat('en-NG', { day: 'numeric', month: 'short', year: 'numeric' });

/** Formats 500000 as ₦5,000. */
export const formatKoboAsNaira = (kobo: number | undefined): string => naira.format(Math.max(0, Number(kobo) || 0) / 100);

export const formatWhole = (count: number | undefined): string => grouped.format(count ?? 0);

/** Formats epoch milliseconds or a date text as "5 Mar 2026". */
export function formatGrowthDate(value: number | string | null | undefined): string {
  const date = new Date(value || Number.NaN);
  return Number.isNaN(date.getTime()) ? 'Not set' : day.format(date);
}

/** Turns "growth_partner" into "Growth Partner". */
export const titleCase = (text: string | undefined): string =>
  (text ?? '').replaceAll('_', ' ').replace(/(^|\s)\S/g, (start) => start.toUpperCase());

/** Epoch milliseconds as the value of a `datetime-local` field, in the device's time zone. */
export function toDateTimeLocalValue(time: number | null | undefined): string {
  const date = new Date(time || Number.NaN);
  if (Number.isNaN(date.getTime())) return '';
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 16);
}

/** How far the available commissions are from the minimum payout. */
export function payoutProgress({ campaign, totals }: GrowthDashboardData) {
  const availableKobo = totals?.availableKobo ?? 0;
  const minimumKobo = campaign?.minPayoutKobo || DEFAULT_MINIMUM_KOBO;
  return {
    available: formatKoboAsNaira(availableKobo),
    minimum: formatKoboAsNaira(minimumKobo),
    remaining: formatKoboAsNaira(minimumKobo - availableKobo),
    percent: Math.min(100, Math.max(0, (availableKobo / Math.max(1, minimumKobo)) * 100)),
  };
}
