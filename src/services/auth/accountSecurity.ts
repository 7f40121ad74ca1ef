// One-time codes, passwords, sessions and passkeys.

import type { AuthUser } from '#/shared/wire/auth.ts';
import { apiClient } from '../api/apiClient.ts';
import { failureText } from '../lib/index.ts';
import type { MessageResult } from './accountCalls.ts';
import { adoptUpdate, askWho, endSession, leave } from './authSession.ts';
import { celebrationFor } from './authState.ts';
import { type Failed, needData, settle } from './results.ts';

/** Where a code goes to. Callers name it one way or the other. */
interface CodeTarget {
  channel: 'email' | 'phone';
  target?: string;
  destination?: string;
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
  /** The session that asked. */
  current: boolean;
}

/** The outcome, or an error that always has words to show. */
async function worded<Done>(work: Promise<Done>, fallback: string): Promise<Done> {
  try {
    return await work;
  } catch (error) {
    throw new Error(failureText(error, fallback), { cause: error });
  }
}

export function sendOtp({ channel, target, destination }: CodeTarget): Promise<CodeSent> {
  const asked = target || destination || '';
  const send = async (): Promise<CodeSent> => {
    const answer = await apiClient.post<Partial<CodeSent> & { sent: boolean; user?: AuthUser }>('/api/auth/otp/send', {
      channel,
      target: asked || undefined,
      destination: asked || undefined,
    });
    const data = needData(answer, 'Failed to send verification code.', 'sent');
    if (data.user) adoptUpdate(data.user);
    const reached = data.target || data.destination || asked;
    const { challengeToken, expiresAt, message = `Verification code sent to ${reached}` } = data;
    return { success: true, target: reached, destination: reached, challengeToken, message, expiresAt };
  };
  return worded(send(), 'Failed to request verification code.');
}

type TypedCode = CodeTarget & { code: string; challengeToken?: string };

export function verifyOtp({ channel, code, target, destination, challengeToken }: TypedCode): Promise<{ success: true; user: AuthUser }> {
  const asked = target || destination;
  const verify = async () => {
    const body = { channel, code, target: asked, destination: asked, challengeToken };
    const answer = await apiClient.post<{ verified: boolean; user: AuthUser }>('/api/auth/otp/verify', body);
    const { user: record } = needData(answer, 'Invalid or expired verification code.', 'verified', 'user');
    const user = adoptUpdate(record, (person) => {
      const isPhone = channel === 'phone' && person.phoneVerified;
      const pendingPhoneCelebration = isPhone ? celebrationFor(person, person.phoneNumber || asked) : null;
      return pendingPhoneCelebration ? { also: { pendingPhoneCelebration } } : {};
    });
    return { success: true as const, user };
  };
  return worded(verify(), 'Failed to verify OTP code.');
}

const cleanEmail = (email: string): string => email.trim().toLowerCase();

export function requestPasswordReset(email: string): Promise<MessageResult> {
  const request = async () => {
    const answer = await apiClient.post<{ message?: string }>('/api/auth/password-reset/request', { email: cleanEmail(email) });
    return { message: needData(answer, 'Could not request a password reset.').message };
  };
  return settle(request(), 'Network error requesting a password reset.');
}

export function confirmPasswordReset(email: string, code: string, newPassword: string): Promise<MessageResult> {
  const confirm = async () => {
    const body = { email: cleanEmail(email), code: code.trim(), newPassword };
    const answer = await apiClient.post<{ message?: string }>('/api/auth/password-reset/confirm', body);
    const { message } = needData(answer, 'Could not reset your password.');
    // It ended every session of that account, which may be the one in use here.
    if (apiClient.getToken() && (await askWho().catch(() => undefined)) === null) endSession();
    return { message };
  };
  return settle(confirm(), 'Network error resetting your password.');
}

export function updatePassword(password: string | { currentPassword?: string; newPassword: string }): Promise<{ success: true }> {
  const update = async () => {
    const body = typeof password === 'string' ? { newPassword: password } : password;
    needData(await apiClient.put<object>('/api/auth/password', body), 'Failed to update password.');
    return { success: true as const };
  };
  return worded(update(), 'Network error updating password.');
}

export async function listActiveSessions(): Promise<{ success: true; sessions: AuthSessionItem[] } | (Failed & { sessions: [] })> {
  const list = async () => {
    const answer = await apiClient.get<{ sessions?: AuthSessionItem[] }>('/api/auth/sessions');
    return { sessions: needData(answer, 'Could not load sessions.').sessions ?? [] };
  };
  const result = await settle(list(), 'Network error loading sessions.');
  return result.success ? result : { ...result, sessions: [] };
}

export function revokeSession(sessionId: string): Promise<{ success: true } | Failed> {
  const revoke = async () => {
    needData(await apiClient.delete<object>(`/api/auth/sessions/${encodeURIComponent(sessionId)}`), 'Could not revoke session.');
    return {};
  };
  return settle(revoke(), 'Network error revoking session.');
}

export const logoutAllDevices = (): Promise<void> => leave('/api/auth/sessions/revoke-all');

const loadPasskeys = async () => (await import('./passkeyService.ts')).passkeyService;

/** Creates a passkey on this device for the signed-in account. */
export async function setupPasskey(): Promise<{ success: true } | Failed> {
  try {
    return await (await loadPasskeys()).register();
  } catch (error) {
    return { success: false, error: failureText(error, 'Passkey setup failed.') };
  }
}

export const listPasskeys = async () => (await loadPasskeys()).list();

export const removePasskey = async (id: string): Promise<void> => (await loadPasskeys()).remove(id);
