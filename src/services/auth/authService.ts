import { apiClient } from '../api/apiClient.ts';
import * as calls from './accountCalls.ts';
import * as security from './accountSecurity.ts';
import { switchToStoredAccount } from './authSession.ts';
import { init } from './authStart.ts';
import { getAuthState, NO_REGISTRATION, type ProviderProfile, publish } from './authState.ts';
import { continueWithProvider } from './providerSignIn.ts';

function getPendingProviderRegistration(): { code: string; profile: ProviderProfile | null } | null {
  const { pendingProviderRegistrationCode: code, pendingProviderRegistrationProfile: profile } = getAuthState();
  return code ? { code, profile } : null;
}

function clearPendingProviderRegistration(): void {
  const { pendingProviderRegistrationCode, pendingProviderRegistrationProfile } = getAuthState();
  if (pendingProviderRegistrationCode || pendingProviderRegistrationProfile) publish(NO_REGISTRATION);
}

/** Every operation on the auth state. See `index.ts` before importing this on the first screen. */
export const authService = {
  registerWithWumble: calls.registerWithWumble,
  registerNative: calls.registerNative,
  login: calls.login,
  continueWithProvider,
  updateProfile: calls.updateProfile,
  updateContact: calls.updateContact,
  sendOtp: security.sendOtp,
  verifyOtp: security.verifyOtp,
  requestPasswordReset: security.requestPasswordReset,
  confirmPasswordReset: security.confirmPasswordReset,
  updatePassword: security.updatePassword,
  listActiveSessions: security.listActiveSessions,
  revokeSession: security.revokeSession,
  setupPasskey: security.setupPasskey,
  loginWithPasskey: calls.loginWithPasskey,
  getAuthState,
  isAuthenticated: (): boolean => getAuthState().isAuthenticated,
  getAuthenticatedUser: () => getAuthState().user,
  getToken: (): string | null => apiClient.getToken() || null,
  switchToStoredAccount,
  getPendingProviderRegistration,
  clearPendingProviderRegistration,
  init,
  updateOnboardingStep: calls.updateOnboardingStep,
  uploadProfileMedia: calls.uploadProfileMedia,
  getPublicProfile: calls.getPublicProfile,
};
