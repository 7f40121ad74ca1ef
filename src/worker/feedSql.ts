// The feed queries. Each reads a few columns of a window of candidates; full records are read later, for the served posts only.
// `CROSS JOIN`, unary "+" and the scalar subquery on the author pin the query plan. Without them SQLite scans the whole feed
// index or all users.
// In window queries `?1` is the reader's id (empty for guests), `?2` and `?3` the cursor's time and id, `?4` the window size.
import { avatarSql } from '../server/data/avatar.ts';
import { badgeSql } from '../server/data/badge.ts';
import { notBlockedSql } from '../server/data/blocks.ts';
import type { KelumiDatabase } from '../server/db.ts';
import type { RankableItem } from '../server/intelligence.ts';
import { TEST_PREFIXES } from '../shared/handle.ts';
import type { DecodedCursor } from './feedCursor.ts';

export type Surface = 'home' | 'reel';

const WINDOW_COLUMNS =
  'p.id, p.author_id, p.created_at, p.views_count, p.likes_count, p.comments_count, p.shares_count, p.category_primary, p.categories_json';

export type WindowRow = RankableItem & { created_at: number };

/** The columns of a post record, from `posts p`. */
export const POST_COLUMNS = `p.id, p.author_id, p.post_type, p.caption, p.media_urls_json, p.poster_url, p.aspect_ratio, p.video_width,
  p.video_height, p.duration_seconds, p.media_type, p.category_primary, p.category_secondary, p.categories_json, p.poll_json,
  p.series_info_json, p.music_title, p.audio_track_json, p.allow_sound_reuse, p.is_ecommerce, p.ecommerce_price_kobo,
  p.tipped_amount_kobo, p.parent_post_id, p.likes_count, p.comments_count, p.shares_count, p.views_count, p.reposts_count,
  p.renditions_json, p.created_at, p.location AS post_location`;

/** The columns of a post's author, from `users u`. */
export const AUTHOR_COLUMNS = `u.username, u.display_name, ${avatarSql('u')} AS avatar_url, u.bio, u.location, u.video_avatar_url, ${badgeSql('u')} AS is_verified`;

/** No block in either direction between the reader and the author. */
export const NOT_BLOCKED = notBlockedSql('?1', 'u.id');

/** Leaves out the accounts of automated tests. */
export const NO_TEST_ACCOUNT = TEST_PREFIXES.map((prefix) => `u.username NOT LIKE '${prefix.replaceAll('_', '\\_')}%' ESCAPE '\\'`).join(
  ' AND ',
);

/** Not EXISTS, which SQLite turns into a join and evaluates after the costlier checks on the author. */
export const FOLLOWS_AUTHOR = '(SELECT 1 FROM follows WHERE follower_id = ?1 AND following_id = p.author_id)';

/** The author is active, not blocked either way and not muted by the reader. */
const isVisible = (authorId: string, conditions = 'TRUE') =>
  `(SELECT u.status = 'active' AND ${NOT_BLOCKED}
    AND NOT EXISTS (SELECT 1 FROM user_mutes WHERE muter_id = ?1 AND muted_id = u.id) AND ${conditions}
    FROM users u WHERE u.id = ${authorId})`;

/** Test accounts are filtered before the LIMIT. Otherwise a run of their posts would yield an empty page and end the feed. */
const isListed = (surface: Surface, authorId = 'p.author_id') => isVisible(authorId, surface === 'home' ? NO_TEST_ACCOUNT : undefined);

const newestFirst = (alias: string) => `ORDER BY ${alias}.created_at DESC, ${alias}.id DESC`;
const afterCursor = (alias: string) => `(${alias}.created_at, ${alias}.id) < (?2, ?3)`;
const inFeed = (surface: Surface, alias: string) =>
  `${alias}.surface = '${surface}' AND ${alias}.status = 'published' AND ${afterCursor(alias)}`;

const newestSql = (surface: Surface, condition = 'TRUE') =>
  `SELECT ${WINDOW_COLUMNS} FROM posts p WHERE ${inFeed(surface, 'p')} AND ${condition} AND ${isListed(surface)} ${newestFirst('p')} LIMIT ?4`;

/**
 * Scans the newest posts of the whole feed for followed authors. It reads at most as many posts as the reader has follows: beyond that,
 * `followedByAuthorSql` is cheaper.
 */
const followedByScanSql = (surface: Surface) =>
  newestSql(
    surface,
    `p.created_at >= COALESCE((SELECT q.created_at FROM posts q WHERE ${inFeed(surface, 'q')} ${newestFirst('q')}
       LIMIT 1 OFFSET COALESCE((SELECT following_count FROM user_stats WHERE user_id = ?1), 0)), 0) AND ${FOLLOWS_AUTHOR}`,
  );

/**
 * Merges the posts of all followed authors. With a window of n, `cutoff` is the time of the nth newest among the authors' latest posts.
 * Those n posts already fill the window, so no older post is read.
 */
const followedByAuthorSql = (surface: Surface) => {
  const posts = (authorId: string) =>
    `FROM posts q WHERE q.author_id = ${authorId} AND q.status = 'published' AND +q.surface = '${surface}' AND ${afterCursor('q')}`;
  return `WITH followed AS MATERIALIZED (
      SELECT f.following_id AS id, (SELECT q.created_at ${posts('f.following_id')} ${newestFirst('q')} LIMIT 1) AS newest
      FROM follows f WHERE f.follower_id = ?1 ORDER BY newest DESC LIMIT -1),
    cutoff AS MATERIALIZED (SELECT COALESCE((SELECT newest FROM followed a
      WHERE newest IS NOT NULL AND ${isListed(surface, 'a.id')} ORDER BY newest DESC LIMIT 1 OFFSET ?4 - 1), 0) AS time),
    authors AS MATERIALIZED (SELECT a.id FROM cutoff CROSS JOIN followed a WHERE a.newest >= cutoff.time)
    SELECT ${WINDOW_COLUMNS} FROM cutoff CROSS JOIN authors a CROSS JOIN posts p ON p.rowid IN (
      SELECT q.rowid ${posts('a.id')} AND q.created_at >= cutoff.time ${newestFirst('q')} LIMIT ?4)
    WHERE ${isListed(surface, 'a.id')} ${newestFirst('p')} LIMIT ?4`;
};

const reelsOfCategory = (column: 'category_primary' | 'category_secondary') =>
  `SELECT r FROM (SELECT p.rowid AS r FROM posts p WHERE ${inFeed('reel', 'p')} AND p.${column} = ?5 AND ${isListed('reel')}
   ${newestFirst('p')} LIMIT ?4)`;

/** `?5` is the category. UNION, not UNION ALL, because a reel can have it as both its categories. */
const REEL_CATEGORY_SQL = `SELECT ${WINDOW_COLUMNS}
  FROM (${reelsOfCategory('category_primary')} UNION ${reelsOfCategory('category_secondary')}) k
  CROSS JOIN posts p ON p.rowid = k.r ${newestFirst('p')} LIMIT ?4`;

/** Reads the `size` newest candidates that are older than the cursor. */
export type WindowReader = (db: KelumiDatabase, readerId: string, cursor: DecodedCursor, size: number) => Promise<WindowRow[]>;

const windowReader =
  (sql: string, ...extra: string[]): WindowReader =>
  (db, readerId, cursor, size) =>
    db.list<WindowRow>(sql, readerId, cursor.createdAt, cursor.id ?? '', size, ...extra);

export const newestWindow = (surface: Surface): WindowReader => windowReader(newestSql(surface));

export const categoryWindow = (category: string): WindowReader => windowReader(REEL_CATEGORY_SQL, category);

/** Tries the scan first, which fills the window for a reader with many follows. Otherwise falls back to the merge by author. */
export function followedWindow(surface: Surface): WindowReader {
  const byScan = windowReader(followedByScanSql(surface));
  const byAuthor = windowReader(followedByAuthorSql(surface));
  return async (db, readerId, cursor, size) => {
    const rows = await byScan(db, readerId, cursor, size);
    return rows.length === size ? rows : byAuthor(db, readerId, cursor, size);
  };
}

/** The posts in the JSON list `?2` that the reader `?1` may still see, newest first. */
export const pendingSql = (surface: Surface, condition = 'TRUE') =>
  `SELECT ${WINDOW_COLUMNS} FROM (SELECT DISTINCT value FROM json_each(?2)) j
   CROSS JOIN posts p ON p.id = j.value
   WHERE +p.surface = '${surface}' AND p.status = 'published' AND ${isVisible('p.author_id')} AND ${condition} ${newestFirst('p')}`;

/** The three newest likes of the post `p` by active mutual follows of the reader `?1`, as a JSON list of rowids. */
const mutualLikes = (joinOrder: string) => `(SELECT json_group_array(like_id) FROM (
  SELECT l.rowid AS like_id FROM ${joinOrder} CROSS JOIN users liker
  WHERE l.post_id = p.id AND m.user_id = ?1 AND m.other_id = l.user_id AND liker.id = l.user_id AND liker.status = 'active'
  ORDER BY l.created_at DESC, l.user_id LIMIT 3))`;

/** The likers to show for each post in the JSON list `?2`. Scans the post's likes or the reader's mutual follows, whichever are fewer. */
export const LIKERS_SQL = `SELECT shown.post_id, u.id, u.username, u.display_name, ${avatarSql('u')} AS avatar_url
  FROM json_each(?2) j CROSS JOIN posts p ON p.id = j.value
  CROSS JOIN json_each(CASE WHEN p.likes_count < (SELECT COUNT(*) FROM mutual_follows WHERE user_id = ?1)
    THEN ${mutualLikes('post_likes l CROSS JOIN mutual_follows m')}
    ELSE ${mutualLikes('mutual_follows m CROSS JOIN post_likes l')} END) k
  CROSS JOIN post_likes shown ON shown.rowid = k.value CROSS JOIN users u ON u.id = shown.user_id
  ORDER BY shown.created_at DESC, u.id`;
