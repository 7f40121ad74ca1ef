// Native Google sign-in. Loaded only in the phone app.
import { registerPlugin } from '@capacitor/core';
import { isAndroidApp } from '../device/nativePlugins.ts';
import { failureText } from '../lib/index.ts';
import { googleWebClientId } from './platform.ts';

/**
 * Passed on so that `continueWithProvider` gets the platform check and the sign-in from one
 * dynamic import.
 */
export { isAndroidApp };

interface SocialLoginPlugin {
  initialize(options: { google: { webClientId: string; mode: 'online' } }): Promise<void>;
  login(request: {
    provider: 'google';
    options: { scopes: string[]; filterByAuthorizedAccounts: boolean };
  }): Promise<{ result?: { idToken?: string | null } }>;
}

const SocialLogin = registerPlugin<SocialLoginPlugin>('SocialLogin');

/**
 * Holds the promise rather than a flag, so a sign-in that starts during the initialization waits
 * for the same call.
 */
let ready: Promise<void> | null = null;

/** Runs once per page. A failure is not cached, so the next sign-in retries. */
function initialize(): Promise<void> {
  ready ??= SocialLogin.initialize({ google: { webClientId: googleWebClientId, mode: 'online' } }).catch((error) => {
    ready = null;
    throw error;
  });
  return ready;
}

/** Opens the native dialog and returns Google's ID token. */
export async function requestGoogleIdToken(): Promise<{ idToken: string } | { cancelled: true } | { error: string }> {
  // The initialization is inside the `try` too, so its failure comes back as a result and does not
  // reject.
  try {
    await initialize();
    const options = { scopes: ['profile', 'email'], filterByAuthorizedAccounts: false };
    const { result } = await SocialLogin.login({ provider: 'google', options });
    return result?.idToken ? { idToken: result.idToken } : { error: 'Google sign-in did not return an ID token.' };
  } catch (error) {
    // The plugin can reject with a plain object whose reason is in `error`. `Object` makes the
    // destructuring work for null as well.
    const { error: reason = '' } = Object(error) as { error?: unknown };
    // A cancellation is known only by its wording, in either case: `Sheet was DISMISSED` gives
    // `cancelled`, and `No network` goes on to the logged error.
    if (/cancel|dismiss|closed/i.test(failureText(error, String(reason)))) return { cancelled: true };
    console.error('[AuthService] Native Google sign-in failed:', error);
    return { error: 'Could not complete Google sign-in.' };
  }
}
