/*
 * Checks three pure helpers behind the profile form with tables of inputs and results: website
 * links, phone number splitting and avatar sizes.
 */
import { expect, test } from 'vitest';
import { composeAfricanPhoneNumber, splitPhoneNumber } from '#/services/auth/callingCodes.ts';
import { fitAvatar } from '#/services/device/profileMedia.ts';
import { websiteUrl } from './profile.ts';

test.each([
  ['amara.example/songs', 'https://amara.example/songs'],
  ['amara.example:8443', 'https://amara.example:8443/'],
  ['HTTP://amara.example', 'http://amara.example/'],
  ['javascript:alert(1)', undefined],
  ['data:text/html,hello', undefined],
  ['not a site', undefined],
])('the website %s links to %s', (website, expected) => {
  expect(websiteUrl(website)).toBe(expected);
});

// The +44 number is kept whole beside the default +234, and composing must then leave it as it is.
// Checking both directions shows that an unedited form gives back the stored text.
test.each([
  ['+2348031234567', '+234', '8031234567'],
  ['+27821234567', '+27', '821234567'],
  ['+447700900123', '+234', '+447700900123'],
  ['', '+234', ''],
])('the stored number "%s" is prefilled without doubling its calling code', (stored, callingCode, number) => {
  expect(splitPhoneNumber(stored)).toEqual({ callingCode, number });
  expect(composeAfricanPhoneNumber(number, callingCode)).toBe(stored);
});

// The longer side is limited to 400: 1000 x 500 is scaled by 0.4 to 400 x 200, while 300 x 200 is
// not enlarged. For 1 x 4000 the factor 0.1 would leave a width of 0.1, so the width is held at 1.
test.each([
  [1000, 500, 400, 200],
  [500, 500, 400, 400],
  [300, 200, 300, 200],
  [1, 4000, 1, 400],
])('a photo of %i x %i becomes %i x %i', (fromWidth, fromHeight, width, height) => {
  expect(fitAvatar(fromWidth, fromHeight)).toEqual({ width, height });
});
