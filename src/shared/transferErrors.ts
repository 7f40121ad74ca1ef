// The codes of these refusals cover other cases too, so the client recognises them by their message.

/** The ledger holds another transfer under this key. */
export const KEY_ALREADY_USED = 'Idempotency key was already used for a different transfer.';

/** The database failed in the middle of the transfer, so the money may have moved. */
export const TRANSFER_OUTCOME_UNKNOWN = 'Atomic wallet transfer failed. Check wallet history before retrying.';

/** This wrong PIN was one too many. */
export const PIN_NOW_LOCKED = 'Too many failed attempts. Wallet PIN locked for 15 minutes.';
