import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { notify, toasts } from './notify.ts';

beforeEach(() => {
  vi.useFakeTimers();
  toasts.reset();
});
afterEach(() => {
  vi.useRealTimers();
});

const shown = () => toasts.get().list.map(({ text }) => text);

test('shows the newest three toasts without duplicates, for four seconds or six for errors', () => {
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

test('a toast that announces a screen leaves early', () => {
  notify('Saved');
  notify('Opening wallet...', 'gold', { isOpening: true });
  vi.advanceTimersByTime(1000);
  expect(shown()).toEqual(['Saved']);
});

test('a toast replaces an older one about the same subject', () => {
  notify('Liked post', 'success', { subject: 'like' });
  notify('Link copied');
  notify('Removed like', 'success', { subject: 'like' });
  expect(shown()).toEqual(['Link copied', 'Removed like']);
});
