// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { storedJson } from './stored.ts';

const isList = (value: unknown): value is string[] => Array.isArray(value);
const searches = storedJson('searches', isList, []);

afterEach(() => {
  vi.unstubAllGlobals();
  localStorage.clear();
});

test('a missing, malformed or wrongly typed value reads as the fallback', () => {
  expect(searches.read()).toEqual([]);
  expect(searches.write(['drums'])).toBe(true);
  expect(searches.read()).toEqual(['drums']);
  for (const broken of ['{', '{"a":1}', '']) {
    localStorage.setItem('searches', broken);
    expect(searches.read()).toEqual([]);
  }
});

test('blocked storage does not throw', () => {
  vi.stubGlobal('window', {
    get localStorage() {
      throw new DOMException('denied', 'SecurityError');
    },
  });
  expect(searches.write(['drums'])).toBe(false);
  expect(searches.read()).toEqual([]);
  expect(() => searches.remove()).not.toThrow();
});
