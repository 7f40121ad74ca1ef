// The token that lets a user who has entered the wallet PIN tip again without it. It is kept in memory only, and only
// while the page is visible.
import { onAccountChange } from './accountScope.ts';
import { latestOnly } from './lib/index.ts';

let activeWalletAuthToken: string | null = null;
const sessions = latestOnly();

export const getSessionAuthToken = (): string | null => activeWalletAuthToken;

export function clearSessionAuth(): void {
  activeWalletAuthToken = null;
  // A response that is still in flight must not restore the token.
  sessions.start();
}

/** Stores the token from the response, unless the session was cleared while the request was in flight. */
export async function keepSessionAuth<Result extends { walletAuthToken?: string }>(request: Promise<Result>): Promise<Result> {
  const isSameSession = sessions.join();
  const result = await request;
  if (result.walletAuthToken && isSameSession()) activeWalletAuthToken = result.walletAuthToken;
  return result;
}

onAccountChange(clearSessionAuth);
if (typeof window !== 'undefined') {
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'hidden') clearSessionAuth();
  });
  window.addEventListener('pagehide', clearSessionAuth);
}
