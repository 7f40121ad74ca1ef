// What the browser remembers while somebody is away at a provider's sign-in page.
import { storedText } from '../lib/index.ts';

const LONGEST_TRIP = 600_000;
const SIGN_UP_KEY = 'kelumi_pending_provider_onboarding';

const signUpMarks = [storedText(SIGN_UP_KEY, 'session'), storedText(SIGN_UP_KEY)];

/** Says when a sign-up through a provider began; empty when none is under way. */
export const signUpMark = {
  set(): void {
    for (const mark of signUpMarks) mark.write(String(Date.now()));
  },
  read: (): string => signUpMarks.map((mark) => mark.read()).find(Boolean) ?? '',
  remove(): void {
    for (const mark of signUpMarks) mark.remove();
  },
};

const tripBegan = storedText('kelumi_provider_trip_began_at');

export const startTrip = (): void => void tripBegan.write(String(Date.now()));
export const endTrip = tripBegan.remove;

/** Whether this browser itself went to a provider a moment ago. Otherwise a code in the address may be anybody's. */
export const isBackFromTrip = (): boolean => Date.now() - Number(tripBegan.read()) <= LONGEST_TRIP;
