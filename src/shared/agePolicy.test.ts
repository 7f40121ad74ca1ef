import { expect, test } from 'vitest';
import { getAgeFromBirthDate, isAdultBirthDate } from './agePolicy.ts';

test.each([
  ['2008-12-20', '2026-12-20T00:00:00Z', 18],
  ['2008-12-21', '2026-12-20T23:59:59Z', 17],
  ['2008-02-29', '2026-02-28', 17],
  [' 2008-02-29 ', '2026-03-01', 18],
  ['2026-12-20', '2026-12-20', 0],
  ['2026-12-21', '2026-12-20', null],
  ['1899-12-31', '2026-12-20', null],
  ['2023-02-29', '2026-12-20', null],
  ['2008-12-20T00:00', '2026-12-20', null],
  [undefined, '2026-12-20', null],
])('born on %s, the age on %s is %s', (birthDate, day, age) => {
  expect(getAgeFromBirthDate(birthDate, new Date(day))).toBe(age);
  expect(isAdultBirthDate(birthDate, new Date(day))).toBe(age === 18);
});
