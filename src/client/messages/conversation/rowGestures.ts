import { type PointerEvent, useRef } from 'react';
import { usePress } from '#/client/kit/index.ts';
import { type ChatMessage, keyOf, triggerHaptic } from '../chatMessage.ts';
import type { Thread } from '../thread/thread.ts';

const LONG_PRESS_MS = 380;
const SWIPE = { startPx: 8, maxPx: 75, elastic: 0.15, triggerPx: 30, triggerPxPerSecond: 150 };

export function selectMessage({ store }: Thread, message: ChatMessage): void {
  triggerHaptic();
  store.set({ selectedKey: keyOf(message), reactingKey: keyOf(message) });
}

/** Handlers for a surface of a message. A long press selects the message. */
export const useMessagePress = (thread: Thread, message: ChatMessage, onTap: () => void) =>
  usePress({
    onTap,
    onLongPress: () => message.deletedAt || selectMessage(thread, message),
    longPressMs: LONG_PRESS_MS,
    moveLimit: SWIPE.startPx,
    afterScrollMs: 0,
  });

/** Handlers that let an element be dragged to the right. It is moved directly, so that a drag causes no renders. */
export function useSwipeRight(onSwipe: () => void) {
  const drag = useRef<{ x: number; y: number; startedAt: number; isActive: boolean } | null>(null);

  const release = ({ currentTarget: { style } }: PointerEvent<HTMLElement>) => {
    drag.current = null;
    style.transitionDuration = '';
    style.translate = '';
  };
  return {
    onPointerDown({ button, target, clientX, clientY, timeStamp }: PointerEvent<HTMLElement>) {
      const isOnControl = target instanceof Element && target.closest('[role=slider], [role=toolbar], input');
      drag.current = button === 0 && !isOnControl ? { x: clientX, y: clientY, startedAt: timeStamp, isActive: false } : null;
    },
    onPointerMove({ currentTarget, pointerId, buttons, clientX, clientY }: PointerEvent<HTMLElement>) {
      const start = drag.current;
      if (!start || buttons === 0) return;
      const distance = Math.max(0, clientX - start.x);
      if (!start.isActive && (distance <= SWIPE.startPx || distance < Math.abs(clientY - start.y))) return;
      start.isActive = true;
      currentTarget.setPointerCapture(pointerId);
      currentTarget.style.transitionDuration = '0s';
      currentTarget.style.translate = `${Math.min(distance, SWIPE.maxPx + (distance - SWIPE.maxPx) * SWIPE.elastic)}px`;
    },
    onPointerUp(event: PointerEvent<HTMLElement>) {
      const start = drag.current;
      release(event);
      if (!start?.isActive) return;
      const distance = event.clientX - start.x;
      if (distance > SWIPE.triggerPx || (distance * 1000) / (event.timeStamp - start.startedAt) > SWIPE.triggerPxPerSecond) onSwipe();
    },
    onPointerCancel: release,
  };
}
