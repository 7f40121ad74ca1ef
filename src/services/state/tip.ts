import { onAccountChange } from '../accountScope.ts';
import { createStore } from '../lib/index.ts';
import type { CreatorProfile } from '../records.ts';
import type { OpenedPost } from './overlays.ts';

export interface TipTarget {
  creator: CreatorProfile;
  post?: OpenedPost | null;
  /** The tip goes to the author of this comment. */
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

export const closeTip = (): void =>
  tip.set(({ pendingCelebration, celebration }) => ({
    tipTarget: null,
    celebration: pendingCelebration ?? celebration,
    pendingCelebration: null,
  }));

export const endCelebration = (): void => tip.set({ celebration: null });
