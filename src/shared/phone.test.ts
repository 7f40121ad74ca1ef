import { expect, test } from 'vitest';
import { getPhoneLookupVariants, normalizePhoneNumber } from './phone.ts';

test.each([
  [' +234 (801) 234-56.78 ', '+2348012345678'],
  ['00234 801 2345678', '+2348012345678'],
  ['08012345678', ''],
  ['+123456', ''],
  ['+1234567', '+1234567'],
  ['234+8012345678', ''],
])('%s is stored as "%s" and looked up as typed too', (typed, stored) => {
  expect(normalizePhoneNumber(typed)).toBe(stored);
  expect(getPhoneLookupVariants(typed)).toEqual([...new Set([stored, typed.trim()])].filter(Boolean));
});
