/*
 * Answers the requests for lists of posts: the signed-in user's own, liked and bookmarked posts,
 * and those of a named creator. Each handler selects just the ids, in list order, and
 * `postListResponse` has them expanded into records whose `form` decides which fields are left
 * out. The user's own lists require a session, while a creator's list is open to visitors and
 * settles visibility before it queries posts.
 */
import type { KelumiDatabase } from '../../../server/db.ts';
import { clampLimit } from '../../../server/values.ts';
import { plainHandle } from '../../../shared/handle.ts';
import type { PostList } from '../../../shared/wire/posts.ts';
import { NO_TEST_ACCOUNT, NOT_BLOCKED } from '../../feedSql.ts';
import { type Call, HttpError } from '../../router.ts';
import { authenticateRequest, requireUser } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { readPostRecords } from './feedPosts.ts';
import type { PostForm } from './postRecord.ts';

/**
 * Contains no block check. `listMyPosts` needs none, and `listCreatorPosts` has the creator
 * checked by `findCreator` first, so a new caller must do likewise.
 */
const BY_AUTHOR_SQL = `SELECT p.id FROM posts p CROSS JOIN users u ON u.id = p.author_id
  WHERE p.author_id = ? AND p.status = 'published' AND u.status = 'active' ORDER BY p.created_at DESC, p.id DESC LIMIT ?`;

/** The reader's liked or bookmarked posts, most recently liked or bookmarked first. */
const markedSql = (table: 'post_likes' | 'post_bookmarks') =>
  `SELECT p.id FROM ${table} m CROSS JOIN posts p ON p.id = m.post_id CROSS JOIN users u ON u.id = p.author_id
   WHERE m.user_id = ?1 AND p.status = 'published' AND u.status = 'active' AND ${NOT_BLOCKED}
   ORDER BY m.created_at DESC, m.rowid DESC LIMIT ?2`;

/** Whether the reader `?1` may see the posts of the author `u`. */
export const AUTHOR_VISIBLE = `(u.status = 'active' AND ${NOT_BLOCKED} AND ${NO_TEST_ACCOUNT})`;

/** If the text is both one user's id and another's handle, the id wins. */
const CREATOR_SQL = `SELECT u.id FROM users u
  WHERE (u.id = ?2 OR LOWER(u.username) = ?3) AND ${AUTHOR_VISIBLE} ORDER BY u.id = ?2 DESC LIMIT 1`;

async function postListResponse(call: Call, rows: { id: string }[], form: PostForm, readerId: string): Promise<Response> {
  const posts = await readPostRecords(call, rows, form, { id: readerId, origin: call.origin });
  return successResponse({ count: posts.length, posts } satisfies PostList);
}

/** Builds the handler for one of the signed-in user's own lists. */
const ownList = (form: PostForm, sql: string, defaultLimit: number, maxLimit: number) => async (call: Call) => {
  const { userId } = await requireUser(call, 'Authentication required.');
  // The arguments are bound by position, so any `sql` passed in must take the user first and the
  // limit second.
  const rows = await call.db.list<{ id: string }>(sql, userId, clampLimit(call.url.searchParams.get('limit'), defaultLimit, 1, maxLimit));
  return postListResponse(call, rows, form, userId);
};

export const listMyPosts = ownList('mine', BY_AUTHOR_SQL, 50, 100);
export const listLikedPosts = ownList('liked', markedSql('post_likes'), 100, 200);
export const listBookmarks = ownList('bookmarks', markedSql('post_bookmarks'), 100, 200);

/**
 * Returns an empty string for whatever cannot be an identifier, which the caller turns into a 400.
 * `%20ada` becomes `ada`, while a malformed escape such as `%E0%A4%A` makes the decoder throw.
 */
function readIdentifier(path: string): string {
  try {
    const identifier = decodeURIComponent(path).trim();
    // Checked after decoding, so that `ada%2Fposts` is refused as well.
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
  // An unknown or hidden creator yields an empty list and not a 404, so the reader cannot tell a
  // block from an author without posts.
  return postListResponse(call, creator ? await db.list<{ id: string }>(BY_AUTHOR_SQL, creator.id, limit) : [], 'creator', readerId);
}

/** The author with this id or handle, unless hidden from the reader. */
function findCreator(db: KelumiDatabase, readerId: string, identifier: string): Promise<{ id: string } | null> {
  // The query lowercases only the stored username; `?3` is compared exactly as `plainHandle`
  // returns it.
  return db.first(CREATOR_SQL, readerId, identifier, plainHandle(identifier));
}
