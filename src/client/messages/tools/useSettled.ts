import { useEffect, useState } from 'react';

const DOUBLE_TAP_MS = 500;

/**
 * False for a moment after `shown` has changed. A button that replaces another one waits for it, because a second tap on the
 * old button would press the new one.
 */
export function useSettled(shown: unknown): boolean {
  const [settled, setSettled] = useState<unknown>();
  useEffect(() => {
    const timer = setTimeout(setSettled, DOUBLE_TAP_MS, shown);
    return () => clearTimeout(timer);
  }, [shown]);
  return settled === shown;
}
