// Every refused transfer has the code TRANSFER_FAILED, so the client tells these two apart by their message.

/** The ledger holds another transfer under this key. */
export const KEY_ALREADY_USED = 'Idempotency key was already used for a different transfer.';

/** The database failed in the middle of the transfer, so the money may have moved. */
export const TRANSFER_OUTCOME_UNKNOWN = 'Atomic wallet transfer failed. Check wallet history before retrying.';
