// State that is stored across a full-page redirect to a provider.
import { storedText } from '../lib/index.ts';

const MAX_REDIRECT_MS = 600_000;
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

const redirectStartedAt = storedText('kelumi_provider_trip_began_at');

export const markRedirectStarted = (): void => void redirectStartedAt.write(String(Date.now()));
export const clearRedirectMark = redirectStartedAt.remove;

/** Whether this browser recently started a provider redirect. If not, a code in the URL may come from an attacker. */
export const isReturningFromRedirect = (): boolean => Date.now() - Number(redirectStartedAt.read()) <= MAX_REDIRECT_MS;
