/*
 * Takes a funding source and an amount into the draft, in a sheet that shows while the overlay is
 * 'deposit'. Confirming only shows a notice: it reads neither value, changes no balance and leaves
 * the sheet open.
 */
import { Button, Field, Segments, Sheet } from '#/client/kit/index.ts';
import { formatNaira, notify, useStore } from '#/services/lib/index.ts';
import { wallet } from '#/services/state/wallet.ts';
import type { Draft } from '../draft.ts';

/**
 * The const assertion keeps the values as literal types, so the chosen one fits the draft's
 * fundingSource.
 */
const SOURCES = [
  { value: 'main_wallet', label: 'Main Wallet' },
  { value: 'card', label: 'Debit Card' },
  { value: 'bank', label: 'Virtual Bank' },
] as const;

const confirm = () => notify('Advert Wallet funding is temporarily unavailable. Your Main Wallet has not been charged.', 'gold');

export function DepositSheet({ draft }: { draft: Draft }) {
  const { isOpen, source, amount } = useStore(draft, (state) => ({
    isOpen: state.overlay === 'deposit',
    source: state.fundingSource,
    amount: state.depositAmount,
  }));
  // Comes from the wallet state outside the draft. It appears only in the hint, and only while the
  // main wallet is the chosen source.
  const balance = useStore(wallet, (state) => state.balance);
  return (
    <Sheet
      open={isOpen}
      onClose={() => draft.set({ overlay: null })}
      dismissible="back"
      title="Deposit to Advert Wallet"
      closeLabel="Close"
      footer={
        <Button variant="accent" size="large" fullWidth onClick={confirm}>
          Confirm Deposit
        </Button>
      }
    >
      <Segments
        label="Funding Source"
        showLabel
        options={SOURCES}
        value={source}
        onChange={(next) => draft.set({ fundingSource: next })}
        className="mb-5"
      />
      <Field
        label="Amount (₦)"
        type="number"
        inputMode="decimal"
        placeholder="Enter deposit amount"
        value={amount}
        onChange={(text) => draft.set({ depositAmount: text })}
        hint={source === 'main_wallet' && `Zero fee transfer. Available in Main Account: ${formatNaira(balance)}`}
      />
    </Sheet>
  );
}
