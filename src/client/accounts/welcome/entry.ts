// Signing up and signing in from the sheet.

import type { Gender } from '#/services/auth/accountCalls.ts';
import { authService } from '#/services/auth/authService.ts';
import type { Provider } from '#/services/auth/platform.ts';
import { failureText, notify } from '#/services/lib/index.ts';
import type { AuthUser } from '#/shared/wire/auth.ts';
import { type Flow, type Host, open, startOnboarding, type WelcomeState } from './flow.ts';

type SignUpForm = Pick<WelcomeState, 'username' | 'birthDate' | 'gender' | 'password' | 'confirmPassword'>;

/** Returns the first validation error, or null. The server checks the age. */
export function validateSignUp({ username, birthDate, gender, password, confirmPassword }: SignUpForm): string | null {
  // The order of the checks decides which message shows: username "ab" with password "x" reports
  // the username alone. fieldOfError finds the field by matching these texts, so rewording one can
  // detach it from its field.
  if (username.length < 3) return 'Username must be 3–24 characters and use only letters, numbers, or underscores.';
  if (!birthDate) return 'Please enter your date of birth.';
  if (!gender) return 'Please select your gender.';
  if (password.length < 8) return 'Password must be at least 8 characters.';
  return password === confirmPassword ? null : 'Passwords do not match.';
}

/** What each field's messages begin with or mention, from `validateSignUp` and from the server. The first match wins. */
const FIELD_ERRORS = [
  ['confirmPassword', /^Passwords do not match/],
  ['password', /^Password /],
  ['birthDate', /date of birth|aged 18/i],
  ['gender', /gender|Male or Female/i],
  ['username', /username|handle/i],
] as const;

/** The field of the sign-up form that an error is about, if any. */
export const fieldOfError = (error: string | null): keyof SignUpForm | undefined =>
  FIELD_ERRORS.find(([, pattern]) => pattern.test(error ?? ''))?.[0];

export async function register(flow: Flow): Promise<void> {
  const { username, birthDate, gender, password, confirmPassword, busy } = flow.get();
  // busy is checked and set before the first await, so a second press during the request does
  // nothing.
  if (busy) return;
  const error = validateSignUp({ username, birthDate, gender, password, confirmPassword });
  if (error) return flow.set({ error });

  flow.set({ busy: 'register', error: null });
  // The cast on gender holds because validateSignUp has already refused an empty one. On success
  // startOnboarding resets the form, passwords and busy included, and the empty name passed to it
  // leaves the name step blank instead of prefilled from the account.
  const result = await authService.registerNative({ username, password, confirmPassword, birthDate, gender: gender as Gender });
  if (result.success) startOnboarding(flow, result.user, '');
  else flow.set({ busy: null, error: result.error });
}

/**
 * open decides what follows: an onboarded user gets the passwords cleared and the sheet closed,
 * while one whose onboarding is still due continues at the mood step.
 */
function welcomeBack(flow: Flow, host: Host, user: AuthUser): void {
  notify(`Welcome back, ${user.callName || user.name}!`, 'success');
  open(flow, host);
}

export async function signIn(flow: Flow, host: Host): Promise<void> {
  const { identifier, loginPassword: password, busy, step } = flow.get();
  // The identifier is trimmed but the password is sent as typed, since spaces can be part of it.
  if (!identifier.trim() || !password || busy) return;
  flow.set({ busy: 'login', error: null });
  try {
    // The registration code goes along just from the own_password step, so a plain login sends
    // none even if a provider sign-up is pending.
    const providerRegistrationCode = step === 'own_password' ? authService.getPendingProviderRegistration()?.code : undefined;
    welcomeBack(flow, host, await authService.login({ identifier: identifier.trim(), password, providerRegistrationCode }));
  } catch (error) {
    flow.set({ busy: null, error: failureText(error, 'Invalid username/email/phone or password.') });
  }
}

export async function signInWithPasskey(flow: Flow, host: Host): Promise<void> {
  const { identifier, busy } = flow.get();
  if (busy) return;
  // Unlike signIn, which ignores a blank identifier silently, this explains what is needed.
  if (!identifier.trim()) return flow.set({ error: 'Enter your @username first so Kelumi can find your passkey.' });
  flow.set({ busy: 'passkey', error: null });
  try {
    welcomeBack(flow, host, await authService.loginWithPasskey(identifier.trim()));
  } catch (error) {
    // busy must be cleared here, or later attempts would return at the guard. The typed identifier
    // stays for a retry.
    flow.set({ busy: null, error: failureText(error, 'Passkey sign-in failed.') });
  }
}

/** Signs in with the provider on the login step, and signs up on any other. */
export async function continueWith(flow: Flow, host: Host, provider: Provider): Promise<void> {
  const { step, busy } = flow.get();
  if (busy) return;
  flow.set({ busy: provider, error: null });
  const result = await authService.continueWithProvider(provider, step === 'login' ? 'login' : 'register');
  // There are three outcomes: a known user is welcomed back, a new user or pending registration
  // goes through open to its first step, and otherwise busy is cleared. A result without an error,
  // user or registration gives null, so no message shows.
  const { user, isNewUser, pendingRegistration, error = null } = result;
  if (user && !isNewUser) welcomeBack(flow, host, user);
  else if (user || pendingRegistration) open(flow, host);
  else flow.set({ busy: null, error });
}
