import type { MouseEvent, PointerEvent } from 'react';

/** Pixels from the top left corner of the pressed surface. */
export interface PressPoint {
  x: number;
  y: number;
}

export interface PressOptions {
  onTap?(point: PressPoint): void;
  /** With it a single tap waits `tapDelayMs`, to see whether a second one follows. */
  onDoubleTap?(point: PressPoint): void;
  onLongPress?(point: PressPoint): void;
  doubleTapMs?: number;
  tapDelayMs?: number;
  longPressMs?: number;
  /** Pixels after which a press has become a drag. */
  moveLimit?: number;
  /** A tap that stops a rolling page is none. */
  afterScrollMs?: number;
}

/** Presses on these belong to the control and not to the surface around it. */
const CONTROLS = '[data-own-press], button, a, input, textarea, select, summary, [role=slider], [role=button]';

let scrolledAt = Number.NEGATIVE_INFINITY;

/** One stamp for the whole page, whatever number of surfaces it holds. */
export function stampScroll(): void {
  scrolledAt = performance.now();
}

function isOwn({ target, currentTarget }: { target: EventTarget; currentTarget: Element }): boolean {
  // Overlays that a surface opened are its children for React, but not on the page.
  if (!(target instanceof Element) || !currentTarget.contains(target)) return false;
  const control = target.closest(CONTROLS);
  return !control || control === currentTarget || !currentTarget.contains(control);
}

function pointOf(event: { clientX: number; clientY: number; currentTarget: Element }): PressPoint {
  const box = event.currentTarget.getBoundingClientRect();
  return { x: event.clientX - box.left, y: event.clientY - box.top };
}

/** The rules of `usePress`, apart from React. */
export function createPress(options: () => PressOptions) {
  let start: PressPoint | undefined;
  let moved = false;
  let held = false;
  let lastTapAt = Number.NEGATIVE_INFINITY;
  let tapTimer: ReturnType<typeof setTimeout> | undefined;
  let holdTimer: ReturnType<typeof setTimeout> | undefined;

  const letGo = () => clearTimeout(holdTimer);
  const cancel = () => {
    letGo();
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
        if (!isOwn(event)) return;
        const { onLongPress, longPressMs = 500 } = options();
        const point = pointOf(event);
        start = { x: event.clientX, y: event.clientY };
        moved = false;
        held = false;
        letGo();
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
        letGo();
      },
      onPointerUp: letGo,
      onPointerCancel() {
        moved = true;
        cancel();
      },
      onClick(event: MouseEvent<Element>) {
        if (!isOwn(event)) return;
        const dragged = moved || held;
        start = undefined;
        moved = false;
        held = false;
        const { afterScrollMs = 500, onTap } = options();
        // A click without a press comes from the keyboard or a screen reader.
        if (event.detail === 0) return onTap?.(pointOf(event));
        if (dragged || performance.now() - scrolledAt < afterScrollMs) return cancel();
        tap(pointOf(event));
      },
      onContextMenu(event: MouseEvent<Element>) {
        // Holding a finger down would open the browser's own menu as well.
        if (held || (options().onLongPress && (event.nativeEvent as globalThis.PointerEvent).pointerType === 'touch'))
          event.preventDefault();
      },
    },
  };
}
