import { useEffect, useState } from 'react';

const HIDE_AFTER_MS = 4000;

/** Hides a player's controls a few seconds after the last `show`, unless `isHeld`. */
export function useAutoHide(isHeld: boolean): { isVisible: boolean; show(): void } {
  const [shownAt, setShownAt] = useState<number | null>(0);
  useEffect(() => {
    if (shownAt === null || isHeld) return;
    const timer = setTimeout(() => setShownAt(null), HIDE_AFTER_MS);
    return () => clearTimeout(timer);
  }, [shownAt, isHeld]);
  // Rounded, so that a moving pointer re-renders the player four times a second at most.
  return { isVisible: shownAt !== null, show: () => setShownAt(Math.round(performance.now() / 250)) };
}
