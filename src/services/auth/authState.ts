import type { AuthUser } from '#/shared/wire/auth.ts';
import { setIdentity } from '../accountScope.ts';
import { apiClient } from '../api/apiClient.ts';
import { createStore, storedJson, storedText, useStore } from '../lib/index.ts';
import { barePhone, detectPhoneCountry, type PhoneCelebration } from './callingCodes.ts';
import { createListeners } from './listeners.ts';
import { accountManager } from './storedAccounts.ts';

/** What a provider told about somebody who has no account yet. */
export interface ProviderProfile {
  name?: string | null;
  firstName?: string | null;
  lastName?: string | null;
  avatarUrl?: string | null;
}

/** Who is signed in, and what is still to be done for them. Every change makes a new record. */
export interface AuthState {
  /** "loading" while a start or an attempt to sign in is under way. */
  status: 'idle' | 'loading' | 'authenticated' | 'unauthenticated';
  isAuthenticated: boolean;
  /** Always the same as `isAuthenticated`. */
  isRealD1User: boolean;
  user: AuthUser | null;
  /** Why the last step failed, ready to show as plain text. It may come from the page's address. */
  error: string | null;
  pendingPhoneCelebration: PhoneCelebration | null;
  /** A provider brought somebody new, who now goes through the onboarding. */
  pendingProviderOnboarding: boolean;
  /** The user's onboarding has begun and is not finished. */
  pendingNativeOnboarding: boolean;
  /** Stands for a provider's identity that has no account yet, until somebody registers with it. */
  pendingProviderRegistrationCode: string | null;
  pendingProviderRegistrationProfile: ProviderProfile | null;
}

export const NO_REGISTRATION = { pendingProviderRegistrationCode: null, pendingProviderRegistrationProfile: null } as const;
export const NOTHING_PENDING = {
  ...NO_REGISTRATION,
  pendingPhoneCelebration: null,
  pendingProviderOnboarding: false,
  pendingNativeOnboarding: false,
} as const;
export const SIGNED_OUT = { status: 'unauthenticated', isAuthenticated: false, isRealD1User: false, user: null } as const;

const store = createStore<AuthState>({
  ...SIGNED_OUT,
  ...NOTHING_PENDING,
  status: 'idle',
  error: null,
});

export const getAuthState = store.get;
export const useAuthState = (): AuthState => useStore(store, (state) => state);

const listeners = createListeners('AuthService listener error:');
store.subscribe(listeners.tell);
export const { subscribe } = listeners;

// Before every other listener: whoever loads something on hearing of a sign-in must load it for the new account.
subscribe(() => {
  const { status, user } = getAuthState();
  if (status !== 'loading') setIdentity(user?.id, user?.id ?? accountManager.getActiveAccount().id);
});

type TextMap = Record<string, unknown>;
const isMap = (value: unknown): value is TextMap => typeof value === 'object' && value !== null && !Array.isArray(value);

/** Session tokens by user id, for switching without a password. */
const sessions = storedJson('kelumi_authenticated_account_sessions_v1', isMap, {});

export function storedSession(userId: string): string | null {
  const token = sessions.read()[userId];
  return typeof token === 'string' && token ? token : null;
}

export function forgetSession(userId: string): void {
  const { [userId]: _, ...others } = sessions.read();
  sessions.write(others);
}

/** The one way to change the state. A user comes with the token that the API client holds by then. */
export function publish(change: Partial<AuthState>): void {
  const token = apiClient.getToken();
  if (change.user && token && !sessions.write({ ...sessions.read(), [change.user.id]: token })) {
    console.warn('[AuthService] Could not persist account session shortcut:', 'the browser refused to keep it');
  }
  store.set(change);
}

export const ONBOARDING_KEY = 'kelumi_pending_native_onboarding_v1';
/** Says that the onboarding of whoever is signed in here is not finished. Other tabs hear when it goes. */
export const onboardingMark = storedText(ONBOARDING_KEY);

const celebrated = storedJson('kelumi_celebrated_phone_verifications_v1', isMap, {});

/** The celebration of the user's phone number, once for each number. */
export function celebrationFor(user: AuthUser, phone: string | null | undefined): PhoneCelebration | null {
  const number = barePhone(phone ?? '');
  const key = `${user.id}::${number}`;
  const earlier = celebrated.read();
  if (!number || key in earlier) return null;
  celebrated.write({ ...earlier, [key]: Date.now() });
  return detectPhoneCountry(phone, user.location);
}
