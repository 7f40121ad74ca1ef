import type { FeedPost } from './records.ts';

type Given = Pick<FeedPost, 'id' | 'creator' | 'caption' | 'mediaUrls' | 'mediaType' | 'category' | 'location'> & Partial<FeedPost>;

/** Builds a local post with zero counts. */
export const blankPost = (given: Given): FeedPost => ({
  timestamp: 'Just now',
  likes: 0,
  likedBy: [],
  isLikedByMe: false,
  commentsCount: 0,
  shares: 0,
  viewsCount: 0,
  repostsCount: 0,
  tippedAmount: 0,
  isVideo: given.mediaType === 'video',
  allowSoundReuse: false,
  isEcommerce: false,
  isRepost: false,
  isQuote: false,
  ...given,
});
