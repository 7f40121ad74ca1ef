import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { notices, notify } from './notify.ts';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const shown = () => notices.get().list.map(({ text }) => text);

test('the newest three notices stand for four seconds, errors for six, the same words once', () => {
  notify('one');
  notify('two', 'error');
  notify('three');
  notify('two', 'error');
  expect(shown()).toEqual(['one', 'three', 'two']);
  notify('four');
  expect(shown()).toEqual(['three', 'two', 'four']);
  vi.advanceTimersByTime(3999);
  expect(shown()).toHaveLength(3);
  vi.advanceTimersByTime(1);
  expect(shown()).toEqual(['two']);
  vi.advanceTimersByTime(2000);
  expect(shown()).toEqual([]);
});
