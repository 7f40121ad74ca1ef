import { useLayoutEffect } from 'react';

const DOUBLE_TAP_MS = 400;
const DOUBLE_TAP_PX = 30;

let first = { time: 0, x: 0, y: 0 };
let replacedAt = 0;

const markReplaced = (): void => {
  replacedAt = performance.now();
};

/** `detail` counts the clicks of a mouse, but is 1 for every tap. */
const isDoubleTap = (event: MouseEvent): boolean =>
  event.detail === 1 &&
  (event as PointerEvent).pointerType !== 'mouse' &&
  event.timeStamp - first.time < DOUBLE_TAP_MS &&
  Math.hypot(event.clientX - first.x, event.clientY - first.y) < DOUBLE_TAP_PX;

/** If the first click of a double click changed what is under the pointer, the second one must not reach the new control. */
function dropSecondClick(event: MouseEvent): void {
  if (event.detail < 2 && !isDoubleTap(event)) first = { time: event.timeStamp, x: event.clientX, y: event.clientY };
  else if (replacedAt > first.time) {
    event.preventDefault();
    event.stopPropagation();
  }
}
/** Its press would already select the word, or focus the field, that is now under the pointer. */
function dropSecondPress(event: MouseEvent): void {
  if (event.detail > 1 && replacedAt > first.time) event.preventDefault();
}
globalThis.window?.addEventListener('click', dropSecondClick, { capture: true });
globalThis.window?.addEventListener('mousedown', dropSecondPress, { capture: true });

/**
 * For what covers or replaces other controls. Drops the second click of a double click that made it appear or disappear. `shown` names
 * what is shown, if that changes.
 */
export function useOwnClicks(shown: string | boolean = true): void {
  useLayoutEffect(() => {
    if (!shown) return;
    markReplaced();
    return markReplaced;
  }, [shown]);
}
