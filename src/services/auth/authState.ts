import type { AuthUser } from '#/shared/wire/auth.ts';
import { setIdentity } from '../accountScope.ts';
import { apiClient } from '../api/apiClient.ts';
import { holdRequests } from '../api/apiRequest.ts';
import { createEmitter, createStore, storedJson, storedText, useStore } from '../lib/index.ts';
import type { PhoneCelebration } from './callingCodes.ts';
import { accountManager } from './storedAccounts.ts';

/** A provider's profile of a user who has no account yet. */
export interface ProviderProfile {
  name?: string | null;
  firstName?: string | null;
  lastName?: string | null;
  avatarUrl?: string | null;
  email?: string | null;
  /** Handles of accounts that have typed this address, but never confirmed it. */
  accounts?: string[];
}

/** The signed-in user and their pending steps. Immutable: every change creates a new object. */
export interface AuthState {
  /** "loading" while verifying the session, signing in or registering. */
  status: 'idle' | 'loading' | 'authenticated' | 'unauthenticated';
  /** Whether there is a user whose session has not ended. Derived, as is its second name `isRealD1User`. */
  readonly isAuthenticated: boolean;
  readonly isRealD1User: boolean;
  user: AuthUser | null;
  /** The last failure's message. */
  error: string | null;
  pendingPhoneCelebration: PhoneCelebration | null;
  /** A provider sign-in created a new user, who still has to go through onboarding. */
  pendingProviderOnboarding: boolean;
  /** The user's onboarding is in progress. */
  pendingNativeOnboarding: boolean;
  /** The hand-off code of a provider identity that has no account yet. Registration consumes it. */
  pendingProviderRegistrationCode: string | null;
  pendingProviderRegistrationProfile: ProviderProfile | null;
  /**
   * The handle of the account whose session ended without a sign-out, until the next sign-in. `user` then remains, so that the
   * page keeps their drafts, unless the page was loaded since.
   */
  endedHandle: string;
}

export const NO_REGISTRATION = { pendingProviderRegistrationCode: null, pendingProviderRegistrationProfile: null } as const;
export const NOTHING_PENDING = {
  ...NO_REGISTRATION,
  pendingPhoneCelebration: null,
  pendingProviderOnboarding: false,
  pendingNativeOnboarding: false,
} as const;
/** A change to publish, without the derived fields. */
export type AuthChange = Partial<Omit<AuthState, 'isAuthenticated' | 'isRealD1User'>>;

export const SIGNED_OUT = { status: 'unauthenticated', user: null, endedHandle: '' } as const;

const store = createStore<AuthState>({
  ...SIGNED_OUT,
  ...NOTHING_PENDING,
  status: 'idle',
  isAuthenticated: false,
  isRealD1User: false,
  error: null,
});

export const getAuthState = store.get;
/** Null for a guest, and for a user whose session has ended. */
export function getAuthenticatedUser(): AuthUser | null {
  const { isAuthenticated, user } = getAuthState();
  return isAuthenticated ? user : null;
}

/** The session of the user on screen has ended. Their requests wait for the next sign-in. */
export const needsSignIn = ({ user, isAuthenticated }: AuthState): boolean => user !== null && !isAuthenticated;

export const useAuthState = (): AuthState => useStore(store, (state) => state);

/** True after another tab has changed the token, until this tab knows whose it is. A write could reach another account meanwhile. */
export const isCheckingSession = (): boolean => getAuthState().status === 'loading';

const listeners = createEmitter('AuthService listener error:', { allowDuplicates: true });
store.subscribe(() => listeners.emit());
export const { subscribe } = listeners;

// Subscribed first, so that listeners that load data on sign-in already see the new identity.
subscribe(() => {
  const { status, user } = getAuthState();
  holdRequests(needsSignIn(getAuthState()));
  if (status !== 'loading') setIdentity(user?.id, user?.id ?? accountManager.getActiveAccount().id);
});

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Session tokens by user id, for switching without a password. */
const sessions = storedJson('kelumi_authenticated_account_sessions_v1', isRecord, {});

export function storedSession(userId: string): string | null {
  const token = sessions.read()[userId];
  return typeof token === 'string' && token ? token : null;
}

export function forgetSession(userId: string): void {
  const { [userId]: _, ...others } = sessions.read();
  sessions.write(others);
}

/** The pending registration code, which outlives a reload and a start without a network. */
export const storedRegistration = storedText('kelumi_oauth_oauth_registration', 'session');

/** Every state change goes through here. Set the API client's token first: it is stored as the session of `change.user`. */
export function publish(change: AuthChange): void {
  const token = apiClient.getToken();
  if (change.user && token && !sessions.write({ ...sessions.read(), [change.user.id]: token })) {
    console.warn('[AuthService] Could not persist account session shortcut:', 'the browser refused to keep it');
  }
  const { pendingProviderRegistrationCode: code } = change;
  if (code) storedRegistration.write(code);
  else if (code === null) storedRegistration.remove();
  const { user, endedHandle } = { ...getAuthState(), ...change };
  const isAuthenticated = user !== null && !endedHandle;
  store.set({ ...change, isAuthenticated, isRealD1User: isAuthenticated });
}

export const ONBOARDING_KEY = 'kelumi_pending_native_onboarding_v1';
/** Set while the signed-in user's onboarding is unfinished. Other tabs listen for its removal. */
export const onboardingMark = storedText(ONBOARDING_KEY);

export function clearPendingProviderOnboarding(): void {
  if (getAuthState().pendingProviderOnboarding) publish({ pendingProviderOnboarding: false });
}

export function dismissPhoneCelebration(): void {
  if (getAuthState().pendingPhoneCelebration) publish({ pendingPhoneCelebration: null });
}
