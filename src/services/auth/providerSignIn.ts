import type { AuthUser } from '#/shared/wire/auth.ts';
import { apiClient } from '../api/apiClient.ts';
import { storedText } from '../lib/index.ts';
import { adoptSession } from './authSession.ts';
import { type ProviderProfile, publish, SIGNED_OUT } from './authState.ts';
import { isOwnOrigin, isPhoneApp, leavesPageForProvider, type Provider, pageOrigin, providerCallback } from './platform.ts';
import { signUpMark, startTrip } from './providerRedirect.ts';
import { failed, needData } from './results.ts';
import { normalizeUser } from './userRecord.ts';

export type Intent = 'login' | 'register';

export interface ProviderSignInResult {
  success: boolean;
  user?: AuthUser;
  isNewUser?: boolean;
  /** The provider knows somebody who has no account yet. */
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
const refused = (error: string): ProviderSignInResult => ({ success: false, error });
const labelOf = (provider: Provider): string => (provider === 'google' ? 'Google' : 'Apple');

function signIn({ token, user: record, isNewUser: isNew }: SignedIn): ProviderSignInResult {
  const user = normalizeUser(record);
  const isNewUser = isNew === true;
  adoptSession(user, { token, person: isNewUser ? 'new' : 'back', also: { pendingProviderOnboarding: isNewUser } });
  return { success: true, user, isNewUser };
}

function startRegistration({ registrationHandoffCode, providerIdentity }: Registration): ProviderSignInResult {
  const code = String(registrationHandoffCode ?? '').trim();
  if (!code) return refused('Google registration could not be prepared.');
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

/** Signs in with what a provider has signed. */
export async function authenticateWithProvider(provider: Provider, credential: Credential): Promise<ProviderSignInResult> {
  const label = labelOf(provider);
  try {
    const answer = await apiClient.post<SignedIn & Registration>(`/api/auth/${provider}`, credential);
    const data = needData(answer, `Could not complete ${label} authentication.`);
    if (data.token && data.user) return signIn(data);
    if (data.registrationHandoffCode) return startRegistration(data);
    return refused(`Could not complete ${label} authentication.`);
  } catch (error) {
    return failed(error, `Network error during ${label} authentication.`);
  }
}

/** What the callback page says to the window that opened it. */
interface PopupMessage {
  type?: unknown;
  provider?: unknown;
  success?: boolean;
  cancelled?: boolean;
  error?: string | null;
  idToken?: unknown;
  state?: unknown;
  data?: Partial<SignedIn & Registration>;
}

/** Undefined for a message that does not end the sign-in. */
function readMessage(provider: Provider, message: PopupMessage, redirectUri: string) {
  const { type, idToken, state, data = {} } = message;
  if (type === 'KELUMI_OAUTH_REGISTRATION') return startRegistration(data);
  if (type === 'KELUMI_OAUTH_TOKEN' && idToken && state) {
    return authenticateWithProvider(provider, { idToken: String(idToken), state: String(state), redirectUri });
  }
  if (type !== 'KELUMI_OAUTH_RESULT') return undefined;
  if (message.cancelled) return CANCELLED;
  if (message.success && data.token && data.user) return signIn(data as SignedIn);
  return refused(message.error || `Could not complete ${labelOf(provider)} sign-in.`);
}

const CLOSED_CHECK = 400;

/** Waits for what the window reports, for its end, or for as long as the caller has patience. */
function popupOutcome(popup: Window, provider: Provider, redirectUri: string, patience?: number): Promise<ProviderSignInResult> {
  // `Promise.withResolvers` is younger than many phones.
  let resolve: (outcome: ProviderSignInResult | Promise<ProviderSignInResult>) => void;
  const promise = new Promise<ProviderSignInResult>((settle) => {
    resolve = settle;
  });
  const end = new AbortController();
  let wasClosed = false;

  const onMessage = ({ origin, data }: MessageEvent) => {
    if (!isOwnOrigin(origin) || typeof data !== 'object' || data?.provider !== provider) return;
    const outcome = readMessage(provider, data, redirectUri);
    if (outcome) resolve(outcome);
  };
  window.addEventListener('message', onMessage, { signal: end.signal });
  const check = setInterval(() => {
    // The page reports and closes itself at once: the report may still be on its way.
    if (wasClosed) resolve(CANCELLED);
    wasClosed = popup.closed;
  }, CLOSED_CHECK);
  const late = patience && setTimeout(() => resolve(refused('Google sign-in timed out. Please try again.')), patience);

  return promise.finally(() => {
    end.abort();
    clearInterval(check);
    clearTimeout(late);
    popup.close();
  });
}

/** Asks the server for the provider's sign-in page. */
async function findSignInPage(provider: Provider, intent: Intent) {
  const callback = providerCallback(provider);
  const query = new URLSearchParams({ redirect_uri: callback, client_origin: pageOrigin(), intent });
  const answer = await apiClient.get<{ url: string; redirectUri?: string }>(`/api/auth/${provider}/url?${query}`);
  const { url, redirectUri = callback } = needData(answer, `${labelOf(provider)} authentication is not configured yet.`, 'url');
  return { url, redirectUri };
}

const returnPath = storedText('kelumi_oauth_return_path', 'session');

/** Takes the whole page to the provider. The next start completes the sign-in. */
function leavePage(url: string, intent: Intent): Promise<ProviderSignInResult> {
  startTrip();
  if (intent === 'register') {
    signUpMark.set();
    returnPath.write('/');
  } else {
    // One of a sign-up that was given up would make this person count as new.
    signUpMark.remove();
  }
  window.location.assign(url);
  // Settles only for people who come back by the browser's own button and find this page as they left it.
  return new Promise((resolve) => window.addEventListener('pageshow', () => resolve(CANCELLED), { once: true }));
}

const WIDTH = 500;
const HEIGHT = 640;

/** Opens the window with the press, before the server is asked: later on browsers would block it. */
async function signInInWindow(provider: Provider, intent: Intent, patience?: number): Promise<ProviderSignInResult> {
  const label = labelOf(provider);
  const left = Math.max(0, Math.round(window.screenX + (window.outerWidth - WIDTH) / 2));
  const top = Math.max(0, Math.round(window.screenY + (window.outerHeight - HEIGHT) / 2));
  const look = `width=${WIDTH},height=${HEIGHT},left=${left},top=${top},resizable=yes,scrollbars=yes`;
  const popup = window.open('about:blank', `kelumi_${provider}_oauth`, look);
  if (!popup) return refused(`Please allow popups in your browser to continue with ${label}.`);
  try {
    const { url, redirectUri } = await findSignInPage(provider, intent);
    popup.location.href = url;
    return await popupOutcome(popup, provider, redirectUri, patience);
  } catch (error) {
    popup.close();
    return failed(error, `Unable to start ${label} sign-in.`);
  }
}

export const continueWithGoogleWebPopup = (intent: Intent = 'login'): Promise<ProviderSignInResult> =>
  signInInWindow('google', intent, 300_000);

/** What a provider's button does, wherever the client runs. Never throws. */
export async function continueWithProvider(provider: Provider, intent: Intent = 'login'): Promise<ProviderSignInResult> {
  if (!isPhoneApp() && !leavesPageForProvider()) {
    return provider === 'google' ? continueWithGoogleWebPopup(intent) : signInInWindow(provider, intent);
  }
  try {
    if (provider === 'google' && isPhoneApp()) {
      const phone = await import('./phoneGoogle.ts');
      const answer = phone.isAndroidApp() ? await phone.askGoogle() : null;
      if (answer)
        return 'idToken' in answer ? await authenticateWithProvider('google', { ...answer, intent }) : { success: false, ...answer };
    }
    const { url } = await findSignInPage(provider, intent);
    return await leavePage(url, intent);
  } catch (error) {
    return failed(error, `Unable to connect to ${labelOf(provider)} right now.`);
  }
}
