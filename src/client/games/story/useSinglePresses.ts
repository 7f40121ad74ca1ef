import { type KeyboardEvent, type MouseEvent, useEffect, useRef } from 'react';

const DOUBLE_TAP_MS = 400;

/**
 * For choices that replace one another in the same place. Spread the result on their parent: a double tap or a held key then
 * makes only the first choice. `shown` changes with the choices.
 */
export function useSinglePresses(shown: unknown) {
  const shownAt = useRef(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: notes when `shown` changes
  useEffect(() => {
    shownAt.current = performance.now();
  }, [shown]);
  return {
    onClickCapture(event: MouseEvent) {
      // A click by keyboard has no detail.
      if (event.detail > 0 && event.timeStamp - shownAt.current < DOUBLE_TAP_MS) event.stopPropagation();
    },
    onKeyDown(event: KeyboardEvent) {
      if (event.repeat && [' ', 'Enter'].includes(event.key)) event.preventDefault();
    },
  };
}
