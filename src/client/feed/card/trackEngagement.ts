import { currentUserId } from '#/services/accountScope.ts';
import type { FeedPost } from '#/services/records.ts';
import { type RetentionEvent, retentionTracker } from '#/services/retentionTracker.ts';

type EngagedPost = Pick<FeedPost, 'id' | 'creator' | 'category'>;

/** Lets the feed learn from what signed-in people do. Nothing depends on it, so a failure is not worth a word. */
export function trackEngagement(post: EngagedPost, event: RetentionEvent['event'], more?: Partial<RetentionEvent>): void {
  if (!currentUserId()) return;
  const report = { event, entityId: post.id, creatorId: post.creator.id, category: post.category, ...more };
  retentionTracker.event(report).catch(() => undefined);
}
