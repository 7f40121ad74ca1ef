import { useLayoutEffect } from 'react';

/** What every mounted caller asks for, newest last. */
const heights: { height: number }[] = [];

function apply(): void {
  document.documentElement.style.setProperty('--top-stack', `${heights.at(-1)?.height ?? 0}px`);
}

/** While `isShown`, toasts and full-height screens leave this many more pixels free at the top. The newest caller decides. */
export function useTopStack(height: number, isShown: boolean): void {
  useLayoutEffect(() => {
    if (!isShown) return;
    const entry = { height };
    heights.push(entry);
    apply();
    return () => {
      heights.splice(heights.indexOf(entry), 1);
      apply();
    };
  }, [height, isShown]);
}
