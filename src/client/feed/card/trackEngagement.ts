/*
 * Builds a retention event from a post and sends it without waiting, so callers get no result and
 * need no error handling.
 */
import { currentUserId } from '#/services/accountScope.ts';
import type { FeedPost } from '#/services/records.ts';
import { type RetentionEvent, retentionTracker } from '#/services/retentionTracker.ts';
import { originalId } from '#/services/state/posts.ts';

export type EngagedPost = Pick<FeedPost, 'id' | 'repostOf' | 'creator' | 'category'>;

/** Sends a retention event for a signed-in user. Best effort: failures are ignored. */
export function trackEngagement(post: EngagedPost, event: RetentionEvent['event'], more?: Partial<RetentionEvent>): void {
  if (!currentUserId()) return;
  // `more` is spread last, so a caller can replace a default: `{ creatorId: undefined }` clears
  // the creator.
  const report = { event, entityId: originalId(post), creatorId: post.creator.id, category: post.category, ...more };
  retentionTracker.event(report).catch(() => undefined);
}
