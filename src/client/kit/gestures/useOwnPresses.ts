import { type MouseEvent, useRef } from 'react';

/** For controls that appear under the finger that opens them. Spread the result on their parent: lifting that finger clicks none of them. */
export function useOwnPresses() {
  const wasPressed = useRef(false);
  return {
    onPointerDownCapture() {
      wasPressed.current = true;
    },
    onClickCapture(event: MouseEvent) {
      // A click by keyboard has no detail.
      if (event.detail > 0 && !wasPressed.current) event.stopPropagation();
    },
  };
}
