// One-time codes, passwords, sessions and passkeys.

import type { AuthUser } from '#/shared/wire/auth.ts';
import { apiClient } from '../api/apiClient.ts';
import { failureText } from '../lib/index.ts';
import type { MessageResult } from './accountCalls.ts';
import { adoptUpdate, checkSession, signOutVia } from './authSession.ts';
import { celebrationFor } from './phoneCelebration.ts';
import { type Failed, requireData, settle } from './results.ts';

/** Where to send a code. `target` and `destination` are synonyms. */
interface CodeTarget {
  channel: 'email' | 'phone';
  target?: string;
  destination?: string;
  /** Needed to replace a verified address; without it the server may return 403 `INVALID_CURRENT_PASSWORD`. */
  currentPassword?: string;
}

interface CodeSent {
  success: true;
  target: string;
  destination: string;
  challengeToken?: string;
  message: string;
  /** Epoch milliseconds. */
  expiresAt?: number;
}

export interface AuthSessionItem {
  id: string;
  createdAt: number;
  lastSeenAt: number;
  expiresAt: number;
  userAgent: string | null;
  /** Whether this is the session that made the request. */
  current: boolean;
}

/** Rethrows any failure as an error with a message for the user. */
async function withMessage<Done>(work: Promise<Done>, fallback: string): Promise<Done> {
  try {
    // The `await` is needed: returning the bare promise would let its rejection bypass the
    // `catch`. The work is already running when it is passed in.
    return await work;
  } catch (error) {
    throw new Error(failureText(error, fallback), { cause: error });
  }
}

export function sendOtp({ channel, target, destination, currentPassword }: CodeTarget): Promise<CodeSent> {
  // `target` wins over `destination`. If both are empty, the request carries `undefined` for them,
  // and the address shown to the user can come only from the response.
  const requested = target || destination || '';
  const send = async (): Promise<CodeSent> => {
    const response = await apiClient.post<Partial<CodeSent> & { sent: boolean; user?: AuthUser }>('/api/auth/otp/send', {
      channel,
      target: requested || undefined,
      destination: requested || undefined,
      currentPassword,
    });
    const data = requireData(response, 'Failed to send verification code.', 'sent');
    // The response may include an updated user record, which is applied only if that user is still
    // signed in.
    if (data.user) adoptUpdate(data.user);
    // The server's own version of the address comes first; the requested one is the fallback.
    const sentTo = data.target || data.destination || requested;
    // The default text applies only if `message` is undefined; an empty message from the server is
    // kept.
    const { challengeToken, expiresAt, message = `Verification code sent to ${sentTo}` } = data;
    return { success: true, target: sentTo, destination: sentTo, challengeToken, message, expiresAt };
  };
  return withMessage(send(), 'Failed to request verification code.');
}

type TypedCode = Omit<CodeTarget, 'currentPassword'> & { code: string; challengeToken?: string };

/**
 * Checks a code and adopts the user record that comes back. `challengeToken` is the value that
 * `sendOtp` returned, so callers have to keep it between the two calls.
 */
export function verifyOtp({ channel, code, target, destination, challengeToken }: TypedCode): Promise<{ success: true; user: AuthUser }> {
  const requested = target || destination;
  const verify = async () => {
    const body = { channel, code, target: requested, destination: requested, challengeToken };
    const response = await apiClient.post<{ verified: boolean; user: AuthUser }>('/api/auth/otp/verify', body);
    const { user: record } = requireData(response, 'Invalid or expired verification code.', 'verified', 'user');
    const user = adoptUpdate(record, (person) => {
      // A phone code alone is not enough: the returned record must also say that the number is
      // verified.
      const isPhone = channel === 'phone' && person.phoneVerified;
      const pendingPhoneCelebration = isPhone ? celebrationFor(person, person.phoneNumber || requested) : null;
      // Unlike in `updateContact`, no celebration means an empty adoption rather than null, so
      // verifying an e-mail address leaves a pending phone celebration in place.
      return pendingPhoneCelebration ? { extraState: { pendingPhoneCelebration } } : {};
    });
    return { success: true as const, user };
  };
  return withMessage(verify(), 'Failed to verify OTP code.');
}

/**
 * Shared by both reset steps, so that a code is confirmed for the same spelling of the address
 * that it was requested for.
 */
const cleanEmail = (email: string): string => email.trim().toLowerCase();

export function requestPasswordReset(email: string): Promise<MessageResult> {
  const request = async () => {
    const response = await apiClient.post<{ message?: string }>('/api/auth/password-reset/request', { email: cleanEmail(email) });
    return { message: requireData(response, 'Could not request a password reset.').message };
  };
  return settle(request(), 'Network error requesting a password reset.');
}

export function confirmPasswordReset(email: string, code: string, newPassword: string): Promise<MessageResult> {
  const confirm = async () => {
    // The code is trimmed because pasted text often brings spaces along; the new password is sent
    // exactly as typed.
    const body = { email: cleanEmail(email), code: code.trim(), newPassword };
    const response = await apiClient.post<{ message?: string }>('/api/auth/password-reset/confirm', body);
    const { message } = requireData(response, 'Could not reset your password.');
    // A reset revokes all sessions of that account, which may include the current one.
    await checkSession();
    return { message };
  };
  return settle(confirm(), 'Network error resetting your password.');
}

/**
 * A plain string sets a password without sending the current one; the object form is sent as it is
 * and can include it. Failures are thrown, unlike in the reset calls, which resolve to a result.
 */
export function updatePassword(password: string | { currentPassword?: string; newPassword: string }): Promise<{ success: true }> {
  const update = async () => {
    const body = typeof password === 'string' ? { newPassword: password } : password;
    requireData(await apiClient.put<object>('/api/auth/password', body), 'Failed to update password.');
    return { success: true as const };
  };
  return withMessage(update(), 'Network error updating password.');
}

/**
 * The failure result also has an empty `sessions`, so a caller can go through the list without
 * checking `success` first.
 */
export async function listActiveSessions(): Promise<{ success: true; sessions: AuthSessionItem[] } | (Failed & { sessions: [] })> {
  const list = async () => {
    const response = await apiClient.get<{ sessions?: AuthSessionItem[] }>('/api/auth/sessions');
    return { sessions: requireData(response, 'Could not load sessions.').sessions ?? [] };
  };
  const result = await settle(list(), 'Network error loading sessions.');
  return result.success ? result : { ...result, sessions: [] };
}

export function revokeSession(sessionId: string): Promise<{ success: true } | Failed> {
  // There is nothing to return, but `requireData` still has to run, because it turns an
  // unsuccessful response into an exception that `settle` can report.
  const revoke = async () => {
    requireData(await apiClient.delete<object>(`/api/auth/sessions/${encodeURIComponent(sessionId)}`), 'Could not revoke session.');
    return {};
  };
  return settle(revoke(), 'Network error revoking session.');
}

/**
 * Includes this device: `signOutVia` signs out locally without waiting for the answer and discards
 * unsent messages. The promise resolves even if the request fails.
 */
export const logoutAllDevices = (): Promise<void> => signOutVia('/api/auth/sessions/revoke-all');

/**
 * Loads the passkey code on first use; later calls get the same module from the module cache.
 */
const loadPasskeys = async () => (await import('./passkeyService.ts')).passkeyService;

/** Creates a passkey on this device for the signed-in account. */
export async function setupPasskey(currentPassword?: string): Promise<{ success: true } | Failed> {
  try {
    // The inner `await` loads the module and the outer one waits for the registration, so the
    // `catch` covers both a failed load and a failed registration.
    return await (await loadPasskeys()).register(currentPassword);
  } catch (error) {
    return { success: false, error: failureText(error, 'Passkey setup failed.') };
  }
}

/**
 * Listing and removing let their errors through, unlike `setupPasskey`, so callers have to catch
 * them.
 */
export const listPasskeys = async () => (await loadPasskeys()).list();

export const removePasskey = async (id: string): Promise<void> => (await loadPasskeys()).remove(id);
