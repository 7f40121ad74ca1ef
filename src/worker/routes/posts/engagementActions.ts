/*
 * Turns each engagement action into SQL statements without running the writes itself. A function
 * validates the body, does any lookups it needs and returns an `ActionWrites`, whose statements
 * are meant to run in order as one batch. Order matters because counters and notifications depend
 * on SQLite's `changes()`, the row count of the statement just before them. A repeated request
 * therefore changes no row and sets off nothing further.
 */
import type { PreparedStatement } from '../../../server/bindings.ts';
import { notBlockedSql } from '../../../server/data/blocks.ts';
import { ensurePostLikesSchema } from '../../../server/legacySchema.ts';
import { asText } from '../../../server/values.ts';
import { HttpError } from '../../router.ts';
import { likeNotification, notificationFor } from './engagementNotifications.ts';
import type { MemberAction } from './engagementPost.ts';
import type { ActionWrites } from './engagementSummary.ts';

const invalidPayload = (message: string) => new HttpError(400, 'INVALID_PAYLOAD', message);

/**
 * Accepts only real booleans, so a missing flag or the string "true" is an error and is not read
 * as a choice.
 */
function flag({ body }: MemberAction, name: string): boolean {
  const value = body[name];
  if (typeof value !== 'boolean') throw invalidPayload(`A ${name} boolean is required.`);
  return value;
}

/** Inserts or deletes one row, idempotently. */
function setRow({ db, now }: MemberAction, table: string, key: Record<string, string>, wanted: boolean): PreparedStatement {
  // Table and column names go into the SQL text, so they must come from constants in the code and
  // not from a request. The values are bound, in the same order as the names.
  const names = Object.keys(key);
  const values = Object.values(key);
  if (!wanted) return db.db.prepare(`DELETE FROM ${table} WHERE ${names.map((name) => `${name} = ?`).join(' AND ')}`).bind(...values);
  // Ignoring conflicts needs a unique key on the table. A repeated insert then reports 0 changes,
  // just as deleting an absent row does.
  return db.db
    .prepare(`INSERT INTO ${table} (${names.join(', ')}, created_at) VALUES (${names.map(() => '?').join(', ')}, ?) ON CONFLICT DO NOTHING`)
    .bind(...values, now);
}

/** Adjusts a post counter by the number of rows that the previous statement of the batch changed. */
export function adjustCounter(
  { db, post, now }: Pick<MemberAction, 'db' | 'post' | 'now'>,
  column: string,
  direction: 1 | -1 = 1,
): PreparedStatement {
  // With 3 likes, an added row gives 3 + 1 * 1 = 4 and a removed one 3 - 1 * 1 = 2, while MAX
  // stops at 0. The final condition also hands the result on: if nothing changed, this update
  // touches no row either, so a notification placed after it sees 0 changes and is not written.
  return db.db
    .prepare(`UPDATE posts SET ${column} = MAX(0, COALESCE(${column}, 0) + ? * changes()), updated_at = ? WHERE id = ? AND changes() > 0`)
    .bind(direction, now, post.id);
}

/** Counts each signed-in user once, and each guest once per view session. */
export function viewPost(action: Omit<MemberAction, 'userId'> & { userId: string | null }): ActionWrites {
  const { db, post, userId, body, now } = action;
  const session = asText(body.viewSessionId).trim().slice(0, 100);
  if (!userId && !session) throw invalidPayload('A view session is required.');
  // The prefixes keep the two kinds of viewer apart, so a guest whose session equals a user's id
  // does not take up that user's view.
  const view = db.db
    .prepare('INSERT INTO post_views (post_id, user_id, viewer_key, created_at) VALUES (?, ?, ?, ?) ON CONFLICT DO NOTHING')
    .bind(post.id, userId, userId ? `user:${userId}` : `guest:${session}`, now);
  return { statements: [view, adjustCounter(action, 'views_count')], waitForDisk: false };
}

export async function likePost(action: MemberAction): Promise<ActionWrites> {
  const { db, post, userId } = action;
  const liked = flag(action, 'liked');
  // The extra `viewer_key` is needed only when inserting, and only if the schema check reports it.
  // A delete finds the row by post and user alone, so it skips the check.
  const key = { post_id: post.id, user_id: userId, ...(liked && (await ensurePostLikesSchema(db.db)) && { viewer_key: `user:${userId}` }) };
  const notification = liked ? await likeNotification(action) : [];
  // The counter must directly follow the row change, and the notification must follow the counter,
  // which passes the change count along.
  return { statements: [setRow(action, 'post_likes', key, liked), adjustCounter(action, 'likes_count', liked ? 1 : -1), ...notification] };
}

export async function likeComment(action: MemberAction): Promise<ActionWrites> {
  const { userId, body } = action;
  const commentId = asText(body.commentId).trim();
  if (!commentId) throw invalidPayload('A comment ID is required.');
  const liked = flag(action, 'liked');
  // The lookup is limited to this post, so a comment id from elsewhere gives the same 404 as one
  // that does not exist.
  const authorId = await commentAuthor(action, commentId);
  if (!authorId) throw new HttpError(404, 'COMMENT_NOT_FOUND', 'Comment not found.');
  const notification = liked
    ? await notificationFor(
        action,
        { recipientId: authorId, type: 'like', targetType: 'comment', targetId: commentId },
        (actor) => `${actor} liked your comment.`,
      )
    : [];
  // No counter sits between the two statements, so the notification reads the change count of the
  // like itself.
  return { statements: [setRow(action, 'post_comment_likes', { comment_id: commentId, user_id: userId }, liked), ...notification] };
}

/** The comment's author id, if the comment is published, belongs to this post and is not hidden from the user by a block. */
export async function commentAuthor({ db, post, userId }: MemberAction, commentId: string): Promise<string | undefined> {
  // The parameters are numbered because the user's id is bound first but appears last in the text,
  // inside the block condition.
  const comment = await db.first<{ author_id: string }>(
    `SELECT author_id FROM post_comments
     WHERE id = ?2 AND post_id = ?3 AND status = 'published' AND ${notBlockedSql('?1', 'author_id')}`,
    userId,
    commentId,
    post.id,
  );
  return comment?.author_id;
}

export function bookmarkPost(action: MemberAction): ActionWrites {
  const { post, userId } = action;
  // The statement stands alone: unlike a like, a bookmark adjusts no counter column and notifies
  // nobody.
  return { statements: [setRow(action, 'post_bookmarks', { post_id: post.id, user_id: userId }, flag(action, 'bookmarked'))] };
}

export function saveSound(action: MemberAction): ActionWrites {
  const { post, userId } = action;
  const saved = flag(action, 'saved');
  // Applies to removing a saved sound as well as to saving one.
  if (post.post_type !== 'reel' || post.media_type !== 'video')
    throw new HttpError(400, 'INVALID_SOUND', 'Only published Reel audio can be saved as a sound.');
  return { statements: [setRow(action, 'user_saved_sounds', { user_id: userId, post_id: post.id }, saved)] };
}

/** Unlike views and likes, repeated shares by one user all count. */
export function sharePost({ db, post, now }: MemberAction): ActionWrites {
  const sql = 'UPDATE posts SET shares_count = COALESCE(shares_count, 0) + 1, updated_at = ? WHERE id = ?';
  return { statements: [db.db.prepare(sql).bind(now, post.id)] };
}
