import { type KeyboardEvent, type PointerEvent, useRef, useState } from 'react';
import type { PressPoint } from './press.ts';
import { gripOf, moveGrip, type Stage, settle, toggleZoom, UNZOOMED } from './zoom.ts';

const sizeOf = ({ clientWidth, clientHeight }: Element) => ({ width: clientWidth, height: clientHeight });

const CENTRE = gripOf([]);
const KEY_STEP = 80;
/** An arrow key shows more of the picture on its side. */
const KEY_MOVES: Record<string, PressPoint> = {
  ArrowLeft: { x: KEY_STEP, y: 0 },
  ArrowRight: { x: -KEY_STEP, y: 0 },
  ArrowUp: { x: 0, y: KEY_STEP },
  ArrowDown: { x: 0, y: -KEY_STEP },
};

/** The displayed size without zoom of an image with `object-contain`. */
function pictureIn(frame: Element): Stage['picture'] {
  const { clientWidth = 0, clientHeight = 0, naturalWidth = 0, naturalHeight = 0 } = frame.querySelector('img') ?? {};
  const scale = Math.min(clientWidth / (naturalWidth || 1), clientHeight / (naturalHeight || 1));
  return { width: naturalWidth * scale, height: naturalHeight * scale };
}

function fromCentre(frame: Element, { clientX, clientY }: { clientX: number; clientY: number }): PressPoint {
  const { left, top, width, height } = frame.getBoundingClientRect();
  return { x: clientX - left - width / 2, y: clientY - top - height / 2 };
}

/**
 * Enlarges a picture by pinching, on a screen or a trackpad, and moves it by dragging or with the arrow keys. Spread `frame` on an
 * element around the `<img>`, which gets `style`.
 */
export function useZoom({ fills }: Pick<Stage, 'fills'> = {}) {
  const [view, setView] = useState(UNZOOMED);
  const [isHeld, setIsHeld] = useState(false);
  const element = useRef<Element>(null);
  const pointers = useRef(new Map<number, PressPoint>());
  const isZoomed = view.zoom > 1;
  const stageOf = (frame: Element): Stage => ({ picture: pictureIn(frame), frame: sizeOf(frame), fills });

  const release = ({ pointerId }: PointerEvent) => {
    pointers.current.delete(pointerId);
    setIsHeld(pointers.current.size > 0);
    if (pointers.current.size < 2) setView(settle);
  };
  return {
    ...view,
    isZoomed,
    reset: () => setView(UNZOOMED),
    /** Zooms back out, or in at a point of the frame, which is its centre by default. */
    toggle(at?: PressPoint) {
      const frame = element.current;
      if (!frame) return;
      const size = sizeOf(frame);
      const point = at ? { x: at.x - size.width / 2, y: at.y - size.height / 2 } : UNZOOMED;
      setView((current) => toggleZoom(current, point, stageOf(frame)));
    },
    frame: {
      ref(frame: HTMLElement | null) {
        element.current = frame;
        // React's touch listeners are passive. Without this, two fingers would scroll the page.
        const keepPinch = (event: TouchEvent) => event.touches.length > 1 && event.cancelable && event.preventDefault();
        const onWheel = (event: WheelEvent) => {
          // Browsers report a pinch on a trackpad as a wheel with the Ctrl key.
          if (!frame || !event.ctrlKey) return;
          event.preventDefault();
          const at = fromCentre(frame, event);
          const spread = Math.exp(-event.deltaY / 100);
          setView((current) => moveGrip(current, { ...at, spread: 1 }, { ...at, spread }, stageOf(frame)));
        };
        // Rotating the phone would leave an enlarged picture outside its frame.
        const observer = new ResizeObserver(() => frame && setView((current) => moveGrip(current, CENTRE, CENTRE, stageOf(frame))));
        if (frame) observer.observe(frame);
        frame?.addEventListener('touchmove', keepPinch, { passive: false });
        frame?.addEventListener('wheel', onWheel, { passive: false });
        return () => {
          observer.disconnect();
          frame?.removeEventListener('touchmove', keepPinch);
          frame?.removeEventListener('wheel', onWheel);
        };
      },
      style: { touchAction: isZoomed ? 'none' : 'pan-y' },
      onPointerDown(event: PointerEvent) {
        if (event.button !== 0) return;
        // A surrounding surface may have captured the last drag, and seen its end alone.
        if (event.isPrimary) pointers.current.clear();
        pointers.current.set(event.pointerId, fromCentre(event.currentTarget, event));
        setIsHeld(true);
      },
      onPointerMove(event: PointerEvent) {
        const { currentTarget: frame, pointerId } = event;
        const held = pointers.current;
        if (!held.has(pointerId) || event.buttons === 0) return;
        const from = gripOf([...held.values()]);
        held.set(pointerId, fromCentre(frame, event));
        if (held.size === 1 && !isZoomed) return;
        // Capture only once moving: capturing a plain click would retarget it away from the picture.
        if (!frame.hasPointerCapture(pointerId)) frame.setPointerCapture(pointerId);
        const to = gripOf([...held.values()]);
        setView((current) => moveGrip(current, from, to, stageOf(frame)));
      },
      onKeyDown(event: KeyboardEvent) {
        const to = KEY_MOVES[event.key];
        if (!isZoomed || !to) return;
        event.preventDefault();
        const stage = stageOf(event.currentTarget);
        setView((current) => moveGrip(current, CENTRE, { ...to, spread: 1 }, stage));
      },
      onPointerUp: release,
      onPointerCancel: release,
    },
    style: {
      transform: `translate(${view.x}px, ${view.y}px) scale(${view.zoom})`,
      transition: isHeld ? 'none' : 'transform 0.15s ease-out',
    },
  };
}
