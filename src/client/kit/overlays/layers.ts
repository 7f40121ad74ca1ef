import { type SyntheticEvent, useEffect, useId } from 'react';

/** Ids of the open overlays, the newest last. */
const layers: string[] = [];
/** The press of Escape that already closed something: one press closes one overlay. */
let spent: Event | undefined;

const FROM_OUTSIDE = ['escape-key', 'outside-press', 'close-watcher'];

interface ChangeDetails {
  reason: string;
  event: Event;
  cancel(): void;
}

/**
 * Puts an overlay on the stack while it is open and answers its wish to close. Overlays are siblings on the page and
 * would otherwise all hear one Escape or one press beside them; only the top one may.
 */
export function useLayer(open: boolean, onClose: () => void) {
  const id = useId();
  useEffect(() => {
    if (!open) return;
    layers.push(id);
    return () => void layers.splice(layers.indexOf(id), 1);
  }, [open, id]);

  return (next: boolean, details: ChangeDetails) => {
    if (next) return;
    if (FROM_OUTSIDE.includes(details.reason)) {
      if (layers.at(-1) !== id || details.event === spent) return details.cancel();
      spent = details.event;
    }
    onClose();
  };
}

/** React carries events from an overlay on to the component that opened it. The page itself must still hear them. */
function keepInside(event: SyntheticEvent): void {
  event.isPropagationStopped = () => true;
}

/**
 * No press, key or form inside an overlay reaches the card that it belongs to. It stands on the portal and once more on an
 * element inside, since React reports an event for each of the two.
 */
export const contained = {
  onClick: keepInside,
  onDoubleClick: keepInside,
  onContextMenu: keepInside,
  onPointerDown: keepInside,
  onPointerMove: keepInside,
  onPointerUp: keepInside,
  onPointerCancel: keepInside,
  onMouseDown: keepInside,
  onMouseUp: keepInside,
  onTouchStart: keepInside,
  onTouchMove: keepInside,
  onTouchEnd: keepInside,
  onKeyDown: keepInside,
  onKeyUp: keepInside,
  onWheel: keepInside,
  onChange: keepInside,
  onSubmit: keepInside,
};

/** Every overlay stands in the body itself, so that the order of opening is the order on screen. */
export const overlayRoot = () => document.body;
