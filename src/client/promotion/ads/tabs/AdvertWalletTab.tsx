/*
 * Shows the advert wallet: the balance and its parts, a voucher form, the past transactions and
 * the sheet for deposits. Each part reads its own slice of the draft. No money moves here: the
 * deposit button only sets the overlay that opens the sheet, and the voucher form only shows a
 * notice.
 */
import { Plus, Ticket } from 'lucide-react';
import type { SubmitEvent } from 'react';
import { MetallicNairaCoin } from '#/client/common/MetallicNairaCoin.tsx';
import { Button, Card, Field, FigureTiles, Tag } from '#/client/kit/index.ts';
import { formatNaira, notify, useStore } from '#/services/lib/index.ts';
import type { Draft } from '../draft.ts';
import { DepositSheet } from './DepositSheet.tsx';
import type { AdvertTransaction } from './records.ts';

function BalanceCard({ draft }: { draft: Draft }) {
  const { available, locked, credits, refunds } = useStore(draft, (state) => state.advertWallet);
  // The keys double as the labels of the tiles. These amounts are formatted without the exact
  // option, which the main balance below uses to show kobo.
  const figures = { 'Locked in Ads': formatNaira(locked), 'Ad Credits': formatNaira(credits), 'Pending Refund': formatNaira(refunds) };
  return (
    <section className="surface glow p-4">
      <div className="flex items-center gap-2">
        <MetallicNairaCoin id="advert-balance" size={24} />
        <h2 className="flex-1 text-sm font-semibold text-soft">Advert Balance</h2>
        <Tag variant="success">Active Account</Tag>
      </div>
      <p className="mt-2 text-3xl font-extrabold text-white tabular-nums">{formatNaira(available, { exact: true })}</p>
      <p className="mt-0.5 text-sm text-muted">Available for active ads & boost surges</p>
      <FigureTiles figures={figures} className="mt-4" />
      <Button variant="accent" icon={Plus} fullWidth onClick={() => draft.set({ overlay: 'deposit' })} className="mt-4">
        Deposit Funds to Advert Wallet
      </Button>
    </section>
  );
}

function VoucherCard({ draft }: { draft: Draft }) {
  // Lives in the draft, so a half-typed code outlasts a switch to another tab. The field shows it
  // in capitals by CSS alone: the stored text keeps the case in which it was typed.
  const voucher = useStore(draft, (state) => state.voucher);
  const apply = (event: SubmitEvent) => {
    // Without this the browser would submit the form itself and reload the page, and the draft,
    // which is not stored, would be lost.
    event.preventDefault();
    notify('Advert credits are temporarily unavailable until secure accounting is deployed.', 'gold');
  };
  return (
    <Card heading="h2" title="Redeem Promotion Voucher" aside={<Ticket aria-hidden size={20} className="text-amber" />}>
      <form onSubmit={apply} className="flex flex-wrap gap-2">
        <Field
          label="Voucher code"
          labelHidden
          placeholder="Enter coupon (e.g. KELUMI5000)"
          autoComplete="off"
          value={voucher}
          onChange={(text) => draft.set({ voucher: text })}
          className="grow basis-70 [&_input:not(:placeholder-shown)]:uppercase"
        />
        <Button type="submit" className="h-13 grow bg-raised">
          Apply
        </Button>
      </form>
    </Card>
  );
}

/**
 * The amount and its colour come ready-made from the record, and the colour is an inline style
 * because it is data, not a class. The text column may shrink and cuts off long labels, while the
 * amount keeps its full width.
 */
const TransactionRow = ({ label, desc, date, amt, color }: AdvertTransaction) => (
  <li className="flex items-center justify-between gap-3 py-3">
    <div className="min-w-0">
      <p className="truncate text-sm font-bold text-white">{label}</p>
      <p className="truncate text-xs text-muted">
        {desc} • {date}
      </p>
    </div>
    <p className="shrink-0 text-sm font-extrabold tabular-nums" style={{ color }}>
      {amt}
    </p>
  </li>
);

/**
 * The sheet is rendered even while closed and watches the overlay itself, so BalanceCard can open
 * it without any link between the two.
 */
export function AdvertWalletTab({ draft }: { draft: Draft }) {
  const transactions = useStore(draft, (state) => state.transactions);
  return (
    <div className="flex flex-col gap-3 px-4 pb-6">
      <BalanceCard draft={draft} />
      <VoucherCard draft={draft} />
      <Card heading="h2" title="Transaction History">
        {transactions.length > 0 ? (
          <ul className="divide-y divide-hairline">
            {transactions.map((transaction) => (
              <TransactionRow key={transaction.id} {...transaction} />
            ))}
          </ul>
        ) : (
          <p className="text-sm text-muted">No transaction records yet. Fund your Advert Wallet to begin promoting.</p>
        )}
      </Card>
      <DepositSheet draft={draft} />
    </div>
  );
}
