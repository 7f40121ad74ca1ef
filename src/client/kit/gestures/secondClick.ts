import { useEffect } from 'react';

/** Event times, in milliseconds. */
let clickedAt = 0;
let replacedAt = 0;

const markReplaced = (): void => {
  replacedAt = performance.now();
};

/** If the first click of a double click changed what is under the pointer, the second one must not reach the new control. */
function dropSecondClick(event: MouseEvent): void {
  if (event.detail < 2) clickedAt = event.timeStamp;
  else if (replacedAt > clickedAt) {
    event.preventDefault();
    event.stopPropagation();
  }
}
globalThis.window?.addEventListener('click', dropSecondClick, { capture: true });

/** For what covers or replaces other controls. Drops the second click of a double click that made it appear or disappear. */
export function useOwnClicks(isShown = true): void {
  useEffect(() => {
    if (!isShown) return;
    markReplaced();
    return markReplaced;
  }, [isShown]);
}
