import type { KelumiDatabase } from '../../../server/db.ts';
import { rankReelsForUser } from '../../../server/intelligence.ts';
import { wholeNumber } from '../../../server/values.ts';
import { REELS_CATEGORIES, type ReelsCategory, type ReelsPage } from '../../../shared/wire/posts.ts';
import { buildRankedReelsCursor, parseReelsCursor } from '../../feedCursor.ts';
import { followedSql, newestSql, pendingSql, REEL_CATEGORY_SQL, type WindowRow } from '../../feedSql.ts';
import { requestOrigin } from '../../origin.ts';
import { type Call, HttpError } from '../../router.ts';
import { authenticateRequest } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { ensureReelSchema } from '../reelSchema.ts';
import { readReelRecords } from './reelRecord.ts';

const OF_CATEGORY = { window: REEL_CATEGORY_SQL, pending: pendingSql('reel', '(p.category_primary = ?3 OR p.category_secondary = ?3)') };
const SQL: Record<ReelsCategory, { window: string; pending: string }> = {
  'For You': { window: newestSql('reel'), pending: pendingSql('reel') },
  Following: {
    window: followedSql('reel'),
    pending: pendingSql('reel', 'EXISTS (SELECT 1 FROM follows WHERE follower_id = ?1 AND following_id = p.author_id)'),
  },
  Science: OF_CATEGORY,
  Military: OF_CATEGORY,
  NCB: OF_CATEGORY,
};

function readCategory(asked: string): ReelsCategory {
  const category = REELS_CATEGORIES.find((name) => name === asked);
  if (category) return category;
  const permitted = REELS_CATEGORIES.join(', ');
  throw new HttpError(400, 'INVALID_CATEGORY', `Invalid Reels category '${asked}'. Permitted categories are: ${permitted}`);
}

async function rank(db: KelumiDatabase, readerId: string, reels: WindowRow[]): Promise<WindowRow[]> {
  try {
    return await rankReelsForUser(db.db, readerId, reels);
  } catch (error) {
    console.error('[reels] personalization ranking failed; using chronological fallback', error);
    return reels;
  }
}

export async function reelsFeed({ request, url, env, db }: Call): Promise<Response> {
  const category = readCategory(url.searchParams.get('category') || 'For You');
  const limit = wholeNumber(url.searchParams.get('limit'), 20, 1, 50);
  const cursor = parseReelsCursor(url.searchParams.get('cursor'));
  const readerId = (await authenticateRequest(request, env, db))?.userId ?? '';
  await ensureReelSchema(db);
  if (category === 'Following' && !readerId)
    return successResponse({ category, count: 0, nextCursor: null, reels: [] } satisfies ReelsPage);

  const personal = readerId !== '' && category === 'For You';
  const size = personal ? limit * 3 : limit;
  const named = SQL[category] === OF_CATEGORY ? [category] : [];
  const carried = cursor.pendingIds.length > 0;

  const pending = carried ? await db.list<WindowRow>(SQL[category].pending, readerId, JSON.stringify(cursor.pendingIds), ...named) : [];
  const window =
    pending.length > 0 ? [] : await db.list<WindowRow>(SQL[category].window, readerId, cursor.createdAt, cursor.id ?? '', size, ...named);
  const candidates = pending.length > 0 ? pending : window;
  const ordered = personal ? await rank(db, readerId, candidates) : candidates;

  const ids = ordered.map((reel) => reel.id);
  const left = ids.slice(limit);
  // While carried reels are served the window stays where it was.
  const { created_at: time, id } = window.at(-1) ?? { created_at: cursor.createdAt, id: cursor.id };
  const goesOn = left.length > 0 || window.length === size || carried;
  const nextCursor = goesOn ? buildRankedReelsCursor(time, id, left) : null;

  const reels = await readReelRecords(db, ids.slice(0, limit), readerId, requestOrigin(request, env));
  return successResponse({ category, count: reels.length, nextCursor, reels } satisfies ReelsPage);
}
