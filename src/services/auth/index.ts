// The session and the accounts stored on this device.
// `authService` pulls in every account call, so only lazily loaded screens import it. Code on the first screen imports the
// single functions instead (`getAuthState`, `useAuthState`, `subscribeToAuth`).
export type { AccountResult, ProfileChanges } from './accountCalls.ts';
export type { AuthSessionItem } from './accountSecurity.ts';
export { authService } from './authService.ts';
export { init as initAuth } from './authStart.ts';
export {
  dismissPhoneCelebration,
  getAuthState,
  needsSignIn,
  subscribe as subscribeToAuth,
  useAuthState,
} from './authState.ts';
export { composeAfricanPhoneNumber } from './callingCodes.ts';
export { ProgressiveContactManager } from './contactPrompts.ts';
export { accountManager, useActiveAccount } from './storedAccounts.ts';
export type { StoredAccount } from './userRecord.ts';
