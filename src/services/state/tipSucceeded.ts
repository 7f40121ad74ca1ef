// Separate from tip.ts, which is on the first screen, because it needs the demo creators.
import { tipFee } from '../../shared/tipFee.ts';
import type { TipResult } from '../../shared/wire/wallet.ts';
import { CREATORS } from '../demo/creators.ts';
import { updatePost } from './posts.ts';
import { type TipTarget, tip } from './tip.ts';
import { adoptBalance } from './wallet.ts';

/** Call with the server's receipt for a tip. */
export function tipSucceeded(
  { grossAmountNaira: amount, newAvailableNaira }: Pick<TipResult, 'grossAmountNaira' | 'newAvailableNaira'>,
  { creator, post }: TipTarget,
): void {
  adoptBalance(newAvailableNaira);
  if (post) updatePost(post.id, ({ tippedAmount }) => ({ tippedAmount: tippedAmount + amount }));
  const demo = CREATORS[creator.id];
  if (demo) demo.totalTipped += amount - tipFee(amount);
  const celebration = { amount, creatorName: demo?.name ?? creator.name };
  // The sheet may have been closed while the tip was in flight.
  tip.set(({ tipTarget }) => (tipTarget ? { pendingCelebration: celebration } : { celebration }));
}
