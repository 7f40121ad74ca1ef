import { CircleAlert } from 'lucide-react';
import { useLayoutEffect, useState } from 'react';
import { Button, EmptyState, Skeleton } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { loadWallet, wallet } from '#/services/state/wallet.ts';
import { walletService } from '#/services/walletService.ts';
import { FUNDING_RETURN_KEYS, isFundingReturn } from '../fundingReturn.ts';
import { removeQueryKeys } from '../removeQueryKeys.ts';
import { ActivitySummary, RecentTransactions } from './Activity.tsx';
import { BalanceCard } from './BalanceCard.tsx';
import { FundingDialog } from './FundingDialog.tsx';

/** Has the server check pending deposits with the provider, and returns how many it credited. */
const reconcile = (): Promise<number> =>
  walletService.reconcilePendingFunding().then(
    ({ verified }) => verified,
    () => 0,
  );

/** Shows the stored balance without waiting for the provider, and loads it again if that credits a deposit. */
async function update(options?: { quiet: boolean }): Promise<void> {
  const [credited] = await Promise.all([reconcile(), loadWallet(options)]);
  if (credited > 0) await loadWallet({ quiet: true });
}

/** When to update after a checkout, because the provider may confirm the payment only after the user's return. */
const CHECKS_AFTER_RETURN_MS = [3_000, 10_000, 20_000, 40_000, 60_000];

export default function WalletDashboard() {
  const { tipsReceived, transactions, isLoading, error } = useStore(wallet, (state) => state);
  const [isReturn] = useState(isFundingReturn);
  const [isFunding, setFunding] = useState(false);
  const [isRefreshing, setRefreshing] = useState(false);

  // Before the first paint, so that an old balance never flashes.
  useLayoutEffect(() => {
    update();
    if (!isReturn) return;
    removeQueryKeys(FUNDING_RETURN_KEYS);
    const checks = CHECKS_AFTER_RETURN_MS.map((ms) => setTimeout(update, ms, { quiet: true }));
    return () => checks.forEach(clearTimeout);
  }, [isReturn]);

  async function refresh() {
    setRefreshing(true);
    await update({ quiet: true });
    setRefreshing(false);
  }

  const isReady = !isLoading && !error;
  return (
    <div className="flex flex-col gap-3 px-4 pt-1 pb-8">
      {isLoading && (
        <div role="status" aria-label="Loading wallet" className="flex flex-col gap-3">
          <Skeleton className="h-72 rounded-sheet" />
          <Skeleton className="h-33 rounded-sheet" />
          <Skeleton className="h-56 rounded-sheet" />
        </div>
      )}
      {!isLoading && error && (
        <EmptyState
          icon={CircleAlert}
          title="Could not load wallet balance"
          action={<Button onClick={() => loadWallet()}>Retry Connection</Button>}
        >
          {error}
        </EmptyState>
      )}
      {isReady && (
        <>
          <BalanceCard isRefreshing={isRefreshing} onRefresh={refresh} onFund={() => setFunding(true)} />
          <ActivitySummary tipsReceived={tipsReceived} transactions={transactions} />
          <RecentTransactions transactions={transactions} />
        </>
      )}
      <FundingDialog open={isFunding && isReady} onClose={() => setFunding(false)} />
    </div>
  );
}
