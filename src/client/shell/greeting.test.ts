import { expect, test } from 'vitest';
import { chooseGreeting } from './greeting.ts';

const DAY = 86_400_000;
const at = (hour: number) => new Date(2026, 5, 10, hour, 30);
const first = () => 0;

test.each([
  ['the first time on this device', at(9), null, 'Welcome to Kelumi, Ada! Your space is ready.'],
  ['after a week, at any hour', at(9), 8, 'You disappeared on me, Ada! I was starting to miss you.'],
  ['after three days', at(23), 3, "Look who's back, Ada! We've missed you."],
  ['in the morning', at(5), 2, 'Good morning, Ada! Ready to make today count?'],
  ['in the afternoon', at(12), 0.1, "Good afternoon, Ada! How's your day going?"],
  ['in the evening', at(21), 0.1, 'Good evening, Ada! Here for some entertainment?'],
  ['at night, the same day', at(2), 0.1, "Ada, still awake? There's always something happening on Kelumi."],
  ['at night, two days later', at(23), 2, 'Welcome back, Ada! I missed you.'],
])('greets %s', (_case, now, daysAway, text) => {
  const last = daysAway === null ? 0 : now.getTime() - daysAway * DAY;
  expect(chooseGreeting({ name: 'Ada', now, last }, first)).toBe(text);
});
