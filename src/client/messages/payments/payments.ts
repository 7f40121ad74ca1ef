// Tips and subscriptions inside a local chat are a demonstration: nothing here reaches the server.
import { formatDate, formatNaira } from '#/services/lib/index.ts';

export const PRESET_TIPS = [500, 1000, 2500, 5000, 10000];

/**
 * `as const` keeps the ids as literal types, which lets a tier's id index the icon table in
 * `PaymentSteps.tsx`.
 */
export const TIERS = [
  { id: 'vip', name: 'VIP Fan Tier', price: 2500, perks: ['Subscriber Badge', 'Access to subscriber chat', 'Early reel previews'] },
  {
    id: 'gold',
    name: 'Gold Patron Tier',
    price: 5000,
    perks: ['All VIP Perks', 'Exclusive 3D project source files', 'Priority DMs response'],
  },
  {
    id: 'diamond',
    name: 'Diamond Supporter Tier',
    price: 15000,
    perks: ['All Gold Perks', '1-on-1 monthly video call', 'Name listed in reel credits'],
  },
] as const;
export type Tier = (typeof TIERS)[number];

/**
 * The keys double as names of the first views in `PaymentView`. Going back from the PIN relies on
 * that, so a new kind needs a view of the same name.
 */
export const PAYMENT_KINDS = {
  tip: { badge: '💸', cardTitle: 'Tip Transaction', receiptType: 'Tip Payment' },
  subscription: { badge: '👑', cardTitle: 'Subscription Activated', receiptType: 'Subscription Payment' },
};

export interface Receipt {
  type: string;
  recipient: string;
  /**
   * Formatted text, unlike the number in `Payment`.
   */
  amount: string;
  refId: string;
  date: string;
}

/** A payment that the user is about to confirm, with the texts that report it. */
export interface Payment {
  kind: keyof typeof PAYMENT_KINDS;
  /** In naira. */
  amount: number;
  messageText: string;
  summary: string;
  toast: string;
  /**
   * The part of the receipt that is known before confirmation. `createReceipt` adds the type,
   * reference id and date.
   */
  receipt: Pick<Receipt, 'recipient' | 'amount'>;
}

/**
 * `name` tells the variants apart, so a page cannot be shown without the data it needs.
 */
export type PaymentView =
  | { name: 'tip' | 'subscription' }
  | { name: 'pin'; payment: Payment }
  | { name: 'success'; payment: Payment; receipt: Receipt }
  | { name: 'receipt'; receipt: Receipt };

/**
 * An empty note leaves out the quotation marks. The amount is not checked here; `confirmTip` has
 * already ensured that it is at least 1.
 */
export function tipPayment(recipient: string, amount: number, note: string): Payment {
  const money = formatNaira(amount);
  return {
    kind: 'tip',
    amount,
    messageText: note ? `Tipped ${money} "${note}"` : `Tipped ${money}`,
    summary: `You sent a tip of ${money} to ${recipient}`,
    toast: `Tip of ${money} sent! 🎉`,
    receipt: { recipient, amount: money },
  };
}

export const monthlyPrice = ({ price }: Tier): string => `${formatNaira(price)}/mo`;

/**
 * The receipt names the tier along with the recipient, such as "Ada (VIP Fan Tier)".
 */
export const subscriptionPayment = (recipient: string, tier: Tier): Payment => ({
  kind: 'subscription',
  amount: tier.price,
  messageText: `Subscribed to ${tier.name} (${monthlyPrice(tier)})`,
  summary: `Subscribed to ${tier.name}`,
  toast: `Subscribed to ${tier.name}! 👑`,
  receipt: { recipient: `${recipient} (${tier.name})`, amount: monthlyPrice(tier) },
});

/**
 * The random factor is below 1, so the floored product runs from 0 to 89,998 and the number in the
 * id from 10000 to 99998, five digits throughout. Each call draws a new id and date.
 */
export const createReceipt = ({ kind, receipt }: Payment): Receipt => ({
  ...receipt,
  type: PAYMENT_KINDS[kind].receiptType,
  refId: `TX-KL-${Math.floor(Math.random() * 89_999) + 10_000}`,
  date: formatDate(Date.now()),
});
