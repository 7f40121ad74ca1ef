// The session and the accounts stored on this device.
// `authService` and `useAuth` pull in every account call, so only lazily loaded screens import them. Code on the first screen
// imports the single functions instead (`getAuthState`, `useAuthState`, `subscribeToAuth`).
export type { AccountResult, Gender, MessageResult, NativeSignUp, ProfileChanges, RegistrationDetails } from './accountCalls.ts';
export type { AuthSessionItem } from './accountSecurity.ts';
export { authService, useAuth } from './authService.ts';
export { init as initAuth } from './authStart.ts';
export {
  type AuthState,
  clearPendingProviderOnboarding,
  dismissPhoneCelebration,
  getAuthState,
  type ProviderProfile,
  subscribe as subscribeToAuth,
  useAuthState,
} from './authState.ts';
export { AFRICAN_COUNTRY_CODES, type CallingCode, composeAfricanPhoneNumber, type PhoneCelebration } from './callingCodes.ts';
export { ProgressiveContactManager } from './contactPrompts.ts';
export type { PasskeyItem } from './passkeyService.ts';
export type { ProviderSignInResult } from './providerSignIn.ts';
export { accountManager, useActiveAccount } from './storedAccounts.ts';
export { normalizeUser, type StoredAccount } from './userRecord.ts';
