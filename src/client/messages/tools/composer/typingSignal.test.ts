import { afterEach, expect, test, vi } from 'vitest';
import { createTypingSignal } from './typingSignal.ts';

afterEach(() => vi.useRealTimers());

/** A string is the field's new text; a number is a pause in milliseconds. */
test.each([
  ['starts once while keys keep coming', ['a', 1399, 'ab', 1399], [true]],
  ['stops after a pause and starts again', ['a', 1400, 'ab'], [true, false, true]],
  ['stops at once, and only once, when the text is deleted', ['a', '', 5000], [true, false]],
  ['ignores spaces', ['  ', 5000], []],
])('the typing signal %s', (_name, steps, expected) => {
  vi.useFakeTimers();
  const signals: boolean[] = [];
  const { typed } = createTypingSignal((typing) => signals.push(typing));
  for (const step of steps) {
    if (typeof step === 'string') typed(step);
    else vi.advanceTimersByTime(step);
  }
  expect(signals).toEqual(expected);
});
