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
  /** Why the last load failed. */
  error: string | null;
  /** Whether the figures have been loaded once. They stay when a later load fails. */
  isKnown: boolean;
}

export const wallet = createStore<WalletState>({
  balance: 0,
  pendingBalance: 0,
  tipsReceived: 0,
  transactions: [],
  isLoading: true,
  error: null,
  isKnown: false,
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
      isKnown: true,
    });
  } catch (error) {
    if (error instanceof StaleResponse || !isLatest()) return;
    console.warn('[KELUMI] Authoritative wallet fetch error:', error);
    wallet.set({ error: failureText(error, 'Could not retrieve authoritative wallet balance.') });
  } finally {
    if (isLatest()) wallet.set({ isLoading: false });
  }
}

/** Shows the balance that the server returned for a payment, if it did, and loads the rest. */
export function adoptBalance(balance = wallet.get().balance): void {
  wallet.set({ balance });
  loadWallet({ quiet: true });
}
