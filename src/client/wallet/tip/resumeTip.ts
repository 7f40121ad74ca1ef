import { currentUserId } from '#/services/accountScope.ts';
import { storedJson } from '#/services/lib/index.ts';
import { type TipTarget, tip } from '#/services/state/tip.ts';
import { TIP_TO_RESUME } from '../fundingReturn.ts';

interface KeptTip {
  userId: string;
  target: TipTarget;
}

const isKeptTip = (value: unknown): value is KeptTip | null => value instanceof Object && 'target' in value;
const kept = storedJson<KeptTip | null>(TIP_TO_RESUME, isKeptTip, null, 'session');

/** Call before leaving for the payment page. */
export const keepTip = (target: TipTarget): boolean => kept.write({ userId: currentUserId(), target });

export const forgetTip = kept.remove;

/** Reopens the tip for which the user has just added money. */
export function resumeTip(): void {
  const { userId, target } = kept.read() ?? {};
  forgetTip();
  if (target && userId === currentUserId()) tip.set({ tipTarget: target });
}
