/*
 * Serves one page of reels with a cursor for the next. The category selects a pair of readers: one
 * re-reads the reels that the cursor still carries, the other reads a new window after its
 * position. Only one of them supplies the candidates, which are ranked for a signed-in reader of
 * "For You", then cut at the limit. The ids beyond the limit travel in the next cursor, so no
 * state is kept on the server between pages.
 */
import type { KelumiDatabase } from '../../../server/db.ts';
import { rankContentForUser } from '../../../server/intelligence.ts';
import { ensureReelSchema } from '../../../server/legacySchema.ts';
import { wholeNumber } from '../../../server/values.ts';
import { REELS_CATEGORIES, type ReelsCategory, type ReelsPage } from '../../../shared/wire/posts.ts';
import { buildRankedReelsCursor, parseReelsCursor } from '../../feedCursor.ts';
import {
  categoryWindow,
  FOLLOWS_AUTHOR,
  followedWindow,
  newestWindow,
  pendingSql,
  type WindowReader,
  type WindowRow,
} from '../../feedSql.ts';
import { type Call, HttpError } from '../../router.ts';
import { authenticateRequest } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { readReelRecords } from './reelRecord.ts';

interface Feed {
  window: WindowReader;
  /** Re-reads the reels that a cursor carries; `values` are bound from `?3` on. */
  pending: { sql: string; values?: string[] };
}

const topicFeed = (topic: string): Feed => ({
  window: categoryWindow(topic),
  pending: { sql: pendingSql('reel', '(p.category_primary = ?3 OR p.category_secondary = ?3)'), values: [topic] },
});

/**
 * The `Record` type makes the compiler demand an entry for a category that is added to
 * `ReelsCategory`.
 */
const FEEDS: Record<ReelsCategory, Feed> = {
  'For You': { window: newestWindow('reel'), pending: { sql: pendingSql('reel') } },
  Following: { window: followedWindow('reel'), pending: { sql: pendingSql('reel', FOLLOWS_AUTHOR) } },
  Science: topicFeed('Science'),
  Military: topicFeed('Military'),
  NCB: topicFeed('NCB'),
};

function readCategory(requested: string): ReelsCategory {
  const category = REELS_CATEGORIES.find((name) => name === requested);
  if (category) return category;
  const permitted = REELS_CATEGORIES.join(', ');
  throw new HttpError(400, 'INVALID_CATEGORY', `Invalid Reels category '${requested}'. Permitted categories are: ${permitted}`);
}

/**
 * Ranking is optional: if it fails, the page is still served in the order in which the reels were
 * read.
 */
async function rank(db: KelumiDatabase, readerId: string, reels: WindowRow[]): Promise<WindowRow[]> {
  try {
    return await rankContentForUser(db.db, readerId, reels);
  } catch (error) {
    console.error('[reels] personalization ranking failed; using chronological fallback', error);
    return reels;
  }
}

export async function reelsFeed(call: Call): Promise<Response> {
  const { request, url, env, db } = call;
  const category = readCategory(url.searchParams.get('category') || 'For You');
  const limit = wholeNumber(url.searchParams.get('limit'), 20, 1, 50);
  const cursor = parseReelsCursor(url.searchParams.get('cursor'));
  const readerId = (await authenticateRequest(request, env, db))?.userId ?? '';
  await ensureReelSchema(db.db);
  if (category === 'Following' && !readerId)
    return successResponse({ category, count: 0, nextCursor: null, reels: [] } satisfies ReelsPage);

  const personal = readerId !== '' && category === 'For You';
  // Ranking needs more candidates than one page shows. With a limit of 20 it gets 60, of which 20
  // are served and 40 go into the cursor.
  const size = personal ? limit * 3 : limit;
  const feed = FEEDS[category];
  const hasPending = cursor.pendingIds.length > 0;

  const { sql, values = [] } = feed.pending;
  // Pending reels are read again because they may have been deleted since the last page.
  const pending = hasPending ? await db.list<WindowRow>(sql, readerId, JSON.stringify(cursor.pendingIds), ...values) : [];
  // If none of the pending reels is left, the page is filled from a new window instead of coming
  // back empty.
  const window = pending.length > 0 ? [] : await feed.window(db, readerId, cursor, size);
  const candidates = pending.length > 0 ? pending : window;
  const ordered = personal ? await rank(db, readerId, candidates) : candidates;

  const ids = ordered.map((reel) => reel.id);
  const remaining = ids.slice(limit);
  // The window is empty while pending reels are served, so the cursor keeps its time and id.
  const { created_at: time, id } = window.at(-1) ?? { created_at: cursor.createdAt, id: cursor.id };
  // A full window may have more behind it. After pending reels the window has not been read yet,
  // so a cursor is needed even when none remain. The last page may therefore be empty.
  const hasMore = remaining.length > 0 || window.length === size || hasPending;
  const nextCursor = hasMore ? buildRankedReelsCursor(time, id, remaining) : null;

  const reels = await readReelRecords(call, ids.slice(0, limit), readerId, call.origin);
  return successResponse({ category, count: reels.length, nextCursor, reels } satisfies ReelsPage);
}
