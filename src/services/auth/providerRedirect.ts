// State that is stored while the user is at a provider.
import { storedList, storedText } from '../lib/index.ts';

const SIGN_UP_KEY = 'kelumi_pending_provider_onboarding';

const signUpMarks = [storedText(SIGN_UP_KEY, 'session'), storedText(SIGN_UP_KEY)];

/** The time at which a provider sign-up started. Empty if none is pending. */
export const signUpMark = {
  set(): void {
    for (const mark of signUpMarks) mark.write(String(Date.now()));
  },
  read: (): string => signUpMarks.map((mark) => mark.read()).find(Boolean) ?? '',
  remove(): void {
    for (const mark of signUpMarks) mark.remove();
  },
};

const MAX_STARTED = 10;
const startedNonces = storedList('kelumi_provider_nonces');

/**
 * Remembers the nonce of a sign-in that this browser starts. Several tabs can be at a provider at once, and a nonce outlives its
 * use, because the user can go back to the provider and choose another account.
 */
export const rememberStarted = (nonce: string): boolean => startedNonces.write([nonce, ...startedNonces.read()].slice(0, MAX_STARTED));

/** The server returns the nonce with the code, so a code without a known one comes from another person's sign-in. */
export const wasStartedHere = (nonce: string | null): boolean => !!nonce && startedNonces.read().includes(nonce);
