import type { AuthUser } from '#/shared/wire/auth.ts';
import { apiClient } from '../api/apiClient.ts';
import { notify, storedText } from '../lib/index.ts';
import { discardUnsent } from '../unsentMessages.ts';
import {
  type AuthChange,
  forgetSession,
  getAuthenticatedUser,
  getAuthState,
  NOTHING_PENDING,
  needsSignIn,
  onboardingMark,
  publish,
  SIGNED_OUT,
  storedSession,
} from './authState.ts';
import { ProgressiveContactManager } from './contactPrompts.ts';
import { requireData } from './results.ts';
import { accountManager } from './storedAccounts.ts';
import { normalizeUser, toStoredAccount } from './userRecord.ts';

/** The user of the given or current token, or null if the session is invalid. Throws if the request fails. */
export async function fetchSessionUser(token?: string): Promise<AuthUser | null> {
  const headers = token ? { Authorization: `Bearer ${token}` } : undefined;
  const response = await apiClient.get<{ authenticated: boolean; user: AuthUser | null }>('/api/auth/me', headers);
  const { authenticated, user } = requireData(response, 'Unable to verify the session right now.');
  if (authenticated && user) return normalizeUser(user);
  if (authenticated === false) return null;
  throw new Error('Unable to verify the session right now.');
}

/** Keeps `endedHandle` across page loads and tabs, so that none of them silently continues as a guest. */
const storedEndedHandle = storedText('kelumi_session_ended');
export const wasSessionEnded = (): boolean => storedEndedHandle.read() !== '';
/** For a user who would rather do something else than sign in again. */
export const forgetEndedSession = storedEndedHandle.remove;

/** This tab's user, or null if another tab has switched accounts since. */
export function getUserUnlessSwitched(): AuthUser | null {
  const { user } = getAuthState();
  const { id } = accountManager.getActiveAccount();
  return !id || id === user?.id ? user : null;
}

const SIGN_IN_AGAIN = 'Your session has ended. Please sign in again.';

/** Signs out because the session has expired or was ended elsewhere. At a start, when no user is on screen yet, it continues as a guest. */
export function loseSession(extraState?: AuthChange): void {
  const user = getUserUnlessSwitched();
  const endedHandle = user?.username || accountManager.getActiveAccount().username || storedEndedHandle.read();
  // Before the token is removed, which makes other tabs follow.
  storedEndedHandle.write(endedHandle);
  apiClient.setToken(null);
  accountManager.clearActiveSession();
  publish({ ...SIGNED_OUT, ...NOTHING_PENDING, user, endedHandle, error: user && SIGN_IN_AGAIN, ...extraState });
}

const READING_MS = 4000;

/** Says why the user is a guest, at the first start after their session ended. */
export function reportEndedSession(): void {
  notify(SIGN_IN_AGAIN, 'info');
  // Not at once, because other tabs may still have to find out that this was not a sign-out.
  setTimeout(forgetEndedSession, READING_MS);
}

async function verifyToken(): Promise<void> {
  const token = apiClient.getToken();
  // While the status is "loading", a check is already in flight.
  if (!token || getAuthState().status !== 'authenticated') return;
  const user = await fetchSessionUser().catch(() => undefined);
  apiClient.reloadToken();
  if (user === null && apiClient.getToken() === token) loseSession();
}

let sessionCheck: Promise<void> | null = null;

/** Finds out, after a request was rejected, whether the session has ended. */
export async function checkSession(): Promise<boolean> {
  sessionCheck ??= verifyToken().finally(() => {
    sessionCheck = null;
  });
  await sessionCheck;
  return needsSignIn(getAuthState());
}

export const isOnboarding = (user: AuthUser): boolean => user.onboardingStatus === 'in_progress';

export function markOnboarding(user: AuthUser): void {
  if (isOnboarding(user)) onboardingMark.write('1');
  else onboardingMark.remove();
}

interface Adoption {
  /** The token of a new session. */
  token?: string | null;
  /** Tells the contact prompts whether the user has just registered or is returning. */
  person?: 'new' | 'back';
  /** Other state changes to publish at the same time. */
  extraState?: AuthChange;
}

/** Makes `user` the signed-in user. The order matters: token, then state, then stored account. */
export function adoptSession(user: AuthUser, { token, person, extraState }: Adoption = {}): void {
  if (token) apiClient.setToken(token);
  storedEndedHandle.remove();
  // Pending flags belong to the previous session.
  const start = getAuthenticatedUser()?.id !== user.id && { ...NOTHING_PENDING, pendingNativeOnboarding: isOnboarding(user) };
  publish({
    status: 'authenticated',
    user,
    endedHandle: '',
    error: null,
    ...start,
    ...extraState,
  });
  accountManager.syncAuthenticatedAccount(toStoredAccount(user));
  if (person === 'new') ProgressiveContactManager.recordRegistration(user.id);
  if (person === 'back') ProgressiveContactManager.recordAppReturnIfApplicable(user.id);
}

/** Applies a user record from a response, unless that user has signed out in the meantime. */
export function adoptUpdate(record: AuthUser, adoption?: (user: AuthUser) => Adoption): AuthUser {
  const user = normalizeUser(record);
  if (getAuthenticatedUser()?.id === user.id) adoptSession(user, adoption?.(user));
  return user;
}

/** Signs in with an account's stored session. Returns false if there is none or it cannot be verified. */
export async function switchToStoredAccount(userId: string): Promise<boolean> {
  const token = storedSession(userId);
  if (!token) return false;
  try {
    // Verified with its own header, so that no other request uses the candidate token yet.
    const user = await fetchSessionUser(token);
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

/** Signs out locally, without a request. */
function endSession(): void {
  apiClient.setToken(null);
  accountManager.clearActiveSession();
  onboardingMark.remove();
  publish({ ...SIGNED_OUT, ...NOTHING_PENDING, error: null });
}

/**
 * Sends the sign-out request and signs out locally at once. If the request fails, the session expires on its own. What the user has
 * not sent is discarded, because others may use the device.
 */
export async function signOutVia(path: string): Promise<void> {
  const { user } = getAuthState();
  if (user) discardUnsent(user.id);
  const request = apiClient.post(path).catch(() => {});
  endSession();
  await request;
}

export async function logout(): Promise<void> {
  const { user } = getAuthState();
  if (user) forgetSession(user.id);
  await signOutVia('/api/auth/logout');
}
