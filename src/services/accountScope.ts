// Whose data the client holds. Everything that belongs to an account registers here, so that no screen ever shows one
// account's data to the next.
import { useSyncExternalStore } from 'react';

let key = '';
const resets = new Set<() => void>();

/** The signed-in user ("guest" for nobody), a colon and the active stored account. Empty until the start has found out who is here. */
export const identityKey = (): string => key;

/** The signed-in user's id, empty for a guest. */
export function currentUserId(): string {
  const [userId = ''] = key.split(':');
  return userId === 'guest' ? '' : userId;
}

/** The auth service calls this once a start, a sign-in, a switch or a sign-out has settled, before anything is drawn. */
export function setIdentity(userId: string | null | undefined, accountId: string | null | undefined): void {
  const next = `${userId || 'guest'}:${accountId || ''}`;
  if (next === key) return;
  key = next;
  for (const reset of [...resets]) {
    try {
      reset();
    } catch (error) {
      // The others must still empty what they hold.
      console.error('[KELUMI] An account reset failed:', error);
    }
  }
}

/** Empties what belongs to an account when another one comes, or the first. Gives the function that ends it. */
export function onAccountChange(reset: () => void): () => void {
  resets.add(reset);
  return () => resets.delete(reset);
}

export const useIdentityKey = (): string => useSyncExternalStore(onAccountChange, identityKey);

/** Thrown in place of an answer that another account asked for. Callers let it pass in silence. */
export class StaleResponse extends Error {
  constructor() {
    super('The account has changed since.');
    this.name = 'StaleResponse';
  }
}

/** The answer, or `StaleResponse` when the account changed while it was on its way. */
export async function whileCurrent<T>(answer: Promise<T>): Promise<T> {
  const askedBy = key;
  try {
    return await answer;
  } finally {
    // biome-ignore lint/correctness/noUnsafeFinally: a late failure is as stale as a late answer
    if (askedBy !== key) throw new StaleResponse();
  }
}
