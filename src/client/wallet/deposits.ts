// Deposits that the payment provider has not confirmed yet.
import { currentUserId } from '#/services/accountScope.ts';
import { createStore, storedJson, useStore } from '#/services/lib/index.ts';
import { loadWallet, wallet } from '#/services/state/wallet.ts';
import type { WalletTransaction } from '#/services/state/walletTransaction.ts';
import { walletService } from '#/services/walletService.ts';

/** Shared by the screens that open together. */
let reconciliation: Promise<number> | undefined;

/** Has the server check pending deposits with the provider, and returns how many it credited. */
function reconcile(): Promise<number> {
  reconciliation ??= walletService
    .reconcilePendingFunding()
    .then(
      ({ verified }) => verified,
      () => 0,
    )
    .finally(() => {
      reconciliation = undefined;
    });
  return reconciliation;
}

/** Shows the stored balance without waiting for the provider, and loads it again if that credits a deposit. */
export async function updateWallet(options?: { quiet: boolean }): Promise<void> {
  const [credited] = await Promise.all([reconcile(), loadWallet(options)]);
  if (credited > 0) await loadWallet({ quiet: true });
}

interface Return {
  /** Of the deposit that was paid. Empty if the user did not finish, or came back without the provider's link. */
  reference: string;
  /** When the user came back, or 0 if no deposit is awaited. */
  time: number;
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

const findDeposit = (transactions: WalletTransaction[], { reference }: Return) =>
  transactions.find((row) => reference !== '' && row.reference === reference);

/** Updates the wallet, ever less often, until the deposit is settled or the wait has been too long. */
async function followDeposit(awaited: Return): Promise<void> {
  while (lastReturn.get() === awaited) {
    const waitedMs = Date.now() - awaited.time;
    const status = findDeposit(wallet.get().transactions, awaited)?.status ?? 'pending';
    if (status !== 'pending' || waitedMs > MAX_WAIT_MS) return lastReturn.set(NO_RETURN);
    await new Promise((resolve) => setTimeout(resolve, Math.max(FIRST_CHECK_MS, waitedMs / 10)));
    if (currentUserId()) await updateWallet({ quiet: true });
  }
}
followDeposit(lastReturn.get());

/** Call when the user is back from the payment page, with the query of the link that led back. */
export function awaitDeposit(query: URLSearchParams): void {
  const isUnpaid = ['cancelled', 'failed'].includes(query.get('status') ?? '');
  const reference = query.get('reference') ?? query.get('trxref') ?? query.get('tx_ref') ?? '';
  lastReturn.set({ reference: isUnpaid ? '' : reference, time: Date.now() });
  followDeposit(lastReturn.get());
}

/** The deposit that the user has paid, until it is credited. */
export function useAwaitedDeposit(): WalletTransaction | undefined {
  const awaited = useStore(lastReturn, (state) => state);
  const deposit = useStore(wallet, ({ transactions }) => findDeposit(transactions, awaited));
  return deposit?.status === 'pending' ? deposit : undefined;
}
