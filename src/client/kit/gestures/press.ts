import type { MouseEvent, PointerEvent } from 'react';

/** Pixels from the top left corner of the pressed surface. */
export interface PressPoint {
  x: number;
  y: number;
}

export interface PressOptions {
  onTap?(point: PressPoint): void;
  /** When set, `onTap` is delayed by `tapDelayMs` in case a second tap follows. */
  onDoubleTap?(point: PressPoint): void;
  onLongPress?(point: PressPoint): void;
  doubleTapMs?: number;
  tapDelayMs?: number;
  longPressMs?: number;
  /** Pixels of movement after which a press counts as a drag. */
  moveLimit?: number;
  /** Ignores taps this soon after a scroll: they were meant to stop the scrolling. */
  afterScrollMs?: number;
}

/** Presses on these elements are not passed to the surrounding surface. */
const CONTROLS = '[data-own-press], button, a, input, textarea, select, summary, [role=slider], [role=button]';

let scrolledAt = Number.NEGATIVE_INFINITY;

/** Records the time of the last scroll, shared by all surfaces. */
export function recordScroll(): void {
  scrolledAt = performance.now();
}

function isOnSurface({ target, currentTarget }: { target: EventTarget; currentTarget: Element }): boolean {
  // React bubbles events from portals, whose targets are outside the surface in the DOM.
  if (!(target instanceof Element) || !currentTarget.contains(target)) return false;
  const control = target.closest(CONTROLS);
  return !control || control === currentTarget || !currentTarget.contains(control);
}

function pointOf(event: { clientX: number; clientY: number; currentTarget: Element }): PressPoint {
  const box = event.currentTarget.getBoundingClientRect();
  return { x: event.clientX - box.left, y: event.clientY - box.top };
}

/** The logic of `usePress`, without React. */
export function createPress(options: () => PressOptions) {
  let start: PressPoint | undefined;
  let moved = false;
  let held = false;
  let lastTapAt = Number.NEGATIVE_INFINITY;
  let tapTimer: ReturnType<typeof setTimeout> | undefined;
  let holdTimer: ReturnType<typeof setTimeout> | undefined;

  const cancelLongPress = () => clearTimeout(holdTimer);
  const cancel = () => {
    cancelLongPress();
    clearTimeout(tapTimer);
    lastTapAt = Number.NEGATIVE_INFINITY;
  };

  const tap = (point: PressPoint) => {
    const { onTap, onDoubleTap, doubleTapMs = 300, tapDelayMs = 320 } = options();
    const now = performance.now();
    if (!onDoubleTap) return onTap?.(point);
    if (now - lastTapAt < doubleTapMs && scrolledAt < lastTapAt) {
      cancel();
      return onDoubleTap(point);
    }
    lastTapAt = now;
    clearTimeout(tapTimer);
    tapTimer = setTimeout(() => {
      if (scrolledAt < now) options().onTap?.(point);
    }, tapDelayMs);
  };

  return {
    cancel,
    handlers: {
      onPointerDown(event: PointerEvent<Element>) {
        if (!isOnSurface(event)) return;
        const { onLongPress, longPressMs = 500 } = options();
        const point = pointOf(event);
        start = { x: event.clientX, y: event.clientY };
        moved = false;
        held = false;
        cancelLongPress();
        if (!onLongPress || event.button !== 0) return;
        holdTimer = setTimeout(() => {
          held = true;
          onLongPress(point);
        }, longPressMs);
      },
      onPointerMove(event: PointerEvent<Element>) {
        const { moveLimit = 6 } = options();
        if (!start || Math.max(Math.abs(event.clientX - start.x), Math.abs(event.clientY - start.y)) <= moveLimit) return;
        moved = true;
        cancelLongPress();
      },
      onPointerUp: cancelLongPress,
      onPointerCancel() {
        moved = true;
        cancel();
      },
      onClick(event: MouseEvent<Element>) {
        if (!isOnSurface(event)) return;
        // What a press opens can move the surface under the finger, which then gets a click that it was not pressed for.
        const isTap = start !== undefined && !moved && !held;
        start = undefined;
        moved = false;
        held = false;
        const { afterScrollMs = 500, onTap } = options();
        // `detail` is 0 for a click from the keyboard or a screen reader.
        if (event.detail === 0) return onTap?.(pointOf(event));
        if (!isTap || performance.now() - scrolledAt < afterScrollMs) return cancel();
        tap(pointOf(event));
      },
      onContextMenu(event: MouseEvent<Element>) {
        // A long press would also open the browser's context menu.
        if (held || (options().onLongPress && (event.nativeEvent as globalThis.PointerEvent).pointerType === 'touch'))
          event.preventDefault();
      },
    },
  };
}
