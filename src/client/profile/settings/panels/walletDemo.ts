// Invented records for the drawer's wallet panel. They never touch the real wallet, and its balance stays as it is.
import { announce, panelStore } from '#/client/common/settingsPanel.ts';
import { NO_MONEY_MOVES } from '#/client/kit/index.ts';
import { formatNaira } from '#/services/lib/index.ts';
import { wallet } from '#/services/state/wallet.ts';

const BANK = 'Lagoon Trust Bank';

export const CARDS = [
  { id: 'card1', brand: 'Baobab Debit', last4: '8842', expiry: '12/28' },
  { id: 'card2', brand: 'Savanna Credit', last4: '1093', expiry: '09/30' },
] as const;

export const TAX_YEARS = [
  { year: '2025', income: '₦1,240,500' },
  { year: '2024', income: '₦845,000' },
];

/**
 * `funding` and `withdrawal` hold the raw text of the two inputs, not numbers, so a half-typed
 * amount is kept as it is. They are parsed only on submit.
 */
export const walletDemo = panelStore({
  funding: '10000',
  withdrawal: '25000',
  /** Newest first. A debit has a negative amount. */
  transactions: [
    { id: 'tx_101', description: 'Tip from a fan', amount: 4500, date: 'Today, 10:42 AM' },
    { id: 'tx_102', description: 'Premium video purchase', amount: 15000, date: 'Yesterday' },
    { id: 'tx_103', description: `Withdrawal to ${BANK}`, amount: -25000, date: 'June 25, 2026' },
    { id: 'tx_104', description: 'Subscribed to Creator Elite', amount: -2500, date: 'June 20, 2026' },
  ],
});

/**
 * Whole kobo keep float residue from deciding a comparison: 0.1 + 0.2 naira and 0.3 naira both
 * become 30.
 */
const toKobo = (naira: number): number => Math.round(naira * 100);

/**
 * Commas are removed first, so "25,000" reads as 25000 rather than 25. Empty text, zero, negatives
 * and "Infinity" all give `undefined`.
 */
function readAmount(text: string): number | undefined {
  const amount = Number.parseFloat(text.replaceAll(',', ''));
  return Number.isFinite(amount) && amount > 0 ? amount : undefined;
}

/**
 * The list length is part of the id because two records can fall in the same millisecond; each one
 * lengthens the list, so their ids differ.
 */
function record(description: string, amount: number): void {
  walletDemo.set(({ transactions }) => ({
    transactions: [{ id: `tx_${Date.now()}_${transactions.length}`, description, amount, date: 'Just Now' }, ...transactions],
  }));
}

export function fund(): void {
  const amount = readAmount(walletDemo.get().funding);
  // A rejected amount ends here, before the field is cleared, so the typed text stays.
  if (!amount) return;
  record(`Funded via ${CARDS[0].brand}`, amount);
  walletDemo.set({ funding: '' });
  announce(`${NO_MONEY_MOVES} Sample funding of ${formatNaira(amount)} listed.`, 'info');
}

export function withdraw(): void {
  const amount = readAmount(walletDemo.get().withdrawal);
  if (!amount) return;
  // The real balance caps a sample withdrawal but is only read. With a balance of 500, "500" is
  // listed and "501" is refused with its text kept.
  if (toKobo(amount) > toKobo(wallet.get().balance)) {
    announce('Insufficient balance for withdrawal.', 'error');
    return;
  }
  // Negated because the list marks a debit by its sign.
  record(`Withdrawal to ${BANK}`, -amount);
  walletDemo.set({ withdrawal: '' });
  announce(`${NO_MONEY_MOVES} Sample withdrawal of ${formatNaira(amount)} listed.`, 'info');
}
