// @vitest-environment happy-dom
import type { MouseEvent, PointerEvent } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createPress, recordScroll } from './press.ts';

beforeEach(() => {
  vi.useFakeTimers({ now: 10_000 });
});
afterEach(() => {
  vi.useRealTimers();
});

function surface(extra: 'double' | 'long' | 'none' = 'none') {
  document.body.innerHTML = '<div><b>text</b><button>Save</button></div>';
  const box = document.querySelector('div') as HTMLElement;
  const calls: string[] = [];
  const press = createPress(() => ({
    onTap: () => calls.push('tap'),
    onDoubleTap: extra === 'double' ? () => calls.push('double') : undefined,
    onLongPress: extra === 'long' ? () => calls.push('long') : undefined,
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
  const click = (x = 0, target = 'b') => onClick(event(x, target) as unknown as MouseEvent);
  const tap = ({ to = 0, hold = 0, target = 'b' } = {}) => {
    onPointerDown(event(0, target) as unknown as PointerEvent);
    onPointerMove(event(to, target) as unknown as PointerEvent);
    vi.advanceTimersByTime(hold);
    press.handlers.onPointerUp();
    click(to, target);
  };
  return { calls, tap, click };
}

test('a tap fires at once, unless a double tap is possible', () => {
  const plain = surface();
  plain.tap();
  expect(plain.calls).toEqual(['tap']);

  const { calls, tap } = surface('double');
  tap();
  vi.advanceTimersByTime(250);
  expect(calls).toEqual([]);
  tap();
  vi.advanceTimersByTime(200);
  tap();
  expect(calls).toEqual(['double']);
  vi.advanceTimersByTime(320);
  expect(calls).toEqual(['double', 'tap']);
});

test('a click is no tap if the press began elsewhere, such as on what was here before a scroll', () => {
  const { calls, tap, click } = surface();
  click();
  expect(calls).toEqual([]);
  tap();
  expect(calls).toEqual(['tap']);
});

test('drags, long presses, taps right after a scroll and clicks on inner controls are not taps', () => {
  const { calls, tap } = surface('long');
  tap({ to: 7 });
  tap({ target: 'button' });
  tap({ hold: 600 });
  expect(calls).toEqual(['long']);
  recordScroll();
  vi.advanceTimersByTime(400);
  tap();
  expect(calls).toEqual(['long']);
  vi.advanceTimersByTime(100);
  tap({ to: 6 });
  expect(calls).toEqual(['long', 'tap']);

  const double = surface('double');
  double.tap();
  recordScroll();
  vi.advanceTimersByTime(1000);
  expect(double.calls).toEqual([]);
});
