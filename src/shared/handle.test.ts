import { expect, test } from 'vitest';
import { cleanHandle, plainHandle } from './handle.ts';

test.each([
  ['Ṣadé', 'sade', 'sade'],
  ['@Ṣadé Ọlá', 'sadeola', 'sade_ola'],
  ['e\u0301mile\u0301', 'emile', 'emile'],
  ['the.one_1', 'theone_1', 'the_one_1'],
  ['Йен', '', '___'],
])('%s becomes the handle %j, or %j with a substitute', (typed, handle, substituted) => {
  expect([cleanHandle(typed), cleanHandle(typed, '_')]).toEqual([handle, substituted]);
});

test('a handle is found however it is typed', () => {
  expect(plainHandle(' @Ṣadé Ọlá ')).toBe('sadeola');
});

test('only the start of an endless text is read, because accents take long to normalize', () => {
  expect(plainHandle(`Ada${'\u0301'.repeat(1000)}x`)).toBe('ada');
});
