// Separate from tip.ts, which is on the first screen, because it needs the demo creators.
import { tipFee } from '../../shared/tipFee.ts';
import { CREATORS } from '../demo/creators.ts';
import { updatePost } from './posts.ts';
import { type TipTarget, tip } from './tip.ts';
import { spend } from './wallet.ts';

/** Call after the server has accepted a tip of `amount` naira. */
export function tipSucceeded(amount: number, { creator, post }: TipTarget): void {
  spend(amount);
  if (post) updatePost(post.id, ({ tippedAmount }) => ({ tippedAmount: tippedAmount + amount }));
  const demo = CREATORS[creator.id];
  if (demo) demo.totalTipped += amount - tipFee(amount);
  const celebration = { amount, creatorName: demo?.name ?? creator.name };
  // The sheet may have been closed while the tip was in flight.
  tip.set(({ tipTarget }) => (tipTarget ? { pendingCelebration: celebration } : { celebration }));
}
