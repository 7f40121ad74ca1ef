/** Converts untrusted input to a string. Anything but a string or a finite number becomes "". */
export function asText(value: unknown): string {
  return typeof value === 'string' ? value : typeof value === 'number' && Number.isFinite(value) ? String(value) : '';
}

/** Parses a `limit` query value and clamps it. Returns `fallback` if it is missing, not a number or zero. */
export function clampLimit(value: string | null, fallback: number, min: number, max: number): number {
  const parsed = Number.parseInt(value ?? '', 10);
  return parsed ? Math.min(Math.max(parsed, min), max) : fallback;
}

/** Like `clampLimit`, but zero is clamped instead of replaced by `fallback`. */
export function wholeNumber(value: string | null, fallback: number, min: number, max = Number.MAX_SAFE_INTEGER): number {
  const parsed = Number.parseInt(value ?? '', 10);
  return Number.isNaN(parsed) ? fallback : Math.min(Math.max(parsed, min), max);
}

/** The parsed JSON text, or the fallback when it is missing or invalid. */
export function parseJson<T>(text: unknown, fallback: T): T {
  if (typeof text !== 'string' || text === '') return fallback;
  try {
    return (JSON.parse(text) ?? fallback) as T;
  } catch {
    return fallback;
  }
}

export type Fields = Record<string, unknown>;

/** Returns the value if it is a plain object, else `{}`. */
export const asFields = (value: unknown): Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Fields) : {};
