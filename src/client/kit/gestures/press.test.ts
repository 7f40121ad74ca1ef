// @vitest-environment happy-dom
import type { MouseEvent, PointerEvent } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createPress, stampScroll } from './press.ts';

beforeEach(() => {
  vi.useFakeTimers({ now: 10_000 });
});
afterEach(() => {
  vi.useRealTimers();
});

function surface(extra: 'double' | 'long' | 'none' = 'none') {
  document.body.innerHTML = '<div><b>text</b><button>Save</button></div>';
  const box = document.querySelector('div') as HTMLElement;
  const heard: string[] = [];
  const press = createPress(() => ({
    onTap: () => heard.push('tap'),
    onDoubleTap: extra === 'double' ? () => heard.push('double') : undefined,
    onLongPress: extra === 'long' ? () => heard.push('long') : undefined,
  }));
  const event = (x: number, target: string) => ({
    target: box.querySelector(target),
    currentTarget: box,
    clientX: x,
    clientY: 0,
    button: 0,
    detail: 1,
    nativeEvent: {},
    preventDefault() {},
  });
  const { onPointerDown, onPointerMove, onClick } = press.handlers;
  const tap = ({ to = 0, hold = 0, target = 'b' } = {}) => {
    onPointerDown(event(0, target) as unknown as PointerEvent);
    onPointerMove(event(to, target) as unknown as PointerEvent);
    vi.advanceTimersByTime(hold);
    press.handlers.onPointerUp();
    onClick(event(to, target) as unknown as MouseEvent);
  };
  return { heard, tap };
}

test('a tap comes at once, unless a second one could follow', () => {
  const plain = surface();
  plain.tap();
  expect(plain.heard).toEqual(['tap']);

  const { heard, tap } = surface('double');
  tap();
  vi.advanceTimersByTime(250);
  expect(heard).toEqual([]);
  tap();
  vi.advanceTimersByTime(200);
  tap();
  expect(heard).toEqual(['double']);
  vi.advanceTimersByTime(320);
  expect(heard).toEqual(['double', 'tap']);
});

test('drags, held presses, rolling pages and controls inside are no taps', () => {
  const { heard, tap } = surface('long');
  tap({ to: 7 });
  tap({ target: 'button' });
  tap({ hold: 600 });
  expect(heard).toEqual(['long']);
  stampScroll();
  vi.advanceTimersByTime(400);
  tap();
  expect(heard).toEqual(['long']);
  vi.advanceTimersByTime(100);
  tap({ to: 6 });
  expect(heard).toEqual(['long', 'tap']);

  const double = surface('double');
  double.tap();
  stampScroll();
  vi.advanceTimersByTime(1000);
  expect(double.heard).toEqual([]);
});
