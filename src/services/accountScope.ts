// Tracks which account the client's data belongs to. Per-account state registers here, so that one account never sees another's data.
import { useSyncExternalStore } from 'react';

let key = '';
const resets = new Set<() => void>();

/** "<user id or guest>:<active stored account id>". Empty until start-up has determined who is signed in. */
export const identityKey = (): string => key;

/** The signed-in user's id, empty for a guest. */
export function currentUserId(): string {
  const [userId = ''] = key.split(':');
  return userId === 'guest' ? '' : userId;
}

/** Called by the auth service after start-up, sign-in, an account switch or sign-out, before the next render. */
export function setIdentity(userId: string | null | undefined, accountId: string | null | undefined): void {
  const next = `${userId || 'guest'}:${accountId || ''}`;
  if (next === key) return;
  key = next;
  for (const reset of [...resets]) {
    try {
      reset();
    } catch (error) {
      // The remaining listeners must still clear their data.
      console.error('[KELUMI] An account reset failed:', error);
    }
  }
}

/** Calls `reset` whenever the identity changes, including when it first becomes known. Returns the unsubscribe function. */
export function onAccountChange(reset: () => void): () => void {
  resets.add(reset);
  return () => resets.delete(reset);
}

/**
 * Like `onAccountChange`, for stores that also load or read something for the account. A store in a lazy chunk misses the
 * first change, so `init` runs immediately if the identity is already known: register it after everything that it uses.
 */
export function initPerAccount(init: () => void): void {
  onAccountChange(init);
  if (key) init();
}

export const useIdentityKey = (): string => useSyncExternalStore(onAccountChange, identityKey);
export const useCurrentUserId = (): string => useSyncExternalStore(onAccountChange, currentUserId);

/** Thrown instead of returning a response that a previous account requested. Callers ignore it silently. */
export class StaleResponse extends Error {
  constructor() {
    super('The account has changed since.');
    this.name = 'StaleResponse';
  }
}

/** Settles like `request`, but throws `StaleResponse` if the account changed while it was in flight. */
export async function whileCurrent<T>(request: Promise<T>): Promise<T> {
  const requestedBy = key;
  try {
    return await request;
  } finally {
    // biome-ignore lint/correctness/noUnsafeFinally: a late failure is as stale as a late response
    if (requestedBy !== key) throw new StaleResponse();
  }
}
