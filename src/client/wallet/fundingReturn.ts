import { storedText } from '#/services/lib/index.ts';

/** The session storage key of a tip that waits for more money. */
export const TIP_TO_RESUME = 'kelumi_tip_to_resume';

/** The query keys with which the payment providers send a user back. */
const RETURN_KEYS = ['reference', 'trxref', 'tx_ref', 'transaction_id'];

/** Returns that belong to the subscriptions hub, which needs their `reference`. */
const HUB_KEYS = ['kelumi_subscription', 'creator_interaction'];

/** Whether the user is back from a payment page, be it by its link or by the Back button. */
export function isFundingReturn(): boolean {
  const query = new URLSearchParams(window.location.search);
  if (HUB_KEYS.some((key) => query.has(key))) return false;
  return RETURN_KEYS.some((key) => query.has(key)) || storedText(TIP_TO_RESUME, 'session').read() !== '';
}

export const FUNDING_RETURN_KEYS = [...RETURN_KEYS, 'status'];
