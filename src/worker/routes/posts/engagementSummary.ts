import type { BatchOptions, DatabaseBinding, PreparedStatement } from '../../../server/bindings.ts';
import { COMMENTS_PER_PAGE, type EngagementSummary } from '../../../shared/wire/comments.ts';
import { parseHomeFeedCursor } from '../../feedCursor.ts';
import { NOT_BLOCKED } from '../../feedSql.ts';
import { COMMENT_COLUMNS, commentRecord } from './commentRecord.ts';

export interface ActionWrites extends BatchOptions {
  statements: PreparedStatement[];
  /** The new comment, if the action adds one. */
  commentId?: string;
}

interface SummaryQuery {
  postId: string;
  /** Empty for guests. */
  viewerId: string;
  origin: string;
  /** The cursor of the last comment that the client already has. */
  after: string | null;
}

// In these queries `?1` is the viewer and `?2` the post.
const COUNTERS = `SELECT likes_count, comments_count, shares_count, views_count,
    (SELECT COUNT(*) FROM post_bookmarks WHERE post_id = p.id) AS bookmarks,
    EXISTS (SELECT 1 FROM post_likes WHERE post_id = p.id AND user_id = ?1) AS is_liked,
    EXISTS (SELECT 1 FROM post_bookmarks WHERE post_id = p.id AND user_id = ?1) AS is_bookmarked
  FROM posts p WHERE p.id = ?2`;

/** Without those of users whom a block separates from the viewer. CROSS JOIN fixes the join order: comments first, then their authors. */
const commentsSql = (condition: string) => `SELECT ${COMMENT_COLUMNS} FROM post_comments c CROSS JOIN users u ON u.id = c.author_id
  WHERE c.post_id = ?2 AND c.status = 'published' AND ${NOT_BLOCKED} AND ${condition}
  ORDER BY c.created_at, c.id LIMIT ${COMMENTS_PER_PAGE}`;

const PAGE_OF_COMMENTS = commentsSql('(c.created_at, c.id) > (?3, ?4)');
const ONE_COMMENT = commentsSql('c.id = ?3');

/**
 * Runs the writes and reads the post's engagement in one transaction. If the read fails, the writes are rolled back too,
 * so the client can safely retry.
 */
export async function engage(
  db: DatabaseBinding,
  writes: ActionWrites,
  { postId, viewerId, origin, after }: SummaryQuery,
): Promise<EngagementSummary> {
  const start = parseHomeFeedCursor(after, 0);
  const reads = [
    db.prepare(COUNTERS).bind(viewerId, postId),
    db.prepare(PAGE_OF_COMMENTS).bind(viewerId, postId, start.createdAt, start.id ?? ''),
    ...(writes.commentId ? [db.prepare(ONE_COMMENT).bind(viewerId, postId, writes.commentId)] : []),
  ];
  const results = await db.batch([...writes.statements, ...reads], { waitForDisk: writes.waitForDisk });
  const [counters, page = [], added = []] = results.slice(writes.statements.length).map(({ results: rows }) => rows);

  const count = (column: string) => Number(counters?.[0]?.[column]) || 0;
  const comments = writes.commentId
    ? [...page.filter((row) => row.id !== writes.commentId).slice(0, COMMENTS_PER_PAGE - 1), ...added]
    : page;
  return {
    postId,
    likes: count('likes_count'),
    commentsCount: count('comments_count'),
    shares: count('shares_count'),
    viewsCount: count('views_count'),
    isLikedByMe: count('is_liked') === 1,
    bookmarkCount: count('bookmarks'),
    isBookmarkedByMe: count('is_bookmarked') === 1,
    comments: comments.map((row) => commentRecord(row, origin)),
  };
}
