// Payments that were sent but have no known outcome. The next attempt reuses their reference, so a lost response cannot
// charge twice. They are kept in session storage, because closing the sheet or reloading is the natural reaction to an error.
import { TRANSFER_OUTCOME_UNKNOWN } from '#/shared/transferErrors.ts';
import { currentUserId } from '../accountScope.ts';
import { ApiFailure } from '../api/readData.ts';
import { createStore, SessionEnded, storedJson, useStore } from '../lib/index.ts';

export interface UnconfirmedPayment {
  reference: string;
  /** Every amount in naira that was sent under the reference, oldest first. At most one of them was charged. */
  amounts: number[];
}

type Payments = Record<string, UnconfirmedPayment | undefined>;

const isPayments = (value: unknown): value is Payments =>
  value instanceof Object && Object.values(value).every((entry) => typeof entry?.reference === 'string' && Array.isArray(entry.amounts));

const stored = storedJson('kelumi_unconfirmed_payments', isPayments, {}, 'session');
const payments = createStore<Payments>(stored.read());
payments.subscribe((state) => stored.write(state));

/** `subject` names what is paid for, such as a tip to one creator. */
const keyOf = (subject: string): string => `${currentUserId()}:${subject}`;

export const getUnconfirmedPayment = (subject: string) => payments.get()[keyOf(subject)];
export const useUnconfirmedPayment = (subject: string) => useStore(payments, (state) => state[keyOf(subject)]);
export const forgetUnconfirmedPayment = (subject: string): void => payments.set({ [keyOf(subject)]: undefined });

/** The server's codes for an unexpected exception, which can follow a committed write. */
const CRASH_CODES = ['SERVER_ERROR', 'INTERNAL_ERROR', 'PIN_SETUP_ERROR', 'RECOVERY_ERROR'];

/** True unless the request was refused: after a network error or a crash, the money may have moved. */
export function isOutcomeUnknown(error: unknown): boolean {
  // Thrown instead of sending the request.
  if (error instanceof SessionEnded) return false;
  return !(error instanceof ApiFailure) || !error.code || CRASH_CODES.includes(error.code) || error.message === TRANSFER_OUTCOME_UNKNOWN;
}

/** Sends a payment under the subject's unconfirmed reference, or under `newReference` if it has none. */
export async function payOnce<Result>(
  { subject, amount, newReference }: { subject: string; amount: number; newReference: string },
  send: (reference: string) => Promise<Result>,
): Promise<Result> {
  const key = keyOf(subject);
  const earlier = payments.get()[key];
  const reference = earlier?.reference ?? newReference;
  // Recorded before sending, because the page may be gone when the response arrives.
  payments.set({ [key]: { reference, amounts: [...new Set([...(earlier?.amounts ?? []), amount])] } });
  try {
    const result = await send(reference);
    payments.set({ [key]: undefined });
    return result;
  } catch (error) {
    // A refusal, such as a wrong PIN, says nothing about an earlier attempt.
    if (!isOutcomeUnknown(error)) payments.set({ [key]: earlier });
    throw error;
  }
}
