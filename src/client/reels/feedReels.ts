// Which reels the feed shows.
import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import type { ReelItem } from '#/services/records.ts';
import { REEL_TOPICS } from '#/shared/wire/posts.ts';
import type { ReactionReelRecord } from './reaction/reactionRecord.ts';

export const FOR_YOU = 'For You';
/**
 * The first topic stays in front; the two entries that are not topics come between it and the
 * rest.
 */
export const REEL_CATEGORIES = [REEL_TOPICS[0], 'Following', FOR_YOU, ...REEL_TOPICS.slice(1)];

export const isReaction = (reel: ReelItem): reel is ReactionReelRecord => 'reactionOverlay' in reel;

/** "Following" shows every reel while none of them is by a followed creator. */
export function inCategory(reels: ReelItem[], category: string, isFollowing: (key: string) => boolean): ReelItem[] {
  if (category === FOR_YOU) return reels;
  if (category === 'Following') {
    const followed = reels.filter((reel) => isFollowing(relationshipTarget(reel.creator)));
    return followed.length > 0 ? followed : reels;
  }
  // `String` keeps a missing category from throwing here: it is compared as the word "undefined".
  const matches = (name: string) => String(name).toLowerCase() === category.toLowerCase();
  // A reel with an empty `categories` list is judged by its single `category` instead, so it can
  // still match.
  return reels.filter((reel) => (reel.categories.length > 0 ? reel.categories : [reel.category]).some(matches));
}
