import { storedText } from '#/services/lib/index.ts';

/** The session storage key that is set while the user is on a payment page. */
export const OPEN_PAYMENT = 'kelumi_open_payment';

/** The query keys with which the payment providers send a user back. */
const RETURN_KEYS = ['reference', 'trxref', 'tx_ref', 'transaction_id'];

/** Returns that belong to the subscriptions hub, which needs their `reference`. */
const HUB_KEYS = ['kelumi_subscription', 'creator_interaction'];

/** Whether the user is back from a payment page, be it by its link or by the Back button. */
export function isFundingReturn(): boolean {
  const query = new URLSearchParams(window.location.search);
  if (HUB_KEYS.some((key) => query.has(key))) return false;
  return RETURN_KEYS.some((key) => query.has(key)) || storedText(OPEN_PAYMENT, 'session').read() !== '';
}

export const FUNDING_RETURN_KEYS = [...RETURN_KEYS, 'status'];
