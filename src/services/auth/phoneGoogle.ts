// Sign-in with Google through the Android app. Loaded only inside of a phone app.
import { registerPlugin } from '@capacitor/core';
import { isAndroidApp } from '../device/nativePlugins.ts';
import { failureText } from '../lib/index.ts';
import { googleWebClientId } from './platform.ts';

export { isAndroidApp };

interface SocialLoginPlugin {
  initialize(options: { google: { webClientId: string; mode: 'online' } }): Promise<void>;
  login(request: {
    provider: 'google';
    options: { scopes: string[]; filterByAuthorizedAccounts: boolean };
  }): Promise<{ result?: { idToken?: string | null } }>;
}

const SocialLogin = registerPlugin<SocialLoginPlugin>('SocialLogin');

let ready: Promise<void> | null = null;

/** Once for each page; a failure is forgotten, so that the next sign-in tries again. */
function initialize(): Promise<void> {
  ready ??= SocialLogin.initialize({ google: { webClientId: googleWebClientId, mode: 'online' } }).catch((error) => {
    ready = null;
    throw error;
  });
  return ready;
}

/** Google's proof of who the person is. */
export async function askGoogle(): Promise<{ idToken: string } | { cancelled: true } | { error: string }> {
  try {
    await initialize();
    const options = { scopes: ['profile', 'email'], filterByAuthorizedAccounts: false };
    const { result } = await SocialLogin.login({ provider: 'google', options });
    return result?.idToken ? { idToken: result.idToken } : { error: 'Google sign-in did not return an ID token.' };
  } catch (error) {
    const { error: reason = '' } = Object(error) as { error?: unknown };
    if (/cancel|dismiss|closed/i.test(failureText(error, String(reason)))) return { cancelled: true };
    console.error('[AuthService] Native Google sign-in failed:', error);
    return { error: 'Could not complete Google sign-in.' };
  }
}
