/*
 * Runs the browser side of WebAuthn between two server calls: the first fetches options with a
 * challenge, the second sends the authenticator's response back together with that challenge.
 * Registration and sign-in both follow this path and turn whatever goes wrong into a `Failed`
 * result, so their callers check `success`. Listing and removing are single requests without a
 * catch, so their callers must handle a rejection.
 */
import { browserSupportsWebAuthn, startAuthentication, startRegistration } from '@simplewebauthn/browser';
import { bareHandle } from '#/shared/handle.ts';
import type { AuthUser } from '#/shared/wire/auth.ts';
import { apiClient } from '../api/apiClient.ts';
import { ApiFailure } from '../api/readData.ts';
import { type Failed, failed, NO_CONNECTION, requireData } from './results.ts';

/**
 * Taken from the library's own signatures, so the options stay in step with what it accepts.
 */
type CreationOptions = Parameters<typeof startRegistration>[0]['optionsJSON'];
type RequestOptions = Parameters<typeof startAuthentication>[0]['optionsJSON'];

export interface PasskeyItem {
  id: string;
  /** Epoch milliseconds, like `lastUsedAt`. */
  createdAt: number;
  lastUsedAt: number | null;
  transports: string[];
}

const UNSUPPORTED: Failed = { success: false, error: 'This device or browser does not support passkeys.' };

/**
 * Picks the text by the error's name, because a refused or dismissed WebAuthn dialog rejects with
 * `NotAllowedError`, and an authenticator that is already registered with `InvalidStateError`.
 * `cancelled` and `fallback` are the caller's wording.
 */
function toFailure(error: unknown, cancelled: string, fallback: string): Failed {
  // `Object` turns null or undefined into an empty object, so destructuring cannot throw here.
  const { name } = Object(error);
  if (name === 'NotAllowedError') return { success: false, error: cancelled };
  if (name === 'InvalidStateError') return { success: false, error: 'This device already has a passkey for your account.' };
  // `fetch` rejects with a `TypeError` when the network fails.
  if (name === 'TypeError') return { success: false, error: NO_CONNECTION };
  // Any other message is the WebAuthn library's technical one.
  return { ...failed(error, fallback), error: error instanceof ApiFailure ? error.message : fallback };
}

const isSupported = (): boolean => typeof window !== 'undefined' && browserSupportsWebAuthn();

/** Registers passkeys and signs in with them through WebAuthn. */
export const passkeyService = {
  isSupported,

  /** Fails with the code `INVALID_CURRENT_PASSWORD` if the account's password is needed. */
  async register(currentPassword?: string): Promise<{ success: true } | Failed> {
    if (!isSupported()) return UNSUPPORTED;
    try {
      const path = '/api/auth/passkeys/register/options';
      // The password travels in a POST body, which keeps it out of the URL. Without one, a plain
      // GET asks for the options.
      const result = await (currentPassword
        ? apiClient.post<CreationOptions>(path, { currentPassword })
        : apiClient.get<CreationOptions>(path));
      const optionsJSON = requireData(result, 'Could not start passkey setup.', 'challenge');
      const response = await startRegistration({ optionsJSON });
      const { challenge } = optionsJSON;
      requireData(
        await apiClient.post<object>('/api/auth/passkeys/register/verify', { response, challenge }),
        'Could not save your passkey.',
      );
      return { success: true };
    } catch (error) {
      return toFailure(error, 'Passkey setup was cancelled.', 'Passkey setup failed.');
    }
  },

  async login(username: string): Promise<{ success: true; token: string; user: AuthUser } | Failed> {
    if (!isSupported()) return UNSUPPORTED;
    try {
      // The encoding keeps characters such as `&` in a typed name from starting another query
      // parameter.
      const query = `username=${encodeURIComponent(bareHandle(username))}`;
      const options = await apiClient.get<RequestOptions>(`/api/auth/passkeys/login/options?${query}`);
      const optionsJSON = requireData(options, 'Could not start passkey sign-in.', 'challenge');
      const response = await startAuthentication({ optionsJSON });
      const body = { response, challenge: optionsJSON.challenge };
      const result = await apiClient.post<{ token: string; user: AuthUser }>('/api/auth/passkeys/login/verify', body);
      const { token, user } = requireData(result, 'Passkey sign-in failed.', 'token', 'user');
      return { success: true, token, user };
    } catch (error) {
      return toFailure(error, 'Passkey sign-in was cancelled.', 'Passkey sign-in failed.');
    }
  },

  async list(): Promise<PasskeyItem[]> {
    const result = await apiClient.get<{ passkeys?: PasskeyItem[] }>('/api/auth/passkeys/list');
    // A response without a `passkeys` field counts as an empty list.
    return requireData(result, 'Could not load passkeys.').passkeys ?? [];
  },

  async remove(id: string): Promise<void> {
    // Encoding keeps an id that contains `/` within one path segment.
    requireData(await apiClient.delete<object>(`/api/auth/passkeys/${encodeURIComponent(id)}`), 'Could not remove passkey.');
  },
};
