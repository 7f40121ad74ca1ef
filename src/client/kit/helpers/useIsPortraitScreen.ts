/*
 * Tells a component whether the viewport is portrait, and re-renders it when that flips.
 */
import { useSyncExternalStore } from 'react';

const portraitQuery = () => window.matchMedia('(orientation: portrait)');

/**
 * Defined outside the hook, since React subscribes again whenever this function's identity
 * changes.
 */
function subscribe(onChange: () => void): () => void {
  const query = portraitQuery();
  query.addEventListener('change', onChange);
  return () => query.removeEventListener('change', onChange);
}

export const useIsPortraitScreen = (): boolean => useSyncExternalStore(subscribe, () => portraitQuery().matches);
