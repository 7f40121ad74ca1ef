import { type SyntheticEvent, useEffect, useId } from 'react';
import { useOwnClicks } from '../gestures/secondClick.ts';
import { useBackGesture } from '../gestures/useBackGesture.ts';

/** How an overlay opens and closes. To "dismiss" is to swipe it away, press Escape or Back, or click the backdrop. */
export interface OverlayProps {
  open: boolean;
  /** Called by the close button, and on dismissal unless `onDismiss` is set. */
  onClose(): void;
  /**
   * False ignores swipe, Escape, Back and the backdrop, for example while a payment is in flight; the close button still works.
   * "back" ignores all but Back, for a form that a stray tap must not close. "never" leaves Back to what is below, for a sheet
   * without a way out: it must not keep the user on the page. Defaults to true.
   */
  dismissible?: boolean | 'back' | 'never';
  /** Handles dismissal instead of `onClose`, for example to minimise. */
  onDismiss?(by: { backdrop: boolean }): void;
}

/** Ids of the open overlays, topmost last. */
const layers: string[] = [];
export const isOverlayOpen = (): boolean => layers.length > 0;
/** The last event that dismissed an overlay, so that one Escape or click never dismisses two. */
let handledEvent: Event | undefined;

/** Dismissals that every open overlay receives, because they are siblings in the DOM. */
const GLOBAL_REASONS = ['escape-key', 'outside-press'];

interface ChangeDetails {
  reason: string;
  event: Event;
  cancel(): void;
}

/** Keeps an overlay on the stack while it is open. Returns an `onOpenChange` handler that dismisses only the topmost one. */
export function useLayer({ open, onClose, dismissible = true, onDismiss = onClose }: OverlayProps) {
  const id = useId();
  useEffect(() => {
    if (!open) return;
    layers.push(id);
    return () => void layers.splice(layers.indexOf(id), 1);
  }, [open, id]);
  useOwnClicks(open);
  useBackGesture(open && dismissible !== 'never', () => dismissible && onDismiss({ backdrop: false }));

  return (nextOpen: boolean, details: ChangeDetails) => {
    if (nextOpen) return;
    if (dismissible !== true) return details.cancel();
    // The first click of a double click may have opened the overlay.
    if (details.reason === 'outside-press' && (details.event as UIEvent).detail > 1) return details.cancel();
    if (GLOBAL_REASONS.includes(details.reason)) {
      if (layers.at(-1) !== id || details.event === handledEvent) return details.cancel();
      handledEvent = details.event;
    }
    onDismiss({ backdrop: details.reason === 'outside-press' });
  };
}

/** Stops React's bubbling through the portal, but not the native event, which listeners on the document still need. */
function stopReactBubbling(event: SyntheticEvent): void {
  event.isPropagationStopped = () => true;
}

/**
 * Handlers that keep events inside an overlay from reaching the component that rendered it. Spread them on the portal and
 * again on an element inside it, because React dispatches the event once for each.
 */
export const contained = {
  onClick: stopReactBubbling,
  onDoubleClick: stopReactBubbling,
  onContextMenu: stopReactBubbling,
  onPointerDown: stopReactBubbling,
  onPointerMove: stopReactBubbling,
  onPointerUp: stopReactBubbling,
  onPointerCancel: stopReactBubbling,
  onMouseDown: stopReactBubbling,
  onMouseUp: stopReactBubbling,
  onTouchStart: stopReactBubbling,
  onTouchMove: stopReactBubbling,
  onTouchEnd: stopReactBubbling,
  onKeyDown: stopReactBubbling,
  onKeyUp: stopReactBubbling,
  onWheel: stopReactBubbling,
  onChange: stopReactBubbling,
  onSubmit: stopReactBubbling,
};

/** Overlays mount directly in the body, so they stack in opening order. */
export const overlayRoot = () => document.body;

/** Classes for a backdrop that fades as its sheet or drawer is swiped away. */
export const SWIPE_BACKDROP =
  'fixed inset-0 z-50 opacity-[calc(1-var(--drawer-swipe-progress,0))] transition-opacity duration-300 data-ending-style:opacity-0 starting:opacity-0 data-swiping:duration-0';
