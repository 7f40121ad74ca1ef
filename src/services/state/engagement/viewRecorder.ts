import type { EngagementSummary } from '#/shared/wire/comments.ts';
import { currentUserId } from '../../accountScope.ts';
import { ApiFailure } from '../../api/readData.ts';
import { isLocalPost } from '../../blankPost.ts';
import { engage, getEngagement } from '../../engage.ts';
import { type RetentionEvent, retentionTracker } from '../../retentionTracker.ts';
import { nudgeToOnboarding, onboarding } from '../onboarding.ts';
import { updatePost } from '../posts.ts';

const VIEWS_BEFORE_NUDGE = 5;

/** Lets the server count a guest once per page load. */
const viewSessionId = `guest-view-${Math.random().toString(36).slice(2)}`;

const reportedIds = new Set<string>();
const countedIds = new Set<string>();
const seenIds = new Set<string>();

/** Returns undefined if the response has no usable view count. */
function viewsIn(summary: EngagementSummary | undefined): number | undefined {
  const views = Number(summary?.viewsCount ?? Number.NaN);
  return Number.isFinite(views) ? views : undefined;
}

/** The displayed count never decreases. */
function showViews(postId: string, views: number | undefined): void {
  if (views) updatePost(postId, ({ viewsCount }) => (views > (viewsCount || 0) ? { viewsCount: views } : {}));
}

/** Runs once per id. A failure allows another attempt. */
function once(done: Set<string>, id: string, run: () => Promise<void>): void {
  if (done.has(id)) return;
  done.add(id);
  run().catch(() => done.delete(id));
}

/** Post ids with a view request in flight. Its response has the latest count, so no refresh is needed. */
const viewsInFlight = new Set<string>();

async function countView(postId: string): Promise<void> {
  viewsInFlight.add(postId);
  const views = await engage(postId, 'view', { viewSessionId })
    .then(viewsIn, (error) => {
      // Only a network failure is retried; the server would reject the same view again.
      if (!(error instanceof ApiFailure)) throw error;
    })
    .finally(() => viewsInFlight.delete(postId));
  if (views === undefined) await refreshViews(postId);
  else showViews(postId, views);
}

/** Counts a view of a post or reel, once per page load. Prompts a guest to sign up at the fifth. */
export function recordView(postId: string, creatorId?: string, category?: string): void {
  if (!postId || isLocalPost(postId)) return;
  const isMember = Boolean(currentUserId());
  if (isMember) once(reportedIds, postId, () => retentionTracker.event({ event: 'feed_view', entityId: postId, creatorId, category }));
  once(countedIds, postId, () => countView(postId));
  if (seenIds.has(postId)) return;
  seenIds.add(postId);
  if (seenIds.size >= VIEWS_BEFORE_NUDGE && !isMember && !onboarding.get().wasNudged) nudgeToOnboarding();
}

export async function refreshViews(postId: string): Promise<void> {
  if (isLocalPost(postId) || viewsInFlight.has(postId)) return;
  try {
    showViews(postId, viewsIn(await getEngagement(postId)));
  } catch {
    // Keep the current count.
  }
}

interface ReelEvent extends Omit<RetentionEvent, 'entityId'> {
  reelId: string;
}

/** Reports an event from the Reels tab. A "reel_view" also counts as a view. */
export function recordReelEvent({ reelId, ...event }: ReelEvent): void {
  if (event.event === 'reel_view') recordView(reelId);
  if (currentUserId()) retentionTracker.event({ ...event, entityId: reelId }).catch(() => {});
}
