import { bareHandle } from '#/shared/handle.ts';
import { onFirstUse } from '#/shared/onFirstUse.ts';

export { formatDate } from '#/shared/formatDate.ts';

const naira = onFirstUse(() => new Intl.NumberFormat('en-NG', { maximumFractionDigits: 2 }));
const exactNaira = onFirstUse(() => new Intl.NumberFormat('en-NG', { minimumFractionDigits: 2, maximumFractionDigits: 2 }));
const timeOfDay = onFirstUse(() => new Intl.DateTimeFormat(undefined, { hour: '2-digit', minute: '2-digit' }));
const graphemes = onFirstUse(() => new Intl.Segmenter());

/** The start of a text, at most `length` long. Does not split an emoji, except in Firefox below 125, which has no `Segmenter`. */
export const truncate = (text: string, length: number): string =>
  text.slice(0, Intl.Segmenter ? graphemes().segment(text).containing(length)?.index : length);

/** Formats 1500 as ₦1,500, or as ₦1,500.00 with `exact`. Takes naira: divide amounts in kobo by 100 first. */
export function formatNaira(amount: number, { exact = false } = {}): string {
  const sign = amount < 0 ? '-' : '';
  return `${sign}₦${(exact ? exactNaira : naira)().format(Math.abs(amount))}`;
}

/** The time of day in the device's own format, such as "09:41". */
export const formatTime = (time = Date.now()): string => timeOfDay().format(time);

interface CountFormat {
  /** "K" instead of "k". */
  upper?: boolean;
  /** 1.0k instead of 1k. */
  keepZero?: boolean;
}

/** 999, 1.2k, 3M: one decimal, rounded half up. A count just below a million shows as 1000k. */
export function formatCount(count: number | null | undefined, { upper = false, keepZero = false }: CountFormat = {}): string {
  if (!count || !Number.isFinite(count)) return '0';
  const [size, unit] = count >= 1_000_000 ? [1_000_000, 'M'] : [1_000, upper ? 'K' : 'k'];
  if (count < size) return String(count);
  // Rounds a count of tenths, because floating point would round 1.15 down.
  const tenths = Math.round(count / (size / 10)) / 10;
  return (keepZero ? tenths.toFixed(1) : String(tenths)) + unit;
}

/** Seconds as 0:42, 12:05 or 1:02:03. */
export function formatDuration(seconds: number | null | undefined): string {
  const whole = seconds && Number.isFinite(seconds) && seconds > 0 ? Math.floor(seconds) : 0;
  const pad = (value: number) => String(value).padStart(2, '0');
  const hours = Math.floor(whole / 3600);
  const minutes = Math.floor(whole / 60) % 60;
  return hours ? `${hours}:${pad(minutes)}:${pad(whole % 60)}` : `${minutes}:${pad(whole % 60)}`;
}

/** Seconds as 01:05. Minutes are not capped. */
export function formatClockTime(seconds: number | null | undefined): string {
  const whole = seconds && Number.isFinite(seconds) && seconds > 0 ? Math.floor(seconds) : 0;
  return [Math.floor(whole / 60), whole % 60].map((part) => String(part).padStart(2, '0')).join(':');
}

/** Time since a timestamp in epoch milliseconds: now, 5m, 3h, 2d, 4w, 13mo. */
export function formatAge(since: number, now = Date.now()): string {
  const minutes = Math.floor(Math.max(0, now - since) / 60_000);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  const weeks = Math.floor(days / 7);
  if (minutes < 1) return 'now';
  if (minutes < 60) return `${minutes}m`;
  if (hours < 24) return `${hours}h`;
  if (days < 7) return `${days}d`;
  if (weeks < 5) return `${weeks}w`;
  return `${Math.floor(days / 30)}mo`;
}

/** Returns "@amara" for both "amara" and "@amara", and "" when there is no handle. */
export function formatHandle(username: string | null | undefined): string {
  const handle = bareHandle(username);
  return handle && `@${handle}`;
}
