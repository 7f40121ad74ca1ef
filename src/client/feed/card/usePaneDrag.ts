import { type PointerEvent, useRef } from 'react';

const FAR_ENOUGH = 50;

interface PaneDragOptions {
  /** How much of the finger's way the pane follows, from 0 to 1. */
  elasticity: number;
  /** 1 for the next item, -1 for the one before. */
  onStep(step: 1 | -1): void;
}

/** Lets a pane be pulled sideways. It springs back, and a long pull shows another item. Vertical moves scroll the page. */
export function usePaneDrag({ elasticity, onStep }: PaneDragOptions) {
  const startX = useRef<number | undefined>(undefined);

  const letGo = (event: PointerEvent<HTMLElement>, mayStep: boolean) => {
    if (startX.current === undefined) return;
    const way = event.clientX - startX.current;
    startX.current = undefined;
    event.currentTarget.style.transition = 'translate 300ms var(--ease-spring)';
    event.currentTarget.style.translate = '0px';
    if (mayStep && Math.abs(way) > FAR_ENOUGH) onStep(way < 0 ? 1 : -1);
  };
  return {
    style: { touchAction: 'pan-y' },
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (event.isPrimary && event.button === 0) startX.current = event.clientX;
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      if (startX.current === undefined) return;
      const way = event.clientX - startX.current;
      // Capturing a plain press would take its click away from what lies below the pointer.
      if (Math.abs(way) > 6 && !event.currentTarget.hasPointerCapture(event.pointerId))
        event.currentTarget.setPointerCapture(event.pointerId);
      event.currentTarget.style.transition = 'none';
      event.currentTarget.style.translate = `${way * elasticity}px`;
    },
    onPointerUp: (event: PointerEvent<HTMLElement>) => letGo(event, true),
    onPointerCancel: (event: PointerEvent<HTMLElement>) => letGo(event, false),
  };
}
