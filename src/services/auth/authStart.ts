import type { AuthUser } from '#/shared/wire/auth.ts';
import { apiClient } from '../api/apiClient.ts';
import { watchUnauthorized } from '../api/envelope.ts';
import { ApiFailure } from '../api/readData.ts';
import { failureText, removeQueryKeys, replaceUrl } from '../lib/index.ts';
import {
  adoptSession,
  checkSession,
  fetchSessionUser,
  getUserUnlessSwitched,
  isOnboarding,
  loseSession,
  markOnboarding,
  wasSessionEnded,
} from './authSession.ts';
import {
  type AuthChange,
  type AuthState,
  getAuthState,
  NO_REGISTRATION,
  ONBOARDING_KEY,
  type ProviderProfile,
  publish,
  SIGNED_OUT,
  storedRegistration,
} from './authState.ts';
import { signUpMark, wasStartedHere } from './providerRedirect.ts';
import { requireData } from './results.ts';
import { accountManager } from './storedAccounts.ts';
import { fromStoredAccount, normalizeUser } from './userRecord.ts';

const UNREACHABLE = 'Server currently unreachable';
const NOT_COMPLETED = 'Authentication could not be completed.';
const CHOOSE_AGAIN = 'Please choose your sign-in provider again.';

/** Messages by `oauth_error`. The URL has a message too, which is never shown, because anybody can write a link. */
const PROVIDER_ERRORS = new Map([
  ['ACCOUNT_NOT_FOUND', 'No Kelumi account was found with this Google or Apple account. Please register first.'],
  ['ACCOUNT_ALREADY_EXISTS', 'A Kelumi account already exists for this Google or Apple account. Please sign in instead.'],
  [
    'ACCOUNT_LINK_VERIFICATION_REQUIRED',
    'A Kelumi account with this email already exists. Please sign in to it and verify your email to link this sign-in method.',
  ],
]);

const HANDOFF_KEYS = ['oauth_handoff', 'oauth_nonce', 'provider'];

/** State changes from a failed provider redirect, published once the session has been verified. */
type RedirectOutcome = AuthChange;

/** Loads the provider's profile for a registration code, to prefill the sign-up form. */
async function prepareRegistration(code: string): Promise<RedirectOutcome | null> {
  storedRegistration.write(code);
  try {
    const response = await apiClient.post<{ registrationHandoffCode: string; providerIdentity?: ProviderProfile }>(
      '/api/auth/oauth-registration/prepare',
      { code },
    );
    const data = requireData(response, 'Google registration could not be prepared.', 'registrationHandoffCode');
    publish({
      ...SIGNED_OUT,
      error: null,
      pendingProviderRegistrationCode: data.registrationHandoffCode,
      pendingProviderRegistrationProfile: data.providerIdentity ?? null,
      pendingProviderOnboarding: false,
    });
    return null;
  } catch (error) {
    console.warn('[AuthService] OAuth registration handoff failed:', error);
    // Keeping a rejected code would make every later start fail on it. After a network error the next start retries.
    const rejected = error instanceof ApiFailure && NO_REGISTRATION;
    return { ...rejected, error: failureText(error, 'Registration could not be completed. Please try again.') };
  } finally {
    replaceUrl('/');
  }
}

/** Exchanges the hand-off code of a full-page provider sign-in for a session. */
async function completeSignIn(code: string, isFlaggedNew: boolean): Promise<RedirectOutcome | null> {
  try {
    const response = await apiClient.post<{ token: string; user: AuthUser; isNewUser?: boolean }>('/api/auth/oauth-handoff/exchange', {
      code,
    });
    const { token, user, isNewUser } = requireData(response, 'Authentication handoff could not be completed.', 'token', 'user');
    const isNew = isNewUser === true || isFlaggedNew || signUpMark.read() !== '';
    signUpMark.remove();
    adoptSession(normalizeUser(user), { token, person: isNew ? 'new' : 'back', extraState: { pendingProviderOnboarding: isNew } });
    removeQueryKeys(HANDOFF_KEYS, '/');
    return null;
  } catch (error) {
    const wasRejected = error instanceof ApiFailure;
    if (wasRejected) removeQueryKeys(HANDOFF_KEYS);
    // The URL keeps the code, so that a reload retries.
    else console.warn('[AuthService] OAuth handoff exchange failed:', error);
    return {
      error: wasRejected ? error.message : `${NOT_COMPLETED} Please try again.`,
      pendingProviderOnboarding: false,
    };
  }
}

/** Handles the keys that a provider redirect put in the URL. Returns null if that settled the auth state. */
async function returnFromProvider(): Promise<RedirectOutcome | null> {
  const query = new URLSearchParams(window.location.search);
  const hash = new URLSearchParams(window.location.hash.slice(1));
  const key = (name: string) => query.get(name) || hash.get(name);

  const errorCode = key('oauth_error');
  if (errorCode) {
    removeQueryKeys(['oauth_error', 'oauth_message', 'oauth_route', 'provider']);
    const error = errorCode === 'OAUTH_CANCELLED' ? null : (PROVIDER_ERRORS.get(errorCode) ?? NOT_COMPLETED);
    return { ...NO_REGISTRATION, error, pendingProviderOnboarding: false };
  }

  const registration = key('oauth_registration');
  const handoff = query.get('oauth_handoff');
  if (!registration && !handoff) {
    const interrupted = storedRegistration.read();
    return interrupted && !apiClient.getToken() ? prepareRegistration(interrupted) : {};
  }
  if (!wasStartedHere(key('oauth_nonce'))) {
    // Prevents login CSRF: a link must not sign in to its sender's account, nor add the sender's identity to a new account.
    replaceUrl('/');
    return { ...NO_REGISTRATION, error: CHOOSE_AGAIN };
  }
  return registration ? prepareRegistration(registration) : completeSignIn(handoff ?? '', query.get('oauth_onboarding') === '1');
}

/** Keeps the stored session when the server is unreachable. */
function keepSession(redirectOutcome: RedirectOutcome): void {
  const extraState = { error: UNREACHABLE, ...redirectOutcome };
  const account = accountManager.getActiveAccount();
  if (getAuthState().isAuthenticated && getUserUnlessSwitched()) publish({ status: 'authenticated', ...extraState });
  else if (account.id) publish({ status: 'authenticated', user: fromStoredAccount(account), endedHandle: '', ...extraState });
  else publish({ ...SIGNED_OUT, ...extraState });
}

async function verifySession(redirectOutcome: RedirectOutcome): Promise<void> {
  apiClient.reloadToken();
  const token = apiClient.getToken();
  if (!token && wasSessionEnded()) return loseSession(redirectOutcome);
  if (!token) return publish({ ...SIGNED_OUT, error: null, pendingProviderOnboarding: false, ...redirectOutcome });

  publish({ status: 'loading' });
  /** Undefined if the request failed. */
  let user: AuthUser | null | undefined;
  try {
    user = await fetchSessionUser();
  } catch (error) {
    console.warn('[AuthService] Session verification failed; preserving saved session:', error);
  }
  apiClient.reloadToken();
  // The token changed during the request, in this tab or another, so the response is stale.
  if (apiClient.getToken() !== token) return verifySession({});

  if (user === undefined) keepSession(redirectOutcome);
  else if (user) {
    const pendingNativeOnboarding = isOnboarding(user);
    markOnboarding(user);
    adoptSession(user, { person: 'back', extraState: { pendingProviderOnboarding: false, pendingNativeOnboarding, ...redirectOutcome } });
  } else loseSession(redirectOutcome);
}

async function start(): Promise<AuthState> {
  const redirectOutcome = typeof window === 'undefined' ? {} : await returnFromProvider();
  if (redirectOutcome) await verifySession(redirectOutcome);
  return getAuthState();
}

let inFlight: Promise<AuthState> | null = null;

/** Restores the session. Overlapping calls share one run, because a code in the URL works only once. */
export function init(): Promise<AuthState> {
  inFlight ??= start().finally(() => {
    inFlight = null;
  });
  return inFlight;
}

watchUnauthorized(checkSession);
if (typeof window !== 'undefined') {
  const follow = () => {
    apiClient.reloadToken();
    init();
  };
  window.addEventListener('storage', ({ key, newValue }) => {
    // Another tab switched accounts, and requests from this tab would use the new token.
    if (key === 'kelumi_token' || key === null) follow();
    // Another tab finished onboarding, and saving a step here would reopen it. A run in flight may be stale, so this waits and runs again.
    if (key === ONBOARDING_KEY && !newValue) Promise.resolve(inFlight).then(init);
  });
  // A page restored from the back/forward cache has missed any storage events.
  window.addEventListener('pageshow', ({ persisted }) => {
    if (persisted) follow();
  });
}
