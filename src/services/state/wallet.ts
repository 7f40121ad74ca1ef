import { currentUserId, initPerAccount, StaleResponse, whileCurrent } from '../accountScope.ts';
import { createStore, failureText, latestOnly } from '../lib/index.ts';
import { getWalletMe } from '../walletSummary.ts';
import { toWalletTransaction, type WalletTransaction } from './walletTransaction.ts';

interface WalletState {
  /** Naira. */
  balance: number;
  /** Naira. */
  pendingBalance: number;
  /** All tips ever received, in naira and without fees. */
  tipsReceived: number;
  /** Only the newest. */
  transactions: WalletTransaction[];
  isLoading: boolean;
  error: string | null;
}

export const wallet = createStore<WalletState>({
  balance: 0,
  pendingBalance: 0,
  tipsReceived: 0,
  transactions: [],
  isLoading: true,
  error: null,
});

const loads = latestOnly();

initPerAccount(() => {
  loads.start();
  wallet.reset();
  if (currentUserId()) loadWallet();
  else wallet.set({ isLoading: false });
});

/** A `quiet` load keeps the old balance visible until the new one arrives. */
export async function loadWallet({ quiet = false } = {}): Promise<void> {
  const isLatest = loads.start();
  if (!quiet) wallet.set({ isLoading: true, error: null });
  try {
    const { availableNaira, lockedKobo, tipsReceivedKobo, recentTransactions } = await whileCurrent(getWalletMe());
    if (!isLatest() || typeof availableNaira !== 'number') return;
    wallet.set({
      balance: availableNaira,
      pendingBalance: (lockedKobo || 0) / 100,
      tipsReceived: (tipsReceivedKobo || 0) / 100,
      transactions: Array.isArray(recentTransactions) ? recentTransactions.map((row) => toWalletTransaction(row)) : [],
      error: null,
    });
  } catch (error) {
    if (error instanceof StaleResponse || !isLatest()) return;
    console.warn('[KELUMI] Authoritative wallet fetch error:', error);
    wallet.set({ error: failureText(error, 'Could not retrieve authoritative wallet balance.') });
  } finally {
    if (isLatest()) wallet.set({ isLoading: false });
  }
}

/** Lowers the displayed balance immediately, then reloads it from the server. */
export function spend(amount: number): void {
  wallet.set(({ balance }) => ({ balance: Math.max(0, balance - amount) }));
  loadWallet();
}
