/*
 * Answers a request for one creator's comments, newest first, pairing each with the post it stands
 * under. The handler resolves the creator, identifies the reader if signed in, and runs two
 * queries in sequence: the first picks the comments the reader may see, the second loads the posts
 * those rows name. The posts are then joined back in memory, so comments under the same post share
 * one object.
 */
import type { Row } from '../../../server/bindings.ts';
import { avatarSql } from '../../../server/data/avatar.ts';
import { notBlockedSql } from '../../../server/data/blocks.ts';
import { ensureEngagementSchema } from '../../../server/legacySchema.ts';
import { asText, clampLimit } from '../../../server/values.ts';
import type { CommentedPost, CreatorComment, CreatorCommentList } from '../../../shared/wire/comments.ts';
import { NOT_BLOCKED } from '../../feedSql.ts';
import { type Call, HttpError } from '../../router.ts';
import { authenticateRequest } from '../../session.ts';
import { successResponse } from '../../utils.ts';
import { COMMENT_COLUMNS, commentRecord } from './commentRecord.ts';
import { formatTimestamp } from './fields.ts';
import { postCreator, postMedia } from './postRecord.ts';

/**
 * `?1` is the reader, `?2` the comment author and `?3` the limit, which fixes the argument order
 * of the `db.list` call. `u` wrote the comment and `a` wrote the post, so both accounts are
 * checked. `c.id` settles the order of comments created in the same millisecond.
 */
const COMMENTS_SQL = `SELECT ${COMMENT_COLUMNS}
  FROM post_comments c CROSS JOIN users u ON u.id = c.author_id CROSS JOIN posts p ON p.id = c.post_id CROSS JOIN users a ON a.id = p.author_id
  WHERE c.author_id = ?2 AND c.status = 'published' AND p.status = 'published' AND a.status = 'active'
    AND ${NOT_BLOCKED} AND ${notBlockedSql('?1', 'a.id')}
  ORDER BY c.created_at DESC, c.id DESC LIMIT ?3`;

/**
 * Repeats no visibility check, because the ids come from rows that `COMMENTS_SQL` has already
 * filtered.
 */
const COMMENTED_POSTS_SQL = `SELECT p.id, p.author_id, p.caption, p.media_urls_json, p.media_type, p.poster_url, p.likes_count, p.created_at,
    u.username, u.display_name, ${avatarSql('u')} AS avatar_url, u.video_avatar_url, u.bio, u.location
  FROM (SELECT DISTINCT value FROM json_each(?)) j CROSS JOIN posts p ON p.id = j.value CROSS JOIN users u ON u.id = p.author_id`;

function creatorComment(row: Row, origin: string): CreatorComment {
  const { username: _, videoAvatarUrl: __, ...comment } = commentRecord(row, origin);
  return { ...comment, repostsCount: 0, isRepostedByMe: false };
}

function commentedPost(row: Row, origin: string): CommentedPost {
  const creator = postCreator(row, origin, { tippedKobo: 0 });
  const { mediaUrls, posterUrl } = postMedia(row, origin);
  return {
    id: asText(row.id),
    creator: { ...creator, videoAvatarUrl: creator.videoAvatarUrl ?? undefined },
    caption: asText(row.caption),
    mediaUrls,
    mediaType: asText(row.media_type) || 'image',
    posterUrl,
    isVideo: row.media_type === 'video',
    likes: Number(row.likes_count),
    commentsCount: 0,
    shares: 0,
    timestamp: formatTimestamp(Number(row.created_at)),
    createdAt: Number(row.created_at),
    category: 'General',
  };
}

/** A creator's comments, each with the post it belongs to. */
export async function listCreatorComments({ request, url, env, db, params, origin }: Call): Promise<Response> {
  const creator = await db.findUserByHandleOrId(params.identifier ?? '');
  // An unknown creator and an inactive one get the same answer.
  if (creator?.status !== 'active') throw new HttpError(404, 'NOT_FOUND', 'Creator not found.');
  await ensureEngagementSchema(db.db);
  const readerId = (await authenticateRequest(request, env, db))?.userId ?? '';
  const limit = clampLimit(url.searchParams.get('limit'), 100, 1, 200);
  const rows = await db.list(COMMENTS_SQL, readerId, creator.id, limit);
  // Comments under posts A, B and A bind the single value `["A","B","A"]`, and `DISTINCT` reduces
  // it to two rows.
  const postRows = await db.list(COMMENTED_POSTS_SQL, JSON.stringify(rows.map((row) => row.post_id)));
  const posts = new Map(postRows.map((row) => [row.id, commentedPost(row, origin)]));
  const comments = rows.flatMap((row) => {
    const parentPost = posts.get(row.post_id);
    // A post can vanish between the two queries. Its comment is then dropped, since the empty
    // array adds nothing to the flattened list.
    return parentPost ? { comment: creatorComment(row, origin), parentPost, postId: parentPost.id } : [];
  });
  return successResponse({ creatorId: creator.id, comments } satisfies CreatorCommentList);
}
