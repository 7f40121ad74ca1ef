import { useEffect, useState } from 'react';

/** Longer than any overlay's exit animation. */
const EXIT_MS = 400;

/**
 * Returns the value, or the last truthy one for a moment after it is cleared, so that an overlay can animate out with its content.
 * With `keep`, the last value is never dropped, so the overlay stays mounted and keeps its state.
 */
export function useLast<Value>(value: Value | null | false, { keep = false } = {}): Value | null {
  const [last, setLast] = useState<Value | null>(null);
  if (value && value !== last) setLast(() => value);
  const isCleared = !value;
  useEffect(() => {
    if (!isCleared || keep) return;
    const timer = setTimeout(() => setLast(null), EXIT_MS);
    return () => clearTimeout(timer);
  }, [isCleared, keep]);
  return value || last;
}
