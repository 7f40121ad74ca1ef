/*
 * Feeds synthetic wheel events to the reader from `wheelSteps` and checks which steps come out, in
 * order. Small builders make the turns of mouse notches, fine wheels and touchpad swipes, each
 * with its gap to the previous event. The test adds the gaps up into timestamps, because the
 * reader judges by timing as well as by size.
 */
import { expect, test } from 'vitest';
import { wheelSteps } from './wheelSteps.ts';

interface Turn {
  deltaY: number;
  /** Milliseconds since the previous event. */
  gap: number;
  deltaMode?: number;
}

const times = (count: number, turns: Turn[]) => Array.from({ length: count }, () => turns).flat();
/**
 * The default gap of 600 ms exceeds the reader's 200 ms of silence, so such a notch starts a new
 * gesture. Rows that pass 50 or 90 stay below it.
 */
const notch = (deltaY: number, gap = 600, deltaMode = 0): Turn[] => [{ deltaY, gap, deltaMode }];
/** A notch of a wheel that reports eighths of it. */
const fineNotch = (gap: number): Turn[] => Array.from({ length: 8 }, (_, index) => ({ deltaY: 15, gap: index === 0 ? gap : 8 }));

/** A swipe on a touchpad: the fingers speed up for 80 ms, and the inertia fades for `length` events. */
const swipe = (top: number, gap = 600, length = 120): Turn[] => [
  ...[1, 0.05, 0.12, 0.3, 0.6, 0.85, 1].map((share, index) => ({
    deltaY: index === 0 ? Math.sign(top) : top * share,
    gap: index === 0 ? gap : 13,
  })),
  ...Array.from({ length }, (_, index) => ({ deltaY: Math.trunc(top * 0.96 ** index), gap: 13 })).filter(({ deltaY }) => deltaY !== 0),
];

/** What a page receives that is busy while `count` events arrive. */
function merge(turns: Turn[], from: number, count: number): Turn[] {
  // With `from` 3 and `count` 12, events 3 to 14 of a swipe become one, whose gap is 12 * 13 = 156
  // ms. Distance and time are both summed, so the later events keep their timestamps.
  const merged = turns.slice(from, from + count);
  const sum = (key: 'deltaY' | 'gap') => merged.reduce((total, turn) => total + turn[key], 0);
  return [...turns.slice(0, from), { deltaY: sum('deltaY'), gap: sum('gap') }, ...turns.slice(from + count)];
}

test.each<[name: string, turns: Turn[], steps: number[]]>([
  ['a notch in Chrome', notch(100), [1]],
  ['a notch upwards', notch(-120), [-1]],
  ['a notch in Firefox, in lines', notch(3, 600, 1), [1]],
  ['a slow notch on a Mac', notch(4.000244140625), [1]],
  ['four quick notches', times(4, notch(120, 90)), [1, 1, 1, 1]],
  ['a notch down and at once one up', [...notch(120), ...notch(-120, 50)], [1, -1]],
  ['a notch of a fine wheel', fineNotch(600), [1]],
  ['three notches of a fine wheel', times(3, fineNotch(450)), [1, 1, 1]],
  ['a touch of the touchpad', times(3, notch(1, 16)), []],
  ['a short swipe', swipe(12), [1]],
  ['a long glide', swipe(90), [1]],
  ['a wild glide upwards', swipe(-400), [-1]],
  ['a glide on a page that is busy at the start', merge(swipe(90), 3, 12), [1]],
  ['a glide on a page that is busy later', merge(swipe(90), 50, 12), [1]],
  ['a second swipe during the glide of the first', [...swipe(90, 600, 45), ...swipe(90, 80)], [1, 1]],
  ['a swipe back during the glide', [...swipe(90, 600, 45), ...swipe(-90, 80)], [1, -1]],
])('%s', (_, turns, expected) => {
  // The reader remembers earlier events, so each row needs its own.
  const read = wheelSteps();
  let timeStamp = 0;
  const steps = turns.map(({ deltaY, gap, deltaMode = 0 }) => {
    timeStamp += gap;
    return read({ deltaY, deltaMode, timeStamp });
  });
  expect(steps.filter(Boolean)).toEqual(expected);
});
