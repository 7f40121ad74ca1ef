import { type PointerEvent, useEffect, useEffectEvent, useRef, useState } from 'react';

const DRAG_START_PX = 8;
const SLIDE_CHANGE_PX = 40;
/** How much of a pull past the first or last slide the strip follows. */
const END_RESISTANCE = 0.3;

/** The current slide of a carousel, changed by a horizontal drag and, while `hasKeys`, by the arrow keys. */
export function useSlides(count: number, hasKeys: boolean) {
  const [index, setIndex] = useState(0);
  /** Undefined unless a drag is in progress. */
  const [offset, setOffset] = useState<number>();
  const drag = useRef<{ x: number; y: number; offset?: number }>(undefined);
  const goTo = (target: number) => setIndex(Math.max(0, Math.min(count - 1, target)));

  const onKeyDown = useEffectEvent(({ key, target }: KeyboardEvent) => {
    if (target instanceof Element && target.closest('input, textarea, [role=dialog], [role=menu]')) return;
    if (key === 'ArrowLeft') goTo(index - 1);
    if (key === 'ArrowRight') goTo(index + 1);
  });
  useEffect(() => {
    if (!hasKeys) return;
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, [hasKeys]);

  const cancel = () => {
    drag.current = undefined;
    setOffset(undefined);
  };
  const release = () => {
    const pulled = drag.current?.offset ?? 0;
    if (Math.abs(pulled) > SLIDE_CHANGE_PX) goTo(index - Math.sign(pulled));
    cancel();
  };
  const dragHandlers = {
    onPointerDown({ clientX: x, clientY: y, button }: PointerEvent) {
      if (count > 1 && button === 0) drag.current = { x, y };
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      const start = drag.current;
      if (!start) return;
      const dx = clientX - start.x;
      // A mostly vertical move scrolls the feed.
      if (start.offset === undefined && Math.abs(dx) <= Math.max(DRAG_START_PX, Math.abs(clientY - start.y))) return;
      const isPastEnd = dx > 0 ? index === 0 : index === count - 1;
      start.offset = isPastEnd ? dx * END_RESISTANCE : dx;
      setOffset(start.offset);
    },
    onPointerUp: release,
    onPointerLeave: release,
    onPointerCancel: cancel,
  };
  return { index, offset, goTo, dragHandlers };
}
