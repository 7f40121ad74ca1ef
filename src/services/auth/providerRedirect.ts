// State that is stored while the user is at a provider.
import { storedText } from '../lib/index.ts';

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

/**
 * The nonce of the sign-in that this browser started last. The server returns it with the code, so a code without it comes from
 * somebody else's sign-in. It outlives its use, because the user can go back to the provider and choose another account.
 */
export const startedNonce = storedText('kelumi_provider_nonce');
