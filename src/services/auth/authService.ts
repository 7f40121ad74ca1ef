/*
 * Gathers the auth operations into one object for plain code and one hook for components. The work
 * happens in the imported modules, and what they share is the state behind `getAuthState` and
 * `publish`. Operations listed in `operations` reach both `authService` and `useAuth`; those added
 * directly to `authService` are not available from the hook.
 */
import { apiClient } from '../api/apiClient.ts';
import * as calls from './accountCalls.ts';
import * as security from './accountSecurity.ts';
import { logout, switchToStoredAccount } from './authSession.ts';
import { init } from './authStart.ts';
import {
  type AuthState,
  clearPendingProviderOnboarding,
  dismissPhoneCelebration,
  getAuthenticatedUser,
  getAuthState,
  NO_REGISTRATION,
  onboardingMark,
  type ProviderProfile,
  publish,
  subscribe,
  useAuthState,
} from './authState.ts';
import { authenticateWithProvider, continueWithGoogleWebPopup, continueWithProvider } from './providerSignIn.ts';

function getPendingProviderRegistration(): { code: string; profile: ProviderProfile | null } | null {
  const { pendingProviderRegistrationCode: code, pendingProviderRegistrationProfile: profile } = getAuthState();
  // The code decides: a profile without a code counts as no pending registration.
  return code ? { code, profile } : null;
}

function clearPendingProviderRegistration(): void {
  const { pendingProviderRegistrationCode, pendingProviderRegistrationProfile } = getAuthState();
  // Publishes only if something is set, so that subscribers are not notified without a change.
  if (pendingProviderRegistrationCode || pendingProviderRegistrationProfile) publish(NO_REGISTRATION);
}

function clearPendingNativeOnboarding(): void {
  // The stored mark is separate from the state and is removed even if the flag is already false.
  // Otherwise it would outlast this call.
  onboardingMark.remove();
  if (getAuthState().pendingNativeOnboarding) publish({ pendingNativeOnboarding: false });
}

/** The operations that `useAuth` returns along with the state. */
const operations = {
  registerWithWumble: calls.registerWithWumble,
  registerNative: calls.registerNative,
  login: calls.login,
  // The wrapper fixes the provider and ignores arguments, so it can serve directly as a click
  // handler.
  continueWithGoogle: () => continueWithProvider('google'),
  continueWithGoogleWebPopup,
  continueWithApple: () => continueWithProvider('apple'),
  authenticateWithProvider,
  updateProfile: calls.updateProfile,
  updateContact: calls.updateContact,
  sendOtp: security.sendOtp,
  verifyOtp: security.verifyOtp,
  dismissPhoneCelebration,
  requestPasswordReset: security.requestPasswordReset,
  confirmPasswordReset: security.confirmPasswordReset,
  updatePassword: security.updatePassword,
  listActiveSessions: security.listActiveSessions,
  revokeSession: security.revokeSession,
  logoutAllDevices: security.logoutAllDevices,
  logout,
  setupPasskey: security.setupPasskey,
  loginWithPasskey: calls.loginWithPasskey,
  listPasskeys: security.listPasskeys,
  removePasskey: security.removePasskey,
};

/** The auth state and every operation on it. See `index.ts` before importing this on the first screen. */
export const authService = {
  ...operations,
  getAuthState,
  isAuthenticated: (): boolean => getAuthState().isAuthenticated,
  getAuthenticatedUser,
  // An empty token also becomes null.
  getToken: (): string | null => apiClient.getToken() || null,
  switchToStoredAccount,
  getPendingProviderRegistration,
  clearPendingProviderRegistration,
  clearPendingProviderOnboarding,
  clearPendingNativeOnboarding,
  init,
  register: calls.register,
  continueWithProvider,
  updateOnboardingStep: calls.updateOnboardingStep,
  uploadProfileMedia: calls.uploadProfileMedia,
  getPublicProfile: calls.getPublicProfile,
  subscribe,

  // A second name, for callers.
  getSession: getAuthenticatedUser,
};

/**
 * Built once, outside the hook, so the functions keep their identity between renders and can be
 * listed as effect dependencies.
 */
const forComponents = { ...operations, refreshMe: init };

/** Subscribes to the auth state, and returns it with the operations that change it. */
export const useAuth = (): AuthState & typeof forComponents => ({ ...useAuthState(), ...forComponents });
