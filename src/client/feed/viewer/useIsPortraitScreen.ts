/*
 * Exposes the portrait media query as an external store, so that components using the hook
 * re-render when the orientation changes.
 */
import { useSyncExternalStore } from 'react';

const upright = () => window.matchMedia('(orientation: portrait)');

function subscribe(onChange: () => void): () => void {
  const query = upright();
  query.addEventListener('change', onChange);
  return () => query.removeEventListener('change', onChange);
}

/** Whether the screen is higher than wide. */
export const useIsPortraitScreen = (): boolean => useSyncExternalStore(subscribe, () => upright().matches);
