import type { EngagementSummary } from '#/shared/wire/comments.ts';
import { currentUserId } from '../../accountScope.ts';
import type { Envelope } from '../../api/envelope.ts';
import { type RetentionEvent, retentionTracker } from '../../retentionTracker.ts';
import { patchPost } from '../homeFeed.ts';
import { nudgeToOnboarding, onboarding } from '../onboarding.ts';
import { getEngagement, postEngagement } from './engagementCalls.ts';
import { isLocalPost } from './localPosts.ts';

const VIEWS_BEFORE_NUDGE = 5;

/** Lets the server count a guest once for each life of the page. */
const viewSessionId = `guest-view-${Math.random().toString(36).slice(2)}`;

const reportedIds = new Set<string>();
const countedIds = new Set<string>();
const seenIds = new Set<string>();

/** The views in an answer, or undefined when it does not tell them. */
function viewsIn({ success, data }: Envelope<EngagementSummary>): number | undefined {
  const views = Number(data?.viewsCount ?? Number.NaN);
  return success && Number.isFinite(views) ? views : undefined;
}

/** A count that was shown never goes down. */
function showViews(postId: string, views: number | undefined): void {
  if (views) patchPost(postId, ({ viewsCount }) => (views > (viewsCount || 0) ? { viewsCount: views } : {}));
}

/** Runs once for each id, and once more after a failure. */
function once(done: Set<string>, id: string, run: () => Promise<void>): void {
  if (done.has(id)) return;
  done.add(id);
  run().catch(() => done.delete(id));
}

/** Views on their way to the server, which answers with the newest count. */
const underWay = new Set<string>();

async function countView(postId: string): Promise<void> {
  underWay.add(postId);
  const answer = postEngagement(postId, { action: 'view', viewSessionId }).finally(() => underWay.delete(postId));
  const views = viewsIn(await answer);
  if (views === undefined) await refreshViews(postId);
  else showViews(postId, views);
}

/** Somebody saw a post or a reel. */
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
  if (isLocalPost(postId) || underWay.has(postId)) return;
  try {
    showViews(postId, viewsIn(await getEngagement(postId)));
  } catch {
    // The count on screen is good enough.
  }
}

interface ReelEvent extends Omit<RetentionEvent, 'entityId'> {
  reelId: string;
}

/** What happened to a reel on the Reels tab. */
export function recordReelEvent({ reelId, ...event }: ReelEvent): void {
  if (event.event === 'reel_view') recordView(reelId);
  if (currentUserId()) retentionTracker.event({ ...event, entityId: reelId }).catch(() => {});
}
