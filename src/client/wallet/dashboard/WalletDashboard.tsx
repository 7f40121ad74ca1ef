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

export default function WalletDashboard() {
  const { transactions, isLoading, error } = useStore(wallet, (state) => state);
  const [isFunding, setFunding] = useState(false);
  const [isRefreshing, setRefreshing] = useState(false);

  // Before the first paint, so that an old balance never flashes.
  useLayoutEffect(() => {
    loadWallet();
    if (isFundingReturn()) removeQueryKeys(FUNDING_RETURN_KEYS);
    reconcile().then((verified) => {
      if (verified > 0) loadWallet();
    });
  }, []);

  async function refresh() {
    setRefreshing(true);
    await reconcile();
    await loadWallet();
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
          action={<Button onClick={loadWallet}>Retry Connection</Button>}
        >
          {error}
        </EmptyState>
      )}
      {isReady && (
        <>
          <BalanceCard isRefreshing={isRefreshing} onRefresh={refresh} onFund={() => setFunding(true)} />
          <ActivitySummary transactions={transactions} />
          <RecentTransactions transactions={transactions} />
        </>
      )}
      <FundingDialog open={isFunding && isReady} onClose={() => setFunding(false)} />
    </div>
  );
}
