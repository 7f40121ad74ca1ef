import { onAccountChange } from '../accountScope.ts';
import { createStore } from '../lib/index.ts';
import type { FeedPost, ReelItem } from '../records.ts';
import { openTab } from './navigation.ts';

/** The post or reel that the Promote screen preselects. */
export interface QuickPromoteItem {
  type: 'post' | 'reel';
  id: string;
  title: string;
  creatorName: string;
  mediaUrl: string;
  suggestedGoal?: string;
}

export const promotion = createStore<{ quickPromoteItem: QuickPromoteItem | null }>({ quickPromoteItem: null });

onAccountChange(promotion.reset);

const TITLE_LENGTH = 40;

function promote(item: QuickPromoteItem): void {
  promotion.set({ quickPromoteItem: item });
  openTab('ads');
}

export const promotePost = ({ id, caption, creator, mediaUrls }: FeedPost, suggestedGoal?: string): void =>
  promote({
    type: 'post',
    id,
    title: caption?.slice(0, TITLE_LENGTH) || 'Visual Post Boost',
    creatorName: creator?.name || 'Kelumi Creator',
    mediaUrl: mediaUrls?.[0] ?? '',
    suggestedGoal,
  });

export const promoteReel = ({ id, caption, creator, posterUrl }: ReelItem): void =>
  promote({
    type: 'reel',
    id,
    title: caption?.slice(0, TITLE_LENGTH) || 'Video Reel Boost',
    creatorName: creator?.name || 'Kelumi Creator',
    mediaUrl: posterUrl ?? '',
  });

export const closeQuickPromote = (): void => promotion.set({ quickPromoteItem: null });
