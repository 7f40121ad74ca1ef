import { ChevronRight, Plus, RefreshCw, TrendingUp } from 'lucide-react';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { Button, cx, IconButton } from '#/client/kit/index.ts';
import { formatNaira, useStore } from '#/services/lib/index.ts';
import { openTab } from '#/services/state/navigation.ts';
import { wallet } from '#/services/state/wallet.ts';

interface BalanceCardProps {
  isRefreshing: boolean;
  onRefresh(): void;
  onFund(): void;
}

export function BalanceCard({ isRefreshing, onRefresh, onFund }: BalanceCardProps) {
  const { balance, pendingBalance } = useStore(wallet, (state) => state);
  const shown = formatNaira(balance);
  return (
    <section aria-label="Balance" className="glow overflow-hidden rounded-sheet bg-card ring-1 ring-hairline ring-inset">
      <div className="px-5 pt-3 pb-5">
        <div className="flex items-center gap-2">
          <MetallicNairaCoin id="wallet-balance" size={24} />
          <h1 className="flex-1 text-sm font-semibold text-soft">Available Kelumi Wallet Balance</h1>
          <IconButton
            label="Refresh balance"
            icon={RefreshCw}
            iconSize={18}
            disabled={isRefreshing}
            onClick={onRefresh}
            className={cx('-mr-3', isRefreshing && 'animate-spin')}
          />
        </div>
        <p className={cx('mt-1 font-extrabold text-white tabular-nums', shown.length > 9 ? 'py-3 text-3xl' : 'text-5xl')}>{shown}</p>
        <p className="mt-1 text-sm text-muted">
          {pendingBalance > 0
            ? `Pending clearance: ${formatNaira(pendingBalance)}`
            : 'Directly spendable for tips, storefront items, and subscriptions'}
        </p>
        <Button variant="accent" size="large" icon={Plus} fullWidth onClick={onFund} className="mt-5">
          Fund Wallet
        </Button>
      </div>
      <button
        type="button"
        onClick={() => openTab('growth')}
        className="flex h-13 w-full items-center gap-3 border-t border-hairline px-5 text-left text-sm font-bold text-white -outline-offset-4 transition-colors hover:bg-white/4"
      >
        <TrendingUp aria-hidden size={18} className="text-amber" />
        <span className="flex-1">Growth earnings and referral links</span>
        <ChevronRight aria-hidden size={18} className="text-muted" />
      </button>
    </section>
  );
}
