import { useLayoutEffect } from 'react';

/** While `isShown`, toasts and full-height screens leave this many pixels free at the top. */
export function useTopStack(height: number, isShown: boolean): void {
  useLayoutEffect(() => {
    if (!isShown) return;
    const { style } = document.documentElement;
    style.setProperty('--top-stack', `${height}px`);
    return () => void style.removeProperty('--top-stack');
  }, [height, isShown]);
}
