import { useEffect, useState } from 'react';

/** Longer than any sheet takes to leave. */
const LEAVE_MS = 400;

/**
 * The value, and when it is gone the last one, so that its overlay can leave with it. Afterwards it is forgotten,
 * and with it what the overlay held, unless it is to be kept.
 */
export function useLast<Value>(value: Value | null | false, { keep = false } = {}): Value | null {
  const [last, setLast] = useState<Value | null>(null);
  if (value && value !== last) setLast(() => value);
  const isGone = !value;
  useEffect(() => {
    if (!isGone || keep) return;
    const timer = setTimeout(() => setLast(null), LEAVE_MS);
    return () => clearTimeout(timer);
  }, [isGone, keep]);
  return value || last;
}
