import { onAccountChange } from '../accountScope.ts';
import { createStore, truncate } from '../lib/index.ts';
import type { CreatorProfile, FeedPost } from '../records.ts';
import { openTab } from './navigation.ts';

/** The post or reel that the Promote screen preselects. */
export interface QuickPromoteItem {
  type: 'post' | 'reel' | 'product';
  id: string;
  title: string;
  creatorName: string;
  creatorUsername?: string;
  creatorAvatar?: string;
  isVerified?: boolean;
  /** A picture, or a video without a poster. May be empty. */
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

/** Users can promote other users' posts, so the item includes the author. */
const authorOf = (creator: CreatorProfile) => ({
  creatorName: creator.name || 'Kelumi Creator',
  creatorUsername: creator.username,
  creatorAvatar: creator.avatar,
  isVerified: creator.isVerified,
});

function titleFrom(caption?: string | null): string {
  const text = caption || '';
  return text.length > TITLE_LENGTH ? `${truncate(text, TITLE_LENGTH).trimEnd()}…` : text;
}

export const promotePost = ({ id, caption, creator, posterUrl, mediaUrls }: FeedPost, suggestedGoal?: string): void =>
  promote({
    ...authorOf(creator),
    type: 'post',
    id,
    title: titleFrom(caption) || 'Visual Post Boost',
    mediaUrl: posterUrl || mediaUrls[0] || '',
    suggestedGoal,
  });
