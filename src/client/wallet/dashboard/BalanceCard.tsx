/*
 * Shows the spendable balance with one line of explanation and the ways to refresh it, add funds
 * or open the growth tab. The figures and the error come from the shared wallet state and the
 * pending deposit from its own hook, while refreshing and funding are left to the parent through
 * callbacks.
 */
import { Plus, RefreshCw, TrendingUp } from 'lucide-react';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { Button, cx, IconButton, SettingRow } from '#/client/kit/index.ts';
import { formatNaira, useStore } from '#/services/lib/index.ts';
import { openTab } from '#/services/state/navigation.ts';
import { wallet } from '#/services/state/wallet.ts';
import { useAwaitedDeposit } from '../deposits.ts';

interface BalanceCardProps {
  /**
   * Spins the refresh icon and disables its button, so a second refresh cannot be started from
   * here meanwhile.
   */
  isRefreshing: boolean;
  onRefresh(): void;
  onFund(): void;
}

export function BalanceCard({ isRefreshing, onRefresh, onFund }: BalanceCardProps) {
  const { balance, pendingBalance, error } = useStore(wallet, (state) => state);
  const awaited = useAwaitedDeposit();
  const shown = formatNaira(balance);
  // Only the first matching case is shown. An error comes first because it means that the balance
  // above may be out of date; a deposit being confirmed comes before the general pending amount.
  const hint = () => {
    if (error) return 'Could not update your balance. This is the last known one.';
    if (awaited) return `Your ${formatNaira(awaited.amount)} payment is being confirmed`;
    if (pendingBalance > 0) return `Pending clearance: ${formatNaira(pendingBalance)}`;
    return 'Directly spendable for tips, storefront items, and subscriptions';
  };
  // A text of more than nine characters, such as 12,500,000, gets the smaller type size. It is
  // split at the commas into 12, 500 and 000, with a permitted line break after each comma.
  return (
    <section aria-label="Balance" className="surface glow overflow-hidden">
      <h1 className="sr-only">Wallet</h1>
      <div className="px-4 pt-3 pb-4">
        <div className="flex items-center gap-2">
          <MetallicNairaCoin id="wallet-balance" size={24} />
          <h2 className="flex-1 text-sm font-semibold text-soft">Available Kelumi Wallet Balance</h2>
          <IconButton
            label="Refresh balance"
            icon={RefreshCw}
            iconSize={18}
            disabled={isRefreshing}
            onClick={onRefresh}
            className={cx('-mr-3', isRefreshing && 'animate-spin')}
          />
        </div>
        <p className={cx('mt-1 font-extrabold wrap-normal text-white tabular-nums', shown.length > 9 ? 'py-3 text-3xl' : 'text-5xl')}>
          {/* With larger text alone, a long amount wraps, but only between its groups of digits. */}
          {shown.split(',').map((group, index) => (index === 0 ? group : [',', <wbr key={group} />, group]))}
        </p>
        <p className="mt-1 text-sm text-muted">{hint()}</p>
        <Button variant="accent" size="large" icon={Plus} fullWidth onClick={onFund} className="mt-5">
          Fund Wallet
        </Button>
      </div>
      <SettingRow
        icon={TrendingUp}
        label="Growth earnings and referral links"
        onClick={() => openTab('growth')}
        className="border-t border-hairline"
      />
    </section>
  );
}
