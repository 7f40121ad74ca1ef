/*
 * Shows the real wallet figures above sample cards, tax rows and records. The figures come from
 * the `wallet` store, while the two forms and the record list share `walletDemo`. Typing writes
 * the text into that store, `fund` and `withdraw` read it from there on submit, and an accepted
 * amount appears at the top of the list. The figures above do not change with it.
 */
import { CreditCard, Download } from 'lucide-react';
import { PanelBlock } from '#/client/common/PanelBlock.tsx';
import { Button, cx, DemoNote, Field, NO_MONEY_MOVES } from '#/client/kit/index.ts';
import { formatNaira, notAvailable, useStore } from '#/services/lib/index.ts';
import { wallet } from '#/services/state/wallet.ts';
import { CARDS, fund, TAX_YEARS, walletDemo, withdraw } from './walletDemo.ts';

const LIST = 'row-group px-4 text-sm';
const ROW = 'flex items-center justify-between gap-3 py-3';

/**
 * An undefined `amount` means the figure is not known and shows a dash, while 0 is a real figure
 * and is formatted as money. `isMain` makes the figure span both columns and enlarges the number.
 */
function Figure({ name, amount, isMain }: { name: string; amount: number | undefined; isMain?: boolean }) {
  return (
    <div className={cx('min-w-0', isMain && 'col-span-2')}>
      <dt className="text-xs font-semibold text-soft">{name}</dt>
      <dd className={cx('truncate font-extrabold text-white tabular-nums', isMain && 'text-3xl')}>
        {amount === undefined ? '₦ —' : formatNaira(amount)}
      </dd>
    </div>
  );
}

interface AmountFormProps {
  /**
   * Serves as the key of the text in `walletDemo` and also picks the button style: accent for
   * funding, soft for withdrawal.
   */
  field: 'funding' | 'withdrawal';
  label: string;
  button: string;
  /**
   * Takes no arguments, because `fund` and `withdraw` read the amount from the store themselves.
   */
  onSubmit(): void;
}

/**
 * Holds no state of its own. When `fund` or `withdraw` accepts an amount and sets its field to an
 * empty string, this input empties because it shows the store's text. A refused amount stays
 * visible for correction.
 */
function AmountForm({ field, label, button, onSubmit }: AmountFormProps) {
  const text = useStore(walletDemo, (state) => state[field]);
  return (
    <form
      className="grid min-w-0 grid-cols-1 gap-2"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        onSubmit();
      }}
    >
      <Field label={label} placeholder="₦ Amount" inputMode="decimal" value={text} onChange={(next) => walletDemo.set({ [field]: next })} />
      <Button type="submit" variant={field === 'funding' ? 'accent' : 'soft'}>
        {button}
      </Button>
    </form>
  );
}

export default function WalletPanel() {
  // Until `isKnown` is true the selector gives `undefined`, so all three figures show "₦ —" and an
  // unloaded wallet is not mistaken for an empty one.
  const real = useStore(wallet, (state) => (state.isKnown ? state : undefined));
  // Drawn in stored order, newest first. Amounts above zero get a plus sign and green; debits are
  // stored as negatives and stay white.
  const transactions = useStore(walletDemo, (state) => state.transactions);
  return (
    <>
      <section className="grid grid-cols-1 gap-4">
        <dl className="surface glow grid grid-cols-2 gap-3 p-4">
          <Figure name="Available" amount={real?.balance} isMain />
          <Figure name="Pending" amount={real?.pendingBalance} />
          <Figure name="Lifetime" amount={real?.tipsReceived} />
        </dl>
        <DemoNote>{NO_MONEY_MOVES} The cards and records below are samples. To add money, use View Wallet.</DemoNote>
        <div className="grid grid-cols-2 gap-3 large-text:grid-cols-1">
          <AmountForm field="funding" label="Fund Wallet Ledger" button="Fund Wallet" onSubmit={fund} />
          <AmountForm field="withdrawal" label="Withdrawal Payout" button="Withdraw" onSubmit={withdraw} />
        </div>
      </section>

      <PanelBlock title="Payment Cards & Banks">
        <ul className={LIST}>
          {CARDS.map(({ id, brand, last4, expiry }) => (
            <li key={id} className={ROW}>
              <CreditCard aria-hidden size={20} className="shrink-0 text-amber" />
              <span className="flex-1">
                <span className="block font-semibold text-white">
                  {brand} (•••• {last4})
                </span>
                <span className="block text-xs text-muted">Exp: {expiry}</span>
              </span>
            </li>
          ))}
        </ul>
      </PanelBlock>

      <PanelBlock title="Tax Information & Reporting">
        <ul className={LIST}>
          {TAX_YEARS.map(({ year, income }) => (
            <li key={year} className={ROW}>
              Year {year} Income Summary
              <span className="font-bold text-white tabular-nums">{income}</span>
            </li>
          ))}
        </ul>
        <Button icon={Download} onClick={() => notAvailable()}>
          PDF Report
        </Button>
      </PanelBlock>

      <PanelBlock title="Secure Audit History">
        <ul className={LIST}>
          {transactions.map(({ id, description, amount, date }) => (
            <li key={id} className={ROW}>
              <span className="min-w-0">
                <span className="block font-semibold text-white">{description}</span>
                <span className="block text-xs text-muted">{date}</span>
              </span>
              <span className={cx('shrink-0 font-bold tabular-nums', amount > 0 ? 'text-green' : 'text-white')}>
                {amount > 0 ? `+${formatNaira(amount)}` : `₦${amount.toLocaleString('en-NG')}`}
              </span>
            </li>
          ))}
        </ul>
      </PanelBlock>
    </>
  );
}
