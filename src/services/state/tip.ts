import { currentUserId, onAccountChange, useCurrentUserId } from '../accountScope.ts';
import { createStore, notify } from '../lib/index.ts';
import type { CreatorProfile } from '../records.ts';
import { requireAccount } from './onboarding.ts';
import type { OpenedPost } from './overlays.ts';

export interface TipTarget {
  creator: CreatorProfile;
  post?: OpenedPost | null;
  /** The tip goes to the author of this comment. */
  commentId?: string;
  /** What the sheet starts with, in naira. */
  amount?: number;
  note?: string;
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

/** Opens the tip sheet. */
export function openTip(creator: CreatorProfile, post: OpenedPost | null = null, commentId?: string): void {
  if (!requireAccount('Sign in to send tips.')) return;
  if (creator.id === currentUserId()) notify('You cannot tip yourself.', 'error');
  else tip.set({ tipTarget: { creator, post, commentId } });
}

/** False for the user's own content, which shows no tip button. */
export const useCanTip = (creatorId: string): boolean => useCurrentUserId() !== creatorId;

export const closeTip = (): void =>
  tip.set(({ pendingCelebration, celebration }) => ({
    tipTarget: null,
    celebration: pendingCelebration ?? celebration,
    pendingCelebration: null,
  }));

export const endCelebration = (): void => tip.set({ celebration: null });
