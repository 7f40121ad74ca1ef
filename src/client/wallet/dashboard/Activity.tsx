/*
 * Presents wallet transactions in two cards: totals by kind, and a list with one row for each
 * record. Both work on the list that the caller passes in and share one test for records that came
 * to nothing. For the list, type, amount and status together select an icon, a sign and colours.
 * The deposit awaiting confirmation comes from a separate hook and takes the place of its stored
 * row.
 */
import { ArrowDownLeft, ArrowUpRight, Ban, Clock } from 'lucide-react';
import { Card, cx, FigureTiles } from '#/client/kit/index.ts';
import { formatNaira } from '#/services/lib/index.ts';
import type { WalletTransaction } from '#/services/state/walletTransaction.ts';
import { useAwaitedDeposit } from '../deposits.ts';

/**
 * Types counted as "Purchases" in the summary. A type added here also becomes outgoing in the
 * list, through the next constant.
 */
const PURCHASE_TYPES = ['store_purchase', 'subscription_payment'];
const OUTGOING_TYPES = [...PURCHASE_TYPES, 'payout'];

/**
 * Awaited and void rows have no sign, since no money has moved in either direction for them.
 */
const LOOKS = {
  incoming: { icon: ArrowDownLeft, sign: '+', badge: 'bg-orange/15 text-orange', text: 'text-amber' },
  outgoing: { icon: ArrowUpRight, sign: '-', badge: 'bg-white/7 text-soft', text: 'text-white' },
  awaited: { icon: Clock, sign: '', badge: 'bg-white/4 text-muted', text: 'text-muted' },
  void: { icon: Ban, sign: '', badge: 'bg-white/4 text-muted', text: 'text-muted line-through' },
};

/**
 * These statuses keep a row out of the totals and strike its amount through.
 */
const isVoid = ({ status }: WalletTransaction): boolean => ['failed', 'reversed', 'abandoned'].includes(status);

/** Only money that has arrived is shown as income. */
function lookOf(row: WalletTransaction) {
  // The order matters: a failed payout must look void, not outgoing.
  if (isVoid(row)) return LOOKS.void;
  // A negative amount is outgoing whatever its type. This comes before the pending check, so a
  // pending payout shows a minus sign and not the clock.
  if (OUTGOING_TYPES.includes(row.type) || row.amount < 0) return LOOKS.outgoing;
  return row.status === 'pending' ? LOOKS.awaited : LOOKS.incoming;
}

const Aside = ({ children }: { children: string }) => <p className="shrink-0 text-xs text-muted">{children}</p>;

/**
 * `tipsReceived` is supplied by the caller and not derived from the rows. With no rows, the hint
 * replaces all the figures, this one included.
 */
export function ActivitySummary({ tipsReceived, transactions }: { tipsReceived: number; transactions: WalletTransaction[] }) {
  const count = transactions.length;
  // Adds sizes, not signed amounts: purchases of -500 and 300 with a failed one of 200 give 800.
  // Pending rows count, because only void ones are left out.
  const total = (...types: string[]) =>
    formatNaira(transactions.reduce((sum, row) => (types.includes(row.type) && !isVoid(row) ? sum + Math.abs(row.amount) : sum), 0));
  return (
    <Card heading="h2" title="Wallet Activity Summary" aside={<Aside>{count === 1 ? '1 record' : `${count} records`}</Aside>}>
      {count === 0 ? (
        <p className="text-sm text-muted">
          No wallet activity yet. Wallet deposits, creator tips, storefront purchases, and subscription payments will appear here.
        </p>
      ) : (
        <FigureTiles
          figures={{ 'Tips Received': formatNaira(tipsReceived), Purchases: total(...PURCHASE_TYPES), Payouts: total('payout') }}
          // A long figure takes the room that the others leave, or a line of its own.
          className="*:flex-auto *:px-2 [&_dd]:text-sm"
        />
      )}
    </Card>
  );
}

function TransactionRow({ row }: { row: WalletTransaction }) {
  // The sign comes from the look, so the amount is printed without its own; otherwise -500 would
  // show two minus signs.
  const { icon: Icon, sign, badge, text } = lookOf(row);
  return (
    <li className="flex items-center gap-3 py-3 first:pt-1 last:pb-1">
      <span className={cx('grid size-10 shrink-0 place-items-center rounded-full', badge)}>
        <Icon aria-hidden size={18} />
      </span>
      <div className="min-w-0 flex-1">
        <p dir="auto" title={row.toFrom} className="truncate text-sm font-bold text-white">
          {row.toFrom}
        </p>
        {row.note && (
          <p dir="auto" className="mt-0.5 text-sm wrap-anywhere text-soft">
            {row.note}
          </p>
        )}
        <p className="mt-0.5 text-xs text-muted tabular-nums">{row.date}</p>
      </div>
      <div className="shrink-0 text-right">
        <p className={cx('text-sm font-extrabold tabular-nums', text)}>{sign + formatNaira(Math.abs(row.amount))}</p>
        <p className="mt-1 text-2xs font-bold tracking-wider text-muted uppercase">
          {row.status === 'abandoned' ? 'not completed' : row.status}
        </p>
      </div>
    </li>
  );
}

export function RecentTransactions({ transactions }: { transactions: WalletTransaction[] }) {
  // Replaces a row only if the ids match. An awaited deposit that is not yet in the list adds no
  // row here.
  const awaited = useAwaitedDeposit();
  return (
    <Card heading="h2" title="Recent Transactions" aside={<Aside>Wallet Transactions</Aside>}>
      {transactions.length === 0 ? (
        <p className="text-sm text-muted">No recorded transactions on your account.</p>
      ) : (
        <ul className="divide-y divide-hairline">
          {transactions.map((row) => (
            <TransactionRow key={row.id} row={row.id === awaited?.id ? awaited : row} />
          ))}
        </ul>
      )}
    </Card>
  );
}
