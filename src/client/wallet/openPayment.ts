import { currentUserId } from '#/services/accountScope.ts';
import { storedJson } from '#/services/lib/index.ts';
import { type TipTarget, tip } from '#/services/state/tip.ts';
import { OPEN_PAYMENT } from './fundingReturn.ts';

interface OpenPayment {
  userId: string;
  /** The tip that needs the money. */
  target?: TipTarget;
}

const isOpenPayment = (value: unknown): value is OpenPayment | null => value instanceof Object && 'userId' in value;
const openPayment = storedJson<OpenPayment | null>(OPEN_PAYMENT, isOpenPayment, null, 'session');

/** Opens the payment page. Every way back, even the Back button, leads to the wallet and to the tip that needs the money. */
export function leaveForPayment(url: string, target?: TipTarget): void {
  openPayment.write({ userId: currentUserId(), target });
  window.location.assign(url);
}

export const forgetPayment = openPayment.remove;

/** Reopens the tip for which the user has just added money. */
export function resumeTip(): void {
  const { userId, target } = openPayment.read() ?? {};
  forgetPayment();
  if (target && userId === currentUserId()) tip.set({ tipTarget: target });
}
