import type { MouseEvent } from 'react';

const DOUBLE_CLICK_MS = 400;
let lastClickAt = Number.NEGATIVE_INFINITY;

/** Spread on a list that closes up when someone is moved or removed: the second click of a double click would hit the next person. */
export const ignoreSecondClick = {
  onClickCapture(event: MouseEvent) {
    if (event.timeStamp - lastClickAt < DOUBLE_CLICK_MS) event.stopPropagation();
    else lastClickAt = event.timeStamp;
  },
};
