import type { FeedPost } from './records.ts';

type PostFields = Pick<FeedPost, 'id' | 'creator' | 'caption' | 'mediaUrls' | 'mediaType' | 'category' | 'location'> & Partial<FeedPost>;

/** Builds a local post with zero counts. */
export const blankPost = (fields: PostFields): FeedPost => ({
  timestamp: 'Just now',
  likes: 0,
  likedBy: [],
  isLikedByMe: false,
  commentsCount: 0,
  shares: 0,
  viewsCount: 0,
  repostsCount: 0,
  tippedAmount: 0,
  isVideo: fields.mediaType === 'video',
  allowSoundReuse: false,
  isEcommerce: false,
  isRepost: false,
  isQuote: false,
  ...fields,
});

/** Reposts and quotes exist only on this device, so the API does not know their ids. */
export const isLocalPost = (postId: string): boolean => /^(repost|quote)_/.test(postId);
