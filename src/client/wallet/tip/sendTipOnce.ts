import type { TipTarget } from '#/services/state/tip.ts';
import { forgetUnconfirmedPayment, getUnconfirmedPayment, payOnce } from '#/services/state/unconfirmedPayments.ts';
import { walletService } from '#/services/walletService.ts';
import { KEY_ALREADY_USED } from '#/shared/transferErrors.ts';
import type { TipResult } from '#/shared/wire/wallet.ts';

interface TipOrder {
  /** Naira. */
  amount: number;
  note: string;
  /** Used unless an earlier tip to the same target is unconfirmed. */
  newReference: string;
  pin?: string;
}

export interface SentTip {
  result: TipResult;
  /** An earlier attempt had gone through. `result` is its receipt, and nothing more was charged. */
  isEarlierTip: boolean;
  /** The user has already been told about this tip. */
  wasReported: boolean;
}

/** The reference belongs to a tip whose amount is no longer known, so there is no receipt to show. */
export class EarlierTipCharged extends Error {}

export const tipSubject = ({ creator, commentId }: TipTarget): string => `tip:${creator.id}:${commentId ?? ''}`;

const isReferenceTaken = (error: unknown): boolean => error instanceof Error && error.message === KEY_ALREADY_USED;

/** The ledger references of the tips reported so far. A sheet reopened during a slow send gets the same receipt again. */
const reported = new Set<string>();

/** Sends a tip so that retrying after a lost response charges once, even if the amount was edited in between. */
export async function sendTipOnce(target: TipTarget, { amount, note, newReference, pin }: TipOrder): Promise<SentTip> {
  const subject = tipSubject(target);
  const { reference, amounts: earlierAmounts } = getUnconfirmedPayment(subject) ?? { reference: newReference, amounts: [] };
  const send = (amountNaira: number) =>
    payOnce({ subject, amount: amountNaira, newReference: reference }, (clientReference) =>
      walletService.sendTip({
        creatorId: target.creator.id,
        commentId: target.commentId,
        amountNaira,
        narration: note,
        clientReference,
        pin,
      }),
    );

  // Once the reference is known to be taken, no send can move money: the amount that was charged replays its receipt.
  for (const candidate of new Set([amount, ...earlierAmounts])) {
    try {
      const result = await send(candidate);
      const wasReported = reported.has(result.reference);
      reported.add(result.reference);
      return { result, isEarlierTip: wasReported || candidate !== amount, wasReported };
    } catch (error) {
      if (!isReferenceTaken(error)) throw error;
    }
  }
  forgetUnconfirmedPayment(subject);
  throw new EarlierTipCharged('Your earlier tip has already gone through. Check your wallet before sending another.');
}
