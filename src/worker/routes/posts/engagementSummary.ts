import type { DatabaseBinding, PreparedStatement, Row } from '../../../server/bindings.ts';
import { badgeSql } from '../../../server/data/badge.ts';
import { asText } from '../../../server/values.ts';
import { COMMENTS_PER_PAGE, type CommentRecord, type EngagementSummary } from '../../../shared/wire/comments.ts';
import { getFeedAvatarUrl } from '../../avatarUrl.ts';
import { parseHomeFeedCursor } from '../../feedCursor.ts';
import { formatTimestamp, getPublicDisplayName, getPublicUsername } from './fields.ts';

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

const COUNTERS = `SELECT likes_count, comments_count, shares_count, views_count,
    (SELECT COUNT(*) FROM post_bookmarks WHERE post_id = p.id) AS bookmarks,
    EXISTS (SELECT 1 FROM post_likes WHERE post_id = p.id AND user_id = ?2) AS is_liked,
    EXISTS (SELECT 1 FROM post_bookmarks WHERE post_id = p.id AND user_id = ?2) AS is_bookmarked
  FROM posts p WHERE p.id = ?1`;

/** CROSS JOIN: the comments of the post first, then their writers. */
const commentsSql = (condition: string) => `SELECT c.id, c.post_id, c.parent_id, c.body, c.author_id, c.created_at, c.audio_url,
    c.audio_duration, c.media_url, c.media_type, u.username, u.display_name, u.avatar_url, u.video_avatar_url, ${badgeSql('u')} AS is_verified,
    (SELECT COUNT(*) FROM post_comment_likes WHERE comment_id = c.id) AS likes_count,
    EXISTS (SELECT 1 FROM post_comment_likes WHERE comment_id = c.id AND user_id = ?2) AS is_liked
  FROM post_comments c CROSS JOIN users u ON u.id = c.author_id
  WHERE c.post_id = ?1 AND c.status = 'published' AND ${condition}
  ORDER BY c.created_at, c.id LIMIT ${COMMENTS_PER_PAGE}`;

const PAGE_OF_COMMENTS = commentsSql('(c.created_at, c.id) > (?3, ?4)');
const ONE_COMMENT = commentsSql('c.id = ?3');

function commentRecord(row: Row, origin: string): CommentRecord {
  const createdAt = Number(row.created_at);
  const audioUrl = asText(row.audio_url) || undefined;
  return {
    id: asText(row.id),
    postId: asText(row.post_id),
    parentId: asText(row.parent_id) || undefined,
    commentText: asText(row.body) || (audioUrl ? 'Voice note' : ''),
    authorId: asText(row.author_id),
    creatorName: getPublicDisplayName(row),
    username: getPublicUsername(row),
    creatorAvatar: getFeedAvatarUrl(row.avatar_url, row.author_id, origin),
    videoAvatarUrl: asText(row.video_avatar_url),
    isVerified: row.is_verified === 1,
    createdAt,
    timestamp: formatTimestamp(createdAt),
    likesCount: Number(row.likes_count),
    isLikedByMe: row.is_liked === 1,
    isVoiceReply: audioUrl !== undefined,
    audioUrl,
    audioDuration: asText(row.audio_duration) || undefined,
    mediaUrl: asText(row.media_url) || undefined,
    mediaType: (asText(row.media_type) || undefined) as CommentRecord['mediaType'],
  };
}

/**
 * Does the deed and reads the post's engagement after it, all in one transaction: what could not be answered was not done,
 * so sending it again is safe.
 */
export async function engage(db: DatabaseBinding, deed: Deed, { postId, viewerId, origin, after }: Reading): Promise<EngagementSummary> {
  const start = parseHomeFeedCursor(after, 0);
  const reads = [
    db.prepare(COUNTERS).bind(postId, viewerId),
    db.prepare(PAGE_OF_COMMENTS).bind(postId, viewerId, start.createdAt, start.id ?? ''),
    ...(deed.commentId ? [db.prepare(ONE_COMMENT).bind(postId, viewerId, deed.commentId)] : []),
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
