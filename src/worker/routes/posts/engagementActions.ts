import type { PreparedStatement, Row } from '../../../server/bindings.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import { asText } from '../../../server/values.ts';
import type { RouteEnv } from '../../env.ts';
import { HttpError } from '../../router.ts';
import { likeNotice, noticeOf } from './engagementNotices.ts';
import { type EngagedPost, postNotFound } from './engagementPost.ts';
import { ensurePostLikesSchema } from './engagementSchema.ts';
import type { Deed } from './engagementSummary.ts';

/** One request of a signed-in person to do something with a published post. */
export interface MemberAction {
  db: KelumiDatabase;
  env: RouteEnv;
  origin: string;
  post: EngagedPost;
  userId: string;
  body: Row;
  now: number;
}

export const invalidPayload = (message: string) => new HttpError(400, 'INVALID_PAYLOAD', message);

function flag({ body }: MemberAction, name: string): boolean {
  const value = body[name];
  if (typeof value !== 'boolean') throw invalidPayload(`A ${name} boolean is required.`);
  return value;
}

/** A post is not there for people with whom its author has a block. */
export async function refuseBlocked({ db, userId, post }: MemberAction): Promise<void> {
  if (await db.isBlockedEitherDirection(userId, post.author_id)) throw postNotFound();
}

/** Adds or removes one row; wanting what is there already changes nothing. */
function setRow({ db, now }: MemberAction, table: string, key: Record<string, string>, wanted: boolean): PreparedStatement {
  const names = Object.keys(key);
  const values = Object.values(key);
  if (!wanted) return db.db.prepare(`DELETE FROM ${table} WHERE ${names.map((name) => `${name} = ?`).join(' AND ')}`).bind(...values);
  return db.db
    .prepare(`INSERT INTO ${table} (${names.join(', ')}, created_at) VALUES (${names.map(() => '?').join(', ')}, ?) ON CONFLICT DO NOTHING`)
    .bind(...values, now);
}

/** Moves a counter of the post, up or down, by the rows that the statement before it changed. */
export function moveCounter(
  { db, post, now }: Pick<MemberAction, 'db' | 'post' | 'now'>,
  column: string,
  direction: 1 | -1 = 1,
): PreparedStatement {
  return db.db
    .prepare(`UPDATE posts SET ${column} = MAX(0, COALESCE(${column}, 0) + ? * changes()), updated_at = ? WHERE id = ? AND changes() > 0`)
    .bind(direction, now, post.id);
}

/** Counts each member once for ever and each guest once a session. */
export function viewPost(action: Omit<MemberAction, 'userId'> & { userId: string | null }): Deed {
  const { db, post, userId, body, now } = action;
  const session = asText(body.viewSessionId).trim().slice(0, 100);
  if (!userId && !session) throw invalidPayload('A view session is required.');
  const view = db.db
    .prepare('INSERT INTO post_views (post_id, user_id, viewer_key, created_at) VALUES (?, ?, ?, ?) ON CONFLICT DO NOTHING')
    .bind(post.id, userId, userId ? `user:${userId}` : `guest:${session}`, now);
  return { statements: [view, moveCounter(action, 'views_count')] };
}

export async function likePost(action: MemberAction): Promise<Deed> {
  const { db, post, userId } = action;
  const liked = flag(action, 'liked');
  if (liked) await refuseBlocked(action);
  const key = { post_id: post.id, user_id: userId, ...(liked && (await ensurePostLikesSchema(db)) && { viewer_key: `user:${userId}` }) };
  const notice = liked ? await likeNotice(action) : [];
  return { statements: [setRow(action, 'post_likes', key, liked), moveCounter(action, 'likes_count', liked ? 1 : -1), ...notice] };
}

export async function likeComment(action: MemberAction): Promise<Deed> {
  const { userId, body } = action;
  const commentId = asText(body.commentId).trim();
  if (!commentId) throw invalidPayload('A comment ID is required.');
  const liked = flag(action, 'liked');
  if (liked) await refuseBlocked(action);
  const authorId = await commentAuthor(action, commentId);
  if (!authorId) throw new HttpError(404, 'COMMENT_NOT_FOUND', 'Comment not found.');
  const notice = liked
    ? await noticeOf(
        action,
        { recipientId: authorId, type: 'like', targetType: 'comment', targetId: commentId },
        (actor) => `${actor} liked your comment.`,
      )
    : [];
  return { statements: [setRow(action, 'post_comment_likes', { comment_id: commentId, user_id: userId }, liked), ...notice] };
}

/** Who wrote the comment, if it stands under this post. */
export async function commentAuthor({ db, post }: MemberAction, commentId: string): Promise<string | undefined> {
  const sql = "SELECT author_id FROM post_comments WHERE id = ? AND post_id = ? AND status = 'published'";
  return (await db.first<{ author_id: string }>(sql, commentId, post.id))?.author_id;
}

export function bookmarkPost(action: MemberAction): Deed {
  const { post, userId } = action;
  return { statements: [setRow(action, 'post_bookmarks', { post_id: post.id, user_id: userId }, flag(action, 'bookmarked'))] };
}

export function saveSound(action: MemberAction): Deed {
  const { post, userId } = action;
  const saved = flag(action, 'saved');
  if (post.post_type !== 'reel' || post.media_type !== 'video')
    throw new HttpError(400, 'INVALID_SOUND', 'Only published Reel audio can be saved as a sound.');
  return { statements: [setRow(action, 'user_saved_sounds', { user_id: userId, post_id: post.id }, saved)] };
}

/** Every share counts. */
export function sharePost({ db, post, now }: MemberAction): Deed {
  const sql = 'UPDATE posts SET shares_count = COALESCE(shares_count, 0) + 1, updated_at = ? WHERE id = ?';
  return { statements: [db.db.prepare(sql).bind(now, post.id)] };
}
