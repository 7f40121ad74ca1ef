import { type TouchEvent, type TouchList, useRef, useState } from 'react';

const LARGEST = 3.5;
const BY_DOUBLE_TAP = 2.2;
/** A picture that is this close to its own size snaps back. */
const SNAP = 1.08;

const WHOLE = { zoom: 1, x: 0, y: 0 };

type Grip = { kind: 'pinch'; distance: number; zoom: number } | { kind: 'pan'; x: number; y: number };

function distanceOf({ 0: one, 1: two }: TouchList): number {
  return one && two ? Math.hypot(one.clientX - two.clientX, one.clientY - two.clientY) : 0;
}

/** Lets two fingers enlarge a picture and one finger move it. */
export function useStoryZoom() {
  const [view, setView] = useState(WHOLE);
  const [isPinching, setPinching] = useState(false);
  const grip = useRef<Grip | null>(null);

  const take = ({ touches }: TouchEvent) => {
    const finger = touches[0];
    setPinching(touches.length === 2);
    if (touches.length === 2) grip.current = { kind: 'pinch', distance: distanceOf(touches), zoom: view.zoom };
    else if (finger && view.zoom > 1) grip.current = { kind: 'pan', x: finger.clientX - view.x, y: finger.clientY - view.y };
    else grip.current = null;
  };

  const move = ({ touches }: TouchEvent) => {
    const held = grip.current;
    const finger = touches[0];
    if (held?.kind === 'pinch' && touches.length === 2 && held.distance > 0) {
      const zoom = Math.min(LARGEST, Math.max(1, (held.zoom * distanceOf(touches)) / held.distance));
      setView(zoom === 1 ? WHOLE : { ...view, zoom });
    } else if (held?.kind === 'pan' && finger && touches.length === 1) {
      setView({ ...view, x: finger.clientX - held.x, y: finger.clientY - held.y });
    }
  };

  const release = (event: TouchEvent) => {
    // The finger that stays goes on from where it is.
    take(event);
    if (event.touches.length < 2 && view.zoom < SNAP) setView(WHOLE);
  };

  return {
    ...view,
    reset: () => setView(WHOLE),
    toggle: () => setView(view.zoom > 1 ? WHOLE : { ...WHOLE, zoom: BY_DOUBLE_TAP }),
    touch: { onTouchStart: take, onTouchMove: move, onTouchEnd: release, onTouchCancel: release },
    style: {
      transform: `scale(${view.zoom}) translate(${view.x / view.zoom}px, ${view.y / view.zoom}px)`,
      transition: isPinching ? 'none' : 'transform 0.15s ease-out',
    },
  };
}
