// Separate from tip.ts, which is on the first screen, because it needs the demo creators.
import { CREATORS } from '../demo/creators.ts';
import { updatePost } from './posts.ts';
import { tip } from './tip.ts';
import { spend } from './wallet.ts';

/** Call after the server has accepted a tip of `amount` naira. */
export function tipSucceeded(amount: number, creatorId: string, postId?: string | null): void {
  spend(amount);
  if (postId) updatePost(postId, ({ tippedAmount }) => ({ tippedAmount: tippedAmount + amount }));
  const demo = CREATORS[creatorId];
  if (demo) demo.totalTipped += Math.round(amount * 0.9);
  const creatorName = demo?.name ?? tip.get().tipTarget?.creator.name ?? creatorId;
  tip.set({ pendingCelebration: { amount, creatorName } });
}
