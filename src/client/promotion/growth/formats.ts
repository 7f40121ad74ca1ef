import type { GrowthDashboardData } from '#/services/growthService.ts';
import { formatDate, formatNaira } from '#/services/lib/index.ts';

const DEFAULT_MINIMUM_KOBO = 500_000;

/** Formats 500000 as ₦5,000. */
export const formatKoboAsNaira = (kobo: number | undefined): string => formatNaira(Math.round(Math.max(0, Number(kobo) || 0) / 100));

export const formatWhole = (count: number | undefined): string => (count ?? 0).toLocaleString('en-NG');

/** Formats epoch milliseconds or a date text as "5 Mar 2026". */
export function formatGrowthDate(value: number | string | null | undefined): string {
  const date = new Date(value || Number.NaN);
  return Number.isNaN(date.getTime()) ? 'Not set' : formatDate(date.getTime());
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
