import { formatCount } from '#/services/lib/index.ts';

/** Seconds as 01:05. Minutes are not capped. */
export function formatClockTime(seconds: number | null | undefined): string {
  const whole = seconds && Number.isFinite(seconds) && seconds > 0 ? Math.floor(seconds) : 0;
  return [Math.floor(whole / 60), whole % 60].map((part) => String(part).padStart(2, '0')).join(':');
}

/** 999, 1.0K, 12.3M. */
export const formatCompactCount = (count: number | null | undefined): string => formatCount(count, { upper: true, keepZero: true });

/** Escapes spaces and non-ASCII letters without escaping them twice. A malformed URL is only trimmed. */
export function normalizeMediaUrl(url: string | null | undefined): string {
  const trimmed = (url ?? '').trim();
  if (/^(data|blob):/.test(trimmed)) return trimmed;
  try {
    return encodeURI(decodeURI(trimmed));
  } catch {
    return trimmed;
  }
}
