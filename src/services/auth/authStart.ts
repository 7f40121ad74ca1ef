import type { AuthUser } from '#/shared/wire/auth.ts';
import { apiClient } from '../api/apiClient.ts';
import { ApiFailure } from '../api/readData.ts';
import { failureText, storedText } from '../lib/index.ts';
import { adoptSession, askWho, isOnboarding, markOnboarding } from './authSession.ts';
import { type AuthState, getAuthState, NO_REGISTRATION, ONBOARDING_KEY, type ProviderProfile, publish, SIGNED_OUT } from './authState.ts';
import { endTrip, isBackFromTrip, signUpMark } from './providerRedirect.ts';
import { needData } from './results.ts';
import { accountManager } from './storedAccounts.ts';
import { fromStoredAccount, normalizeUser } from './userRecord.ts';

const UNREACHABLE = 'Server currently unreachable';
const LONGEST_MESSAGE = 200;

/** What a failed return from a provider leaves to say, once it is clear whether somebody is signed in. */
type Afterwards = Partial<AuthState>;

/** A registration code that could not be looked up for want of a connection. */
const waitingRegistration = storedText('kelumi_oauth_oauth_registration', 'session');

function replaceAddress(drop: string[], path = window.location.pathname): void {
  const query = new URLSearchParams(window.location.search);
  for (const key of drop) query.delete(key);
  window.history.replaceState({}, '', `${path}${query.size > 0 ? `?${query}` : ''}${window.location.hash}`);
}

/** Shows the sign-up form whom it is for. */
async function prepareRegistration(code: string): Promise<Afterwards | null> {
  waitingRegistration.write(code);
  try {
    const answer = await apiClient.post<{ registrationHandoffCode: string; providerIdentity?: ProviderProfile }>(
      '/api/auth/oauth-registration/prepare',
      { code },
    );
    const data = needData(answer, 'Google registration could not be prepared.', 'registrationHandoffCode');
    waitingRegistration.remove();
    endTrip();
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
    // A refused code stays refused. Kept, it would stand in the way of every later start.
    if (error instanceof ApiFailure) waitingRegistration.remove();
    return { ...NO_REGISTRATION, error: failureText(error, 'Registration could not be completed. Please try again.') };
  } finally {
    window.history.replaceState({}, '', '/');
  }
}

/** Takes over the session that a sign-in in the whole window has opened. */
async function completeSignIn(code: string, isSaidToBeNew: boolean): Promise<Afterwards | null> {
  try {
    const answer = await apiClient.post<{ token: string; user: AuthUser; isNewUser?: boolean }>('/api/auth/oauth-handoff/exchange', {
      code,
    });
    const { token, user, isNewUser } = needData(answer, 'Authentication handoff could not be completed.', 'token', 'user');
    const isNew = isNewUser === true || isSaidToBeNew || signUpMark.read() !== '';
    signUpMark.remove();
    endTrip();
    adoptSession(normalizeUser(user), { token, person: isNew ? 'new' : 'back', also: { pendingProviderOnboarding: isNew } });
    replaceAddress(['oauth_handoff', 'provider'], '/');
    return null;
  } catch (error) {
    const wasRefused = error instanceof ApiFailure;
    if (wasRefused) {
      endTrip();
      replaceAddress(['oauth_handoff', 'provider']);
    } else {
      // The address stays, so that a reload tries again.
      console.warn('[AuthService] OAuth handoff exchange failed:', error);
    }
    return {
      error: wasRefused ? error.message : 'Authentication could not be completed. Please try again.',
      pendingProviderOnboarding: false,
    };
  }
}

/** Ends a trip to a provider's sign-in page. Null when that has settled who is signed in. */
async function returnFromProvider(): Promise<Afterwards | null> {
  const query = new URLSearchParams(window.location.search);
  const hash = new URLSearchParams(window.location.hash.slice(1));
  const key = (name: string) => query.get(name) || hash.get(name);

  if (key('oauth_error')) {
    endTrip();
    replaceAddress(['oauth_error', 'oauth_message', 'oauth_route', 'provider']);
    const error = (key('oauth_message') || 'Authentication could not be completed.').slice(0, LONGEST_MESSAGE);
    return { ...NO_REGISTRATION, error, pendingProviderOnboarding: false };
  }

  const registration = key('oauth_registration') || waitingRegistration.read();
  const handoff = query.get('oauth_handoff');
  if (!registration && !handoff) return {};
  if (apiClient.getToken() && !isBackFromTrip()) {
    // Somebody else's link must not put people into a stranger's account, with their money.
    waitingRegistration.remove();
    replaceAddress(['oauth_registration', 'oauth_handoff', 'provider']);
    return {};
  }
  return registration ? prepareRegistration(registration) : completeSignIn(handoff ?? '', query.get('oauth_onboarding') === '1');
}

/** The server cannot be asked: whoever was signed in stays so. */
function keepSession(afterwards: Afterwards): void {
  const also = { error: UNREACHABLE, ...afterwards };
  const { isAuthenticated, user } = getAuthState();
  const account = accountManager.getActiveAccount();
  // Another tab may have changed the account since.
  if (isAuthenticated && (!account.id || account.id === user?.id)) publish({ status: 'authenticated', ...also });
  else if (account.id)
    publish({ status: 'authenticated', isAuthenticated: true, isRealD1User: true, user: fromStoredAccount(account), ...also });
  else publish({ ...SIGNED_OUT, ...also });
}

async function verifySession(afterwards: Afterwards): Promise<void> {
  apiClient.reloadToken();
  const token = apiClient.getToken();
  if (!token) return publish({ ...SIGNED_OUT, error: null, pendingProviderOnboarding: false, ...afterwards });

  publish({ status: 'loading' });
  /** Undefined when nobody can say. */
  let user: AuthUser | null | undefined;
  try {
    user = await askWho();
  } catch (error) {
    console.warn('[AuthService] Session verification failed; preserving saved session:', error);
  }
  apiClient.reloadToken();
  // Somebody signed in or out meanwhile, here or in another tab: the answer is about a session of the past.
  if (apiClient.getToken() !== token) return verifySession({});

  if (user === undefined) keepSession(afterwards);
  else if (user) {
    const pendingNativeOnboarding = isOnboarding(user);
    markOnboarding(user);
    adoptSession(user, { person: 'back', also: { pendingProviderOnboarding: false, pendingNativeOnboarding, ...afterwards } });
  } else {
    apiClient.setToken(null);
    accountManager.clearActiveSession();
    publish({ ...SIGNED_OUT, error: null, ...afterwards });
  }
}

async function start(): Promise<AuthState> {
  const afterwards = typeof window === 'undefined' ? {} : await returnFromProvider();
  if (afterwards) await verifySession(afterwards);
  return getAuthState();
}

let underWay: Promise<AuthState> | null = null;

/** Finds out who is signed in. Calls that overlap share one run: a code in the address can be used only once. */
export function init(): Promise<AuthState> {
  underWay ??= start().finally(() => {
    underWay = null;
  });
  return underWay;
}

if (typeof window !== 'undefined') {
  const follow = () => {
    apiClient.reloadToken();
    init();
  };
  window.addEventListener('storage', ({ key, newValue }) => {
    // Another tab switched the account, and every request from here would go out in its name.
    if (key === 'kelumi_token' || key === null) follow();
    // It finished the onboarding, which one more answer from here would reopen. A run that is under way asked too early.
    if (key === ONBOARDING_KEY && !newValue) Promise.resolve(underWay).then(init);
  });
  // A page that the browser kept aside did not hear of it.
  window.addEventListener('pageshow', ({ persisted }) => {
    if (persisted) follow();
  });
}
