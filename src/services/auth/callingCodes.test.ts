/*
 * Checks country detection, number composition and the calling code table with inputs at the edge
 * of each rule.
 */
import { expect, test } from 'vitest';
import { AFRICAN_COUNTRY_CODES, COUNTRY_CALLING_CODES, composeAfricanPhoneNumber, detectPhoneCountry } from './callingCodes.ts';

// "Songs and hanging" contains "ng" only inside words, so it does not confirm Nigeria. "+262" is
// listed but has no phrase, hence the fallback.
test.each([
  ['+234 801 234 5678', 'Lagos, NG', 'Nigeria', 'high'],
  ['00234-801', 'Accra', 'Nigeria', 'phone_primary'],
  ['+234801', 'Songs and hanging', 'Nigeria', 'phone_primary'],
  ['+27821234567', null, 'South Africa', 'phone_primary'],
  ['+262123', null, 'Kelumi', 'fallback'],
  ['0801234567', 'Lagos, Nigeria', 'Kelumi', 'fallback'],
  ['+1555', null, 'Kelumi', 'fallback'],
])('%s with the location %s is detected as %s', (phone, location, countryName, confidence) => {
  expect(detectPhoneCountry(phone, location)).toMatchObject({ countryName, confidence });
});

test.each([
  [' - ', ''],
  ['0801 (234)', '+234801234'],
  ['+27 82.1', '+27821'],
])('%j with the calling code "+234" becomes %j', (typed, number) => {
  expect(composeAfricanPhoneNumber(typed, '+234')).toBe(number);
});

test('the table is complete and sorted', () => {
  expect(COUNTRY_CALLING_CODES).toHaveLength(56);
  expect(COUNTRY_CALLING_CODES[0]).toMatchObject({ flag: 'NG', emojiFlag: '🇳🇬', region: 'West Africa', validationStatus: 'approved' });
  // The order is that of strings, not numbers: "+269" precedes "+27" because "6" sorts before "7".
  expect(AFRICAN_COUNTRY_CODES.map(({ code }) => code).slice(-4)).toEqual(['+269', '+27', '+290', '+291']);
});
