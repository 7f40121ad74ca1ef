/** The query keys with which the payment providers send a user back. */
const RETURN_KEYS = ['reference', 'trxref', 'tx_ref', 'transaction_id'];

/** Returns that belong to the subscriptions hub, which needs their `reference`. */
const HUB_KEYS = ['kelumi_subscription', 'creator_interaction'];

export function isFundingReturn(): boolean {
  const query = new URLSearchParams(window.location.search);
  return RETURN_KEYS.some((key) => query.has(key)) && !HUB_KEYS.some((key) => query.has(key));
}

export const FUNDING_RETURN_KEYS = [...RETURN_KEYS, 'status'];
