import { type PointerEvent, useRef } from 'react';
import type { PressPoint } from '#/client/kit/index.ts';

const FAR_ENOUGH = 50;

interface PaneDragOptions {
  /** How much of the finger's way the pane follows, from 0 to 1. */
  elasticity: number;
  /** 1 for the next item, -1 for the one before. */
  onStep(step: 1 | -1): void;
}

/** Lets a pane be pulled sideways. It springs back, and a long pull shows another item. Vertical moves scroll the page. */
export function usePaneDrag({ elasticity, onStep }: PaneDragOptions) {
  const start = useRef<PressPoint>(undefined);
  const isPulled = useRef(false);

  const letGo = (event: PointerEvent<HTMLElement>, mayStep: boolean) => {
    if (!start.current) return;
    const way = event.clientX - start.current.x;
    start.current = undefined;
    isPulled.current = false;
    event.currentTarget.style.transition = 'translate 300ms var(--ease-spring)';
    event.currentTarget.style.translate = '0px';
    if (mayStep && Math.abs(way) > FAR_ENOUGH) onStep(way < 0 ? 1 : -1);
  };
  return {
    style: { touchAction: 'pan-y' },
    ref(pane: HTMLDivElement) {
      // Left to the browser, a flick rolls on unseen and swallows the next tap. React's own touch listeners cannot prevent it.
      const claim = (event: TouchEvent) => isPulled.current && event.cancelable && event.preventDefault();
      pane.addEventListener('touchmove', claim, { passive: false });
      return () => pane.removeEventListener('touchmove', claim);
    },
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (event.isPrimary && event.button === 0) start.current = { x: event.clientX, y: event.clientY };
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      if (!start.current) return;
      const way = event.clientX - start.current.x;
      isPulled.current ||= Math.abs(way) > 6 && Math.abs(way) > Math.abs(event.clientY - start.current.y);
      // Capturing a plain press would take its click away from what lies below the pointer.
      if (isPulled.current && !event.currentTarget.hasPointerCapture(event.pointerId))
        event.currentTarget.setPointerCapture(event.pointerId);
      event.currentTarget.style.transition = 'none';
      event.currentTarget.style.translate = `${way * elasticity}px`;
    },
    onPointerUp: (event: PointerEvent<HTMLElement>) => letGo(event, true),
    onPointerCancel: (event: PointerEvent<HTMLElement>) => letGo(event, false),
  };
}
