import { type PointerEvent, useRef } from 'react';
import type { PressPoint } from '#/client/kit/index.ts';

const STEP_DISTANCE = 50;

interface PaneDragOptions {
  /** The fraction of the pointer's movement that the pane follows, from 0 to 1. */
  elasticity: number;
  /** 1 for the next item, -1 for the previous one. */
  onStep(step: 1 | -1): void;
}

/** Props that make a pane draggable sideways. It springs back, and a long drag calls `onStep`. Vertical drags scroll the page. */
export function usePaneDrag({ elasticity, onStep }: PaneDragOptions) {
  const start = useRef<PressPoint>(undefined);
  const isDragging = useRef(false);

  const release = (event: PointerEvent<HTMLElement>, mayStep: boolean) => {
    if (!start.current) return;
    const distance = event.clientX - start.current.x;
    start.current = undefined;
    isDragging.current = false;
    event.currentTarget.style.transition = 'translate 300ms var(--ease-spring)';
    event.currentTarget.style.translate = '0px';
    if (mayStep && Math.abs(distance) > STEP_DISTANCE) onStep(distance < 0 ? 1 : -1);
  };
  return {
    style: { touchAction: 'pan-y' },
    ref(pane: HTMLDivElement) {
      // Otherwise the browser starts an invisible fling that swallows the next tap. React's touch listeners are passive and
      // cannot prevent that.
      const preventFling = (event: TouchEvent) => isDragging.current && event.cancelable && event.preventDefault();
      pane.addEventListener('touchmove', preventFling, { passive: false });
      return () => pane.removeEventListener('touchmove', preventFling);
    },
    onPointerDown(event: PointerEvent<HTMLElement>) {
      // A second finger pinches.
      if (!event.isPrimary) return release(event, false);
      if (event.button === 0) start.current = { x: event.clientX, y: event.clientY };
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      if (!start.current) return;
      const distance = event.clientX - start.current.x;
      isDragging.current ||= Math.abs(distance) > 6 && Math.abs(distance) > Math.abs(event.clientY - start.current.y);
      // Capture only once dragging: capturing a plain click would retarget it away from the child.
      if (isDragging.current && !event.currentTarget.hasPointerCapture(event.pointerId))
        event.currentTarget.setPointerCapture(event.pointerId);
      event.currentTarget.style.transition = 'none';
      event.currentTarget.style.translate = `${distance * elasticity}px`;
    },
    onPointerUp: (event: PointerEvent<HTMLElement>) => release(event, true),
    onPointerCancel: (event: PointerEvent<HTMLElement>) => release(event, false),
  };
}
