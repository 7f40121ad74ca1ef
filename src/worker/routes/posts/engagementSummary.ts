import type { DatabaseBinding, PreparedStatement } from '../../../server/bindings.ts';
import { COMMENTS_PER_PAGE, type EngagementSummary } from '../../../shared/wire/comments.ts';
import { parseHomeFeedCursor } from '../../feedCursor.ts';
import { COMMENT_COLUMNS, commentRecord } from './commentRecord.ts';

/** What an action writes. */
export interface Deed {
  statements: PreparedStatement[];
  /** The comment that it adds. */
  commentId?: string;
}

interface Reading {
  postId: string;
  /** Empty for guests. */
  viewerId: string;
  origin: string;
  /** Where the comments begin: behind the comment of this cursor. */
  after: string | null;
}

/** In all of these `?1` is the viewer and `?2` the post. */
const COUNTERS = `SELECT likes_count, comments_count, shares_count, views_count,
    (SELECT COUNT(*) FROM post_bookmarks WHERE post_id = p.id) AS bookmarks,
    EXISTS (SELECT 1 FROM post_likes WHERE post_id = p.id AND user_id = ?1) AS is_liked,
    EXISTS (SELECT 1 FROM post_bookmarks WHERE post_id = p.id AND user_id = ?1) AS is_bookmarked
  FROM posts p WHERE p.id = ?2`;

/** CROSS JOIN: the comments of the post first, then their writers. */
const commentsSql = (condition: string) => `SELECT ${COMMENT_COLUMNS} FROM post_comments c CROSS JOIN users u ON u.id = c.author_id
  WHERE c.post_id = ?2 AND c.status = 'published' AND ${condition}
  ORDER BY c.created_at, c.id LIMIT ${COMMENTS_PER_PAGE}`;

const PAGE_OF_COMMENTS = commentsSql('(c.created_at, c.id) > (?3, ?4)');
const ONE_COMMENT = commentsSql('c.id = ?3');

/**
 * Does the deed and reads the post's engagement after it, all in one transaction: what could not be answered was not done,
 * so sending it again is safe.
 */
export async function engage(db: DatabaseBinding, deed: Deed, { postId, viewerId, origin, after }: Reading): Promise<EngagementSummary> {
  const start = parseHomeFeedCursor(after, 0);
  const reads = [
    db.prepare(COUNTERS).bind(viewerId, postId),
    db.prepare(PAGE_OF_COMMENTS).bind(viewerId, postId, start.createdAt, start.id ?? ''),
    ...(deed.commentId ? [db.prepare(ONE_COMMENT).bind(viewerId, postId, deed.commentId)] : []),
  ];
  const results = await db.batch([...deed.statements, ...reads]);
  const [counters, page = [], added = []] = results.slice(deed.statements.length).map(({ results: rows }) => rows);

  const count = (column: string) => Number(counters?.[0]?.[column]) || 0;
  const comments = deed.commentId ? [...page.filter((row) => row.id !== deed.commentId).slice(0, COMMENTS_PER_PAGE - 1), ...added] : page;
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
