// The codes of these refusals cover other cases too, so the client recognises them by their message.

/** The ledger holds another transfer under this key. */
export const KEY_ALREADY_USED = 'Idempotency key was already used for a different transfer.';

/** The database failed in the middle of the transfer, so the money may have moved. */
export const TRANSFER_OUTCOME_UNKNOWN = 'Atomic wallet transfer failed. Check wallet history before retrying.';

/** This wrong PIN was one too many. */
export const PIN_NOW_LOCKED = 'Too many failed attempts. Wallet PIN locked for 15 minutes.';

/** The client also shows this one itself, when the tip sheet opens while the wallet is locked. */
export const TIPS_LOCKED = 'Wallet is temporarily locked due to failed PIN attempts.';

/** Says how long a lock will last, after the sentence that says what is locked. */
export const lockedText = (locked: string, seconds: number): string =>
  `${locked} Try again in ${Math.max(1, Math.ceil(seconds / 60))} minute(s).`;
