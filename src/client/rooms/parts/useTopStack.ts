import { useLayoutEffect } from 'react';

/** Publishes how much a room covers at the top of the screen. Toasts and a conversation's header leave that room free. */
export function useTopStack(height: number, isShown: boolean): void {
  useLayoutEffect(() => {
    if (!isShown) return;
    const { style } = document.documentElement;
    style.setProperty('--top-stack', `${height}px`);
    return () => void style.removeProperty('--top-stack');
  }, [height, isShown]);
}
