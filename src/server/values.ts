/** Only texts and numbers become text; everything else that a client may send is empty. */
export function asText(value: unknown): string {
  return typeof value === 'string' ? value : typeof value === 'number' && Number.isFinite(value) ? String(value) : '';
}

/** A list's size from its query value: the leading whole number within the bounds, `fallback` for none or zero. */
export function clampLimit(value: string | null, fallback: number, min: number, max: number): number {
  const asked = Number.parseInt(value ?? '', 10);
  return asked ? Math.min(Math.max(asked, min), max) : fallback;
}

/** A whole number of the query, raised or lowered to the bounds. Zero counts; `fallback` stands for what is no number. */
export function wholeNumber(value: string | null, fallback: number, min: number, max = Number.MAX_SAFE_INTEGER): number {
  const asked = Number.parseInt(value ?? '', 10);
  return Number.isNaN(asked) ? fallback : Math.min(Math.max(asked, min), max);
}

/** The parsed JSON text, or the fallback when it is missing or broken. */
export function parseJson<T>(text: unknown, fallback: T): T {
  if (typeof text !== 'string' || text === '') return fallback;
  try {
    return (JSON.parse(text) ?? fallback) as T;
  } catch {
    return fallback;
  }
}
