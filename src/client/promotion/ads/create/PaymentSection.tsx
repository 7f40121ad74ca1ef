/*
 * Records in the draft how the user wants to pay; choosing a method moves no money. The two
 * balances shown come from different stores: the advert wallet's from the draft, the main
 * account's from the shared wallet store.
 */
import { CreditCard, Lock, Megaphone, Wallet } from 'lucide-react';
import { RadioList, type RadioOption, Tag } from '#/client/kit/index.ts';
import { formatNaira, useStore } from '#/services/lib/index.ts';
import { wallet } from '#/services/state/wallet.ts';
import type { Draft, PaymentMethod } from '../draft.ts';
import { Section } from './Section.tsx';

const CARDS = ['Visa', 'Mastercard', 'Verve'];

/**
 * Display only: choosing the card method stores 'card' and no brand. The names serve as keys, so
 * they must differ.
 */
const CardBadges = () => (
  <span className="mt-1 flex gap-1.5">
    {CARDS.map((card) => (
      <span key={card} className="rounded-tail bg-white/10 px-1.5 text-xs font-bold text-soft">
        {card}
      </span>
    ))}
  </span>
);

export function PaymentSection({ draft }: { draft: Draft }) {
  const { payment, available } = useStore(draft, (state) => ({ payment: state.payment, available: state.advertWallet.available }));
  const balance = useStore(wallet, (state) => state.balance);
  // Built on each render because the hints contain live balances; a constant outside the component
  // could not follow them. The amounts are information only, and no method is left out because of
  // its balance.
  const methods: RadioOption<PaymentMethod>[] = [
    { value: 'advert_wallet', icon: Megaphone, label: 'Advert Wallet', hint: `Available: ${formatNaira(available, { exact: true })}` },
    { value: 'main_wallet', icon: Wallet, label: 'Main Account Wallet', hint: `Balance: ${formatNaira(balance, { exact: true })}` },
    { value: 'card', icon: CreditCard, label: 'Credit or debit card', hint: <CardBadges /> },
  ];
  return (
    <Section
      title="Pay with"
      end={
        <Tag variant="success" icon={Lock}>
          Secure payment
        </Tag>
      }
    >
      <RadioList
        label="Pay with"
        options={methods}
        value={payment}
        onChange={(value) => draft.set({ payment: value })}
        className="rounded-card bg-ground"
      />
    </Section>
  );
}
