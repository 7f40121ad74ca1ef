import type { AuthUser } from '#/shared/wire/auth.ts';
import { apiClient } from '../api/apiClient.ts';
import {
  type AuthState,
  forgetSession,
  getAuthState,
  NOTHING_PENDING,
  onboardingMark,
  publish,
  SIGNED_OUT,
  storedSession,
} from './authState.ts';
import { ProgressiveContactManager } from './contactPrompts.ts';
import { needData } from './results.ts';
import { accountManager } from './storedAccounts.ts';
import { normalizeUser, toStoredAccount } from './userRecord.ts';

/** Whom the held session belongs to, or the given one; null when it is dead. Throws when the server does not say. */
export async function askWho(token?: string): Promise<AuthUser | null> {
  const headers = token ? { Authorization: `Bearer ${token}` } : undefined;
  const answer = await apiClient.get<{ authenticated: boolean; user: AuthUser | null }>('/api/auth/me', headers);
  const { authenticated, user } = needData(answer, 'Unable to verify the session right now.');
  if (authenticated && user) return normalizeUser(user);
  if (authenticated === false) return null;
  throw new Error('Unable to verify the session right now.');
}

export const isOnboarding = (user: AuthUser): boolean => user.onboardingStatus === 'in_progress';

export function markOnboarding(user: AuthUser): void {
  if (isOnboarding(user)) onboardingMark.write('1');
  else onboardingMark.remove();
}

interface Adoption {
  /** A new session. */
  token?: string | null;
  /** What the contact prompts should know: a new person, or one who came back. */
  person?: 'new' | 'back';
  /** Further changes of the state. */
  also?: Partial<AuthState>;
}

/** The one order in which somebody becomes the signed-in user. */
export function adoptSession(user: AuthUser, { token, person, also }: Adoption = {}): void {
  if (token) apiClient.setToken(token);
  // What was pending belongs to whoever was here before.
  const start = getAuthState().user?.id !== user.id && { ...NOTHING_PENDING, pendingNativeOnboarding: isOnboarding(user) };
  publish({ status: 'authenticated', isAuthenticated: true, isRealD1User: true, user, error: null, ...start, ...also });
  accountManager.syncAuthenticatedAccount(toStoredAccount(user));
  if (person === 'new') ProgressiveContactManager.recordRegistration(user.id);
  if (person === 'back') ProgressiveContactManager.recordAppReturnIfApplicable(user.id);
}

/** Takes over what an answer says of the signed-in user. It may come when that user has left. */
export function adoptUpdate(record: AuthUser, adoption?: (user: AuthUser) => Adoption): AuthUser {
  const user = normalizeUser(record);
  if (getAuthState().user?.id === user.id) adoptSession(user, adoption?.(user));
  return user;
}

/** Signs in with the session that an account left on this device. False when it has to sign in anew. */
export async function switchToStoredAccount(userId: string): Promise<boolean> {
  const token = storedSession(userId);
  if (!token) return false;
  try {
    // With a token of its own, so that nothing else is sent in the other account's name until it is certain.
    const user = await askWho(token);
    if (user?.id !== userId) {
      forgetSession(userId);
      return false;
    }
    adoptSession(user, { token });
    return true;
  } catch (error) {
    console.warn('[AuthService] Stored account session could not be restored:', error);
    return false;
  }
}

/** Signs out on this device, whatever the server knows. */
export function endSession(): void {
  apiClient.setToken(null);
  accountManager.clearActiveSession();
  onboardingMark.remove();
  publish({ ...SIGNED_OUT, ...NOTHING_PENDING, error: null });
}

/** Tells the server with the session's last request. Without a connection the session runs out by itself. */
export async function leave(path: string): Promise<void> {
  const told = apiClient.post(path).catch(() => {});
  endSession();
  await told;
}

export async function logout(): Promise<void> {
  const { user } = getAuthState();
  if (user) forgetSession(user.id);
  await leave('/api/auth/logout');
}
