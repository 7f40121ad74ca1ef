import type { AuthUser } from '#/shared/wire/auth.ts';
import { apiClient } from '../api/apiClient.ts';
import { storedText } from '../lib/index.ts';
import { adoptSession } from './authSession.ts';
import { type ProviderProfile, publish, SIGNED_OUT } from './authState.ts';
import { isOwnOrigin, isPhoneApp, type Provider, pageOrigin, providerCallback, usesFullPageRedirect } from './platform.ts';
import { rememberStarted, signUpMark } from './providerRedirect.ts';
import { failed, requireData } from './results.ts';
import { normalizeUser } from './userRecord.ts';

export type Intent = 'login' | 'register';

export interface ProviderSignInResult {
  success: boolean;
  user?: AuthUser;
  isNewUser?: boolean;
  /** The provider's identity has no account yet. */
  pendingRegistration?: { code: string; profile: ProviderProfile | null };
  cancelled?: boolean;
  error?: string;
  errorCode?: string;
}

interface SignedIn {
  token: string;
  user: AuthUser;
  isNewUser?: boolean;
}

interface Registration {
  registrationHandoffCode?: string;
  providerIdentity?: ProviderProfile;
}

const CANCELLED: ProviderSignInResult = { success: false, cancelled: true };
const failure = (error: string): ProviderSignInResult => ({ success: false, error });
const labelOf = (provider: Provider): string => (provider === 'google' ? 'Google' : 'Apple');

function signIn({ token, user: record, isNewUser: isNew }: SignedIn): ProviderSignInResult {
  const user = normalizeUser(record);
  const isNewUser = isNew === true;
  adoptSession(user, { token, person: isNewUser ? 'new' : 'back', extraState: { pendingProviderOnboarding: isNewUser } });
  return { success: true, user, isNewUser };
}

function startRegistration({ registrationHandoffCode, providerIdentity }: Registration): ProviderSignInResult {
  const code = String(registrationHandoffCode ?? '').trim();
  if (!code) return failure('Google registration could not be prepared.');
  const profile = providerIdentity ?? null;
  publish({
    ...SIGNED_OUT,
    error: null,
    pendingProviderRegistrationCode: code,
    pendingProviderRegistrationProfile: profile,
    pendingProviderOnboarding: false,
  });
  return { success: true, pendingRegistration: { code, profile } };
}

interface Credential {
  idToken: string;
  intent?: Intent;
  state?: string;
  redirectUri?: string;
}

/** Exchanges a provider's ID token for a session. */
export async function authenticateWithProvider(provider: Provider, credential: Credential): Promise<ProviderSignInResult> {
  const label = labelOf(provider);
  try {
    const response = await apiClient.post<SignedIn & Registration>(`/api/auth/${provider}`, credential);
    const data = requireData(response, `Could not complete ${label} authentication.`);
    if (data.token && data.user) return signIn(data);
    if (data.registrationHandoffCode) return startRegistration(data);
    return failure(`Could not complete ${label} authentication.`);
  } catch (error) {
    return failed(error, `Network error during ${label} authentication.`);
  }
}

/** The message that the callback page posts to its opener. */
interface PopupMessage {
  type?: unknown;
  provider?: unknown;
  success?: boolean;
  cancelled?: boolean;
  error?: string | null;
  idToken?: unknown;
  state?: unknown;
  nonce?: unknown;
  data?: Partial<SignedIn & Registration>;
}

/** What the authorize URL was requested with. */
interface StartedSignIn {
  url: string;
  redirectUri: string;
  nonce: string;
}

/** Returns undefined for a message that does not end the sign-in. */
function readMessage(provider: Provider, message: PopupMessage, { redirectUri, nonce }: StartedSignIn) {
  const { type, idToken, state, data = {} } = message;
  // A page that opened this one can load the result of its own sign-in in the popup.
  if (message.data && message.nonce !== nonce) return undefined;
  if (type === 'KELUMI_OAUTH_REGISTRATION') return startRegistration(data);
  if (type === 'KELUMI_OAUTH_TOKEN' && idToken && state) {
    return authenticateWithProvider(provider, { idToken: String(idToken), state: String(state), redirectUri });
  }
  if (type !== 'KELUMI_OAUTH_RESULT') return undefined;
  if (message.cancelled) return CANCELLED;
  if (message.success && data.token && data.user) return signIn(data as SignedIn);
  return failure(message.error || `Could not complete ${labelOf(provider)} sign-in.`);
}

const CLOSED_CHECK_MS = 400;

/** Settles when the popup posts a result, when it closes, or after the optional timeout. */
function popupOutcome(popup: Window, provider: Provider, started: StartedSignIn, timeoutMs?: number): Promise<ProviderSignInResult> {
  // Many phone browsers lack `Promise.withResolvers`.
  let resolve: (outcome: ProviderSignInResult | Promise<ProviderSignInResult>) => void;
  const promise = new Promise<ProviderSignInResult>((settle) => {
    resolve = settle;
  });
  const end = new AbortController();
  let wasClosed = false;

  const onMessage = ({ origin, data }: MessageEvent) => {
    if (!isOwnOrigin(origin) || typeof data !== 'object' || data?.provider !== provider) return;
    const outcome = readMessage(provider, data, started);
    if (outcome) resolve(outcome);
  };
  window.addEventListener('message', onMessage, { signal: end.signal });
  const check = setInterval(() => {
    // The callback page posts its result and closes at once, so the message gets one more interval to arrive.
    if (wasClosed) resolve(CANCELLED);
    wasClosed = popup.closed;
  }, CLOSED_CHECK_MS);
  const timeout = timeoutMs && setTimeout(() => resolve(failure('Google sign-in timed out. Please try again.')), timeoutMs);

  return promise.finally(() => {
    end.abort();
    clearInterval(check);
    clearTimeout(timeout);
    popup.close();
  });
}

/** Requests the URL of the provider's sign-in page, and remembers its nonce. */
async function startSignIn(provider: Provider, intent: Intent): Promise<StartedSignIn> {
  const callback = providerCallback(provider);
  const query = new URLSearchParams({ redirect_uri: callback, client_origin: pageOrigin(), intent });
  const response = await apiClient.get<{ url: string; redirectUri?: string }>(`/api/auth/${provider}/url?${query}`);
  const { url, redirectUri = callback } = requireData(response, `${labelOf(provider)} authentication is not configured yet.`, 'url');
  const nonce = new URL(url).searchParams.get('nonce') ?? '';
  // A popup that the provider's page cut off from its opener returns like a redirect.
  rememberStarted(nonce);
  return { url, redirectUri, nonce };
}

const returnPath = storedText('kelumi_oauth_return_path', 'session');

/** Redirects the page to the provider. `init` completes the sign-in after the redirect back. */
function redirectToProvider(url: string, intent: Intent): Promise<ProviderSignInResult> {
  if (intent === 'register') {
    signUpMark.set();
    returnPath.write('/');
  } else {
    // A marker left by an abandoned sign-up would make this user count as new.
    signUpMark.remove();
  }
  // The callback page would take a page that opened this one for the app, post the result to it and close.
  window.opener = null;
  window.location.assign(url);
  // Settles only if the user presses Back and the page is restored from the back/forward cache.
  return new Promise((resolve) => window.addEventListener('pageshow', () => resolve(CANCELLED), { once: true }));
}

const WIDTH = 500;
const HEIGHT = 640;

/** Opens the popup synchronously in the click, before any request. After an `await`, browsers would block it. */
async function signInWithPopup(provider: Provider, intent: Intent, timeoutMs?: number): Promise<ProviderSignInResult> {
  const label = labelOf(provider);
  const left = Math.max(0, Math.round(window.screenX + (window.outerWidth - WIDTH) / 2));
  const top = Math.max(0, Math.round(window.screenY + (window.outerHeight - HEIGHT) / 2));
  const features = `width=${WIDTH},height=${HEIGHT},left=${left},top=${top},resizable=yes,scrollbars=yes`;
  const popup = window.open('about:blank', `kelumi_${provider}_oauth`, features);
  if (!popup) return failure(`Please allow popups in your browser to continue with ${label}.`);
  try {
    const started = await startSignIn(provider, intent);
    popup.location.href = started.url;
    return await popupOutcome(popup, provider, started, timeoutMs);
  } catch (error) {
    popup.close();
    return failed(error, `Unable to start ${label} sign-in.`);
  }
}

export const continueWithGoogleWebPopup = (intent: Intent = 'login'): Promise<ProviderSignInResult> =>
  signInWithPopup('google', intent, 300_000);

/** Starts a provider sign-in by popup, redirect or native dialog, depending on the platform. Never throws. */
export async function continueWithProvider(provider: Provider, intent: Intent = 'login'): Promise<ProviderSignInResult> {
  if (!isPhoneApp() && !usesFullPageRedirect()) {
    return provider === 'google' ? continueWithGoogleWebPopup(intent) : signInWithPopup(provider, intent);
  }
  try {
    if (provider === 'google' && isPhoneApp()) {
      const phone = await import('./phoneGoogle.ts');
      const response = phone.isAndroidApp() ? await phone.requestGoogleIdToken() : null;
      if (response)
        return 'idToken' in response ? await authenticateWithProvider('google', { ...response, intent }) : { success: false, ...response };
    }
    const { url } = await startSignIn(provider, intent);
    return await redirectToProvider(url, intent);
  } catch (error) {
    return failed(error, `Unable to connect to ${labelOf(provider)} right now.`);
  }
}
