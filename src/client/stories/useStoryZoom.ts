/*
 * Turns touch events into a zoom factor and an offset, and returns them with handlers and a style
 * for the element. Touch start stores a reference in a ref, moves are measured against it, and
 * release picks a new one for the fingers that remain.
 */
import { type TouchEvent, type TouchList, useRef, useState } from 'react';

const MAX_ZOOM = 3.5;
const DOUBLE_TAP_ZOOM = 2.2;
/** A zoom below this snaps back to 1 on release. */
const SNAP_ZOOM = 1.08;

const UNZOOMED = { zoom: 1, x: 0, y: 0 };

/**
 * A pinch keeps the finger distance and zoom at its start; a pan keeps the finger position minus
 * the current offset.
 */
type Gesture = { kind: 'pinch'; distance: number; zoom: number } | { kind: 'pan'; x: number; y: number };

function distanceOf({ 0: one, 1: two }: TouchList): number {
  return one && two ? Math.hypot(one.clientX - two.clientX, one.clientY - two.clientY) : 0;
}

/** Pinch to zoom and drag to pan. */
export function useStoryZoom() {
  const [view, setView] = useState(UNZOOMED);
  const [isPinching, setPinching] = useState(false);
  const gesture = useRef<Gesture | null>(null);

  const start = ({ touches }: TouchEvent) => {
    const finger = touches[0];
    setPinching(touches.length === 2);
    // With the finger at 200 and an offset of 30, 170 is stored. Moving to 210 then gives an
    // offset of 40, so the picture does not jump.
    if (touches.length === 2) gesture.current = { kind: 'pinch', distance: distanceOf(touches), zoom: view.zoom };
    else if (finger && view.zoom > 1) gesture.current = { kind: 'pan', x: finger.clientX - view.x, y: finger.clientY - view.y };
    else gesture.current = null;
  };

  const move = ({ touches }: TouchEvent) => {
    const active = gesture.current;
    const finger = touches[0];
    // A distance of zero would divide by zero below.
    if (active?.kind === 'pinch' && touches.length === 2 && active.distance > 0) {
      // Fingers going from 100 to 200 pixels apart turn a zoom of 1.5 into 3; at 300 the result of
      // 4.5 is capped at 3.5.
      const zoom = Math.min(MAX_ZOOM, Math.max(1, (active.zoom * distanceOf(touches)) / active.distance));
      // Back at 1 the offset is dropped too, so the picture is centred again.
      setView(zoom === 1 ? UNZOOMED : { ...view, zoom });
    } else if (active?.kind === 'pan' && finger && touches.length === 1) {
      setView({ ...view, x: finger.clientX - active.x, y: finger.clientY - active.y });
    }
  };

  const release = (event: TouchEvent) => {
    // A remaining finger continues as a pan from its current position.
    start(event);
    if (event.touches.length < 2 && view.zoom < SNAP_ZOOM) setView(UNZOOMED);
  };

  // The translation is scaled as well, hence the division: at zoom 2, an offset of 30 becomes 15
  // and moves the picture 30 pixels on screen.
  return {
    ...view,
    reset: () => setView(UNZOOMED),
    toggle: () => setView(view.zoom > 1 ? UNZOOMED : { ...UNZOOMED, zoom: DOUBLE_TAP_ZOOM }),
    touch: { onTouchStart: start, onTouchMove: move, onTouchEnd: release, onTouchCancel: release },
    style: {
      transform: `scale(${view.zoom}) translate(${view.x / view.zoom}px, ${view.y / view.zoom}px)`,
      transition: isPinching ? 'none' : 'transform 0.15s ease-out',
    },
  };
}
