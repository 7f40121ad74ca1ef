import type { KelumiDatabase } from '../../../server/db.ts';
import { clampLimit } from '../../../server/values.ts';
import type { PostList } from '../../../shared/wire/posts.ts';
import { NO_TEST_ACCOUNT, NOT_BLOCKED } from '../../feedSql.ts';
import { requestOrigin } from '../../origin.ts';
import { type Call, HttpError } from '../../router.ts';
import { authenticateRequest, requireUser } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { readPostRecords } from './feedPosts.ts';
import type { PostForm } from './postRecord.ts';

const BY_AUTHOR_SQL = `SELECT p.id FROM posts p CROSS JOIN users u ON u.id = p.author_id
  WHERE p.author_id = ? AND p.status = 'published' AND u.status = 'active' ORDER BY p.created_at DESC, p.id DESC LIMIT ?`;

/** Posts that the reader marked, the newest mark first. */
const markedSql = (table: 'post_likes' | 'post_bookmarks') =>
  `SELECT p.id FROM ${table} m CROSS JOIN posts p ON p.id = m.post_id CROSS JOIN users u ON u.id = p.author_id
   WHERE m.user_id = ? AND p.status = 'published' AND u.status = 'active' ORDER BY m.created_at DESC, m.rowid DESC LIMIT ?`;

/** Whether the reader `?1` may look up what the author `u` posted. Without the "+" the planner goes through all active users. */
export const AUTHOR_SHOWN = `(+u.status = 'active' AND ${NOT_BLOCKED} AND ${NO_TEST_ACCOUNT})`;

/** An id wins over a handle of the same text. */
const CREATOR_SQL = `SELECT u.id FROM users u
  WHERE (u.id = ?2 OR LOWER(u.username) = ?3) AND ${AUTHOR_SHOWN} ORDER BY u.id = ?2 DESC LIMIT 1`;

async function answerPosts({ request, env, db }: Call, rows: { id: string }[], form: PostForm, readerId: string): Promise<Response> {
  const posts = await readPostRecords(db, rows, form, { id: readerId, origin: requestOrigin(request, env) });
  return successResponse({ count: posts.length, posts } satisfies PostList);
}

/** A list of the signed-in reader's own. */
const ownList = (form: PostForm, sql: string, usual: number, most: number) => async (call: Call) => {
  const { userId } = await requireUser(call, 'Authentication required.');
  const rows = await call.db.list<{ id: string }>(sql, userId, clampLimit(call.url.searchParams.get('limit'), usual, 1, most));
  return answerPosts(call, rows, form, userId);
};

export const listMyPosts = ownList('mine', BY_AUTHOR_SQL, 50, 100);
export const listLikedPosts = ownList('liked', markedSql('post_likes'), 100, 200);
export const listBookmarks = ownList('bookmarks', markedSql('post_bookmarks'), 100, 200);

function readIdentifier(path: string): string {
  try {
    const identifier = decodeURIComponent(path).trim();
    return identifier.includes('/') ? '' : identifier;
  } catch {
    return '';
  }
}

export async function listCreatorPosts(call: Call): Promise<Response> {
  const { request, url, env, db } = call;
  const identifier = readIdentifier(url.pathname.slice('/api/posts/creator/'.length));
  if (!identifier) throw new HttpError(400, 'INVALID_CREATOR', 'Invalid creator identifier.');
  const readerId = (await authenticateRequest(request, env, db))?.userId ?? '';
  const creator = await findCreator(db, readerId, identifier);
  const limit = clampLimit(url.searchParams.get('limit'), 50, 1, 100);
  return answerPosts(call, creator ? await db.list<{ id: string }>(BY_AUTHOR_SQL, creator.id, limit) : [], 'creator', readerId);
}

/** The author with this id or handle, unless hidden from the reader. */
function findCreator(db: KelumiDatabase, readerId: string, identifier: string): Promise<{ id: string } | null> {
  return db.first(CREATOR_SQL, readerId, identifier, identifier.replace(/^@/, '').toLowerCase());
}
