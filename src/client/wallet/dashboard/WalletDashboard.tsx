import { CircleAlert } from 'lucide-react';
import { useLayoutEffect, useState } from 'react';
import { Button, EmptyState, Skeleton } from '#/client/kit/index.ts';
import { removeQueryKeys, useStore } from '#/services/lib/index.ts';
import { loadWallet, wallet } from '#/services/state/wallet.ts';
import { awaitDeposit, updateWallet, useFreshWallet } from '../deposits.ts';
import { FUNDING_RETURN_KEYS, isFundingReturn } from '../fundingReturn.ts';
import { resumeTip } from '../openPayment.ts';
import { ActivitySummary, RecentTransactions } from './Activity.tsx';
import { BalanceCard } from './BalanceCard.tsx';
import { FundingDialog } from './FundingDialog.tsx';

export default function WalletDashboard() {
  const { tipsReceived, transactions, isLoading, error, isKnown } = useStore(wallet, (state) => state);
  const [isReturn] = useState(isFundingReturn);
  const [isFunding, setFunding] = useState(false);
  const [isRefreshing, setRefreshing] = useState(false);

  useFreshWallet();
  useLayoutEffect(() => {
    if (!isReturn) return;
    awaitDeposit(new URLSearchParams(window.location.search));
    removeQueryKeys(FUNDING_RETURN_KEYS);
    resumeTip();
  }, [isReturn]);

  async function refresh() {
    setRefreshing(true);
    await updateWallet();
    setRefreshing(false);
  }

  // Known figures stay while new ones load.
  const isReady = isKnown || (!isLoading && !error);
  return (
    <div className="flex flex-col gap-3 px-4 pt-1 pb-8">
      {!isReady && isLoading && (
        <div role="status" aria-label="Loading wallet" className="flex flex-col gap-3">
          <Skeleton className="h-72 rounded-sheet" />
          <Skeleton className="h-33 rounded-sheet" />
          <Skeleton className="h-56 rounded-sheet" />
        </div>
      )}
      {!isReady && !isLoading && (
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
