/*
 * Answers how often a reel is bookmarked and whether the reader is among those who did so. Guests
 * may ask too, with an empty reader id. The schema step must come before the query, which reads
 * `post_bookmarks`.
 */
import { notBlockedSql } from '../../../server/data/blocks.ts';
import { ensureReelSchema } from '../../../server/legacySchema.ts';
import type { ReelBookmarks } from '../../../shared/wire/posts.ts';
import { type Call, HttpError } from '../../router.ts';
import { authenticateRequest } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { BOOKMARK_COLUMNS } from './reelRecord.ts';

export async function reelBookmarks({ request, env, db, params }: Call): Promise<Response> {
  const readerId = (await authenticateRequest(request, env, db))?.userId ?? '';
  await ensureReelSchema(db.db);
  const reel = await db.first<{ bookmarks: number; is_bookmarked: number }>(
    `SELECT ${BOOKMARK_COLUMNS} FROM posts p WHERE p.id = ?2 AND p.status = 'published' AND p.surface = 'reel'
       AND ${notBlockedSql('?1', 'p.author_id')}`,
    readerId,
    params.id ?? '',
  );
  // An unknown id, an unpublished post, a post that is no reel and a blocked author all give the
  // same answer.
  if (!reel) throw new HttpError(404, 'NOT_FOUND', 'Reel not found.');
  return successResponse({ bookmarkCount: reel.bookmarks, isBookmarkedByMe: reel.is_bookmarked === 1 } satisfies ReelBookmarks);
}
