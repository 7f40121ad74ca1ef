const query = () => window.matchMedia('(prefers-reduced-motion: reduce)');

/** For motion that is started from script. The theme already stops CSS animations. */
export const prefersReducedMotion = (): boolean => query().matches;

/** Returns the unsubscribe function. */
export function onReducedMotionChange(listener: () => void): () => void {
  const list = query();
  list.addEventListener('change', listener);
  return () => list.removeEventListener('change', listener);
}
