/** Who is signed in, and the accounts that this device remembers. The area's screens are loaded lazily from their own files. */
export type { AccountResult, Gender, MessageResult, NativeSignUp, ProfileChanges, RegistrationDetails } from './accountCalls.ts';
export type { AuthSessionItem } from './accountSecurity.ts';
export { authService, useAuth } from './authService.ts';
export type { AuthState, ProviderProfile } from './authState.ts';
export { AFRICAN_COUNTRY_CODES, type CallingCode, composeAfricanPhoneNumber, type PhoneCelebration } from './callingCodes.ts';
export { ProgressiveContactManager } from './contactPrompts.ts';
export type { PasskeyItem } from './passkeyService.ts';
export type { ProviderSignInResult } from './providerSignIn.ts';
export { accountManager, useActiveAccount } from './storedAccounts.ts';
export { normalizeUser, type StoredAccount } from './userRecord.ts';
