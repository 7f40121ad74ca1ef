import { onAccountChange } from '../accountScope.ts';
import { CREATORS } from '../demo/creators.ts';
import { createStore } from '../lib/index.ts';
import type { CreatorProfile } from '../records.ts';
import { patchPost } from './homeFeed.ts';
import type { OpenedPost } from './overlays.ts';
import { spend } from './wallet.ts';

export interface TipTarget {
  creator: CreatorProfile;
  post?: OpenedPost | null;
  /** The tip goes to the writer of this comment. */
  commentId?: string;
}

export interface Celebration {
  /** Naira. */
  amount: number;
  creatorName: string;
}

interface TipState {
  tipTarget: TipTarget | null;
  /** Shown once the tip sheet has closed. */
  pendingCelebration: Celebration | null;
  celebration: Celebration | null;
}

export const tip = createStore<TipState>({ tipTarget: null, pendingCelebration: null, celebration: null });

onAccountChange(tip.reset);

export const openTip = (creator: CreatorProfile, post: OpenedPost | null = null, commentId?: string): void =>
  tip.set({ tipTarget: { creator, post, commentId } });

/** The server has taken the tip. */
export function tipSucceeded(amount: number, creatorId: string, postId?: string | null): void {
  spend(amount);
  if (postId) patchPost(postId, ({ tippedAmount }) => ({ tippedAmount: tippedAmount + amount }));
  const demo = CREATORS[creatorId];
  if (demo) demo.totalTipped += Math.round(amount * 0.9);
  const creatorName = demo?.name ?? tip.get().tipTarget?.creator.name ?? creatorId;
  tip.set({ pendingCelebration: { amount, creatorName } });
}

export const closeTip = (): void =>
  tip.set(({ pendingCelebration, celebration }) => ({
    tipTarget: null,
    celebration: pendingCelebration ?? celebration,
    pendingCelebration: null,
  }));

export const endCelebration = (): void => tip.set({ celebration: null });
