// Deposits that the payment provider has not confirmed yet.
import { useLayoutEffect } from 'react';
import { currentUserId } from '#/services/accountScope.ts';
import { createStore, formatNaira, notify, storedJson, useStore } from '#/services/lib/index.ts';
import { loadWallet, wallet } from '#/services/state/wallet.ts';
import type { WalletTransaction } from '#/services/state/walletTransaction.ts';
import { walletService } from '#/services/walletService.ts';

/** Gives the payment provider more time to confirm a deposit than loading the wallet does. */
export async function updateWallet(): Promise<void> {
  await walletService.reconcilePendingFunding().catch(() => undefined);
  await loadWallet({ quiet: true });
}

/** Loads the wallet now and whenever the page is shown again or back online, because money can arrive meanwhile. */
export function useFreshWallet(): void {
  // Before the first paint, so that the tip sheet never asks for money because of an old balance.
  useLayoutEffect(() => {
    loadWallet();
    const update = () => {
      if (!document.hidden) loadWallet({ quiet: true });
    };
    document.addEventListener('visibilitychange', update);
    window.addEventListener('online', update);
    return () => {
      document.removeEventListener('visibilitychange', update);
      window.removeEventListener('online', update);
    };
  }, []);
}

interface Return {
  /** Of the deposit that was paid. Empty if the user did not finish, or came back without the provider's link. */
  reference: string;
  /** When the user came back, or 0 if no deposit is awaited. */
  time: number;
  /** The provider's link said that the payment succeeded. */
  isPaid?: boolean;
}

const NO_RETURN: Return = { reference: '', time: 0 };

/** Most payments are confirmed within seconds. One that is still open after this long was probably not made. */
const MAX_WAIT_MS = 15 * 60_000;
const FIRST_CHECK_MS = 3000;

const isReturn = (value: unknown): value is Return => value instanceof Object && 'reference' in value && 'time' in value;
/** Outlives a reload, which is what people try when their money does not show. */
const stored = storedJson('kelumi_awaited_deposit', isReturn, NO_RETURN, 'session');
const lastReturn = createStore<Return>(stored.read());
lastReturn.subscribe(stored.write);

function findDeposit(transactions: WalletTransaction[], { reference, isPaid }: Return): WalletTransaction | undefined {
  const deposit = transactions.find((row) => reference !== '' && row.reference === reference);
  // It was an earlier attempt that failed.
  return isPaid && deposit?.status === 'failed' ? { ...deposit, status: 'pending' } : deposit;
}

/** How a payment ends without money. While it is "pending" or "abandoned", some may still arrive. */
const FAILURES: Record<string, string | undefined> = { failed: 'failed', reversed: 'was reversed' };

const reportFailure = (payment: string, failure = 'failed') => notify(`Your ${payment} ${failure}. No wallet funds were added.`, 'error');

/** Updates the wallet, ever less often, until the deposit is settled or the wait has been too long. */
async function followDeposit(awaited: Return): Promise<void> {
  const waitedMs = () => Date.now() - awaited.time;
  while (lastReturn.get() === awaited && waitedMs() < MAX_WAIT_MS) {
    // Before the first look, because the user may have paid after an attempt that failed.
    if (currentUserId()) await updateWallet();
    const deposit = findDeposit(wallet.get().transactions, awaited);
    const failure = deposit && FAILURES[deposit.status];
    if (failure) reportFailure(`${formatNaira(deposit.amount)} payment`, failure);
    if (failure || deposit?.status === 'completed') break;
    await new Promise((resolve) => setTimeout(resolve, Math.max(FIRST_CHECK_MS, waitedMs() / 10)));
  }
  if (lastReturn.get() === awaited) lastReturn.set(NO_RETURN);
}
followDeposit(lastReturn.get());

/** Call when the user is back from the payment page, with the query of the link that led back. */
export function awaitDeposit(query: URLSearchParams): void {
  const status = query.get('status') ?? '';
  const isUnpaid = ['cancelled', 'failed'].includes(status);
  if (status === 'failed') reportFailure('payment');
  const reference = query.get('reference') ?? query.get('trxref') ?? query.get('tx_ref') ?? '';
  const isPaid = ['successful', 'completed'].includes(status);
  lastReturn.set({ reference: isUnpaid ? '' : reference, time: Date.now(), isPaid });
  followDeposit(lastReturn.get());
}

/** The deposit that the user has paid, until it is credited. */
export function useAwaitedDeposit(): WalletTransaction | undefined {
  const awaited = useStore(lastReturn, (state) => state);
  const transactions = useStore(wallet, (state) => state.transactions);
  const deposit = findDeposit(transactions, awaited);
  return deposit?.status === 'pending' ? deposit : undefined;
}
