// The statements behind the feeds. Every one reads few columns of a window; what a page shows is read afterwards for the
// served posts alone. `CROSS JOIN`, the "+" and the author's conditions as one value keep the planner on its path: left
// free, it reads the whole feed index or all users.
// `?1` is always the reader's id, empty for guests, `?2` and `?3` the boundary, `?4` the window size.
import { avatarSql } from '../server/data/avatar.ts';
import { badgeSql } from '../server/data/badge.ts';
import type { RankableItem } from '../server/intelligence.ts';

export type Surface = 'home' | 'reel';

const WINDOW_COLUMNS =
  'p.id, p.author_id, p.created_at, p.views_count, p.likes_count, p.comments_count, p.shares_count, p.category_primary, p.categories_json';

export type WindowRow = RankableItem & { created_at: number };

/** What a post record shows of a post under the alias `p`. */
export const POST_COLUMNS = `p.id, p.author_id, p.post_type, p.caption, p.media_urls_json, p.poster_url, p.aspect_ratio, p.video_width,
  p.video_height, p.duration_seconds, p.media_type, p.category_primary, p.category_secondary, p.categories_json, p.poll_json,
  p.series_info_json, p.music_title, p.audio_track_json, p.allow_sound_reuse, p.is_ecommerce, p.ecommerce_price_kobo,
  p.tipped_amount_kobo, p.parent_post_id, p.likes_count, p.comments_count, p.shares_count, p.views_count, p.reposts_count, p.created_at`;

/** What it shows of the author, the row of `users` under the alias `u`. */
export const AUTHOR_COLUMNS = `u.username, u.display_name, ${avatarSql('u')} AS avatar_url, u.bio, u.location, u.video_avatar_url, ${badgeSql('u')} AS is_verified`;

/** No block in either direction between the reader and the author. */
export const NOT_BLOCKED = `NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocker_id = ?1 AND blocked_id = u.id)
  AND NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocker_id = u.id AND blocked_id = ?1)`;

/** The handles that `TEST_USERNAME` matches. */
export const NO_TEST_ACCOUNT = ['cf\\_auth\\_', 'test\\_', 'demo\\_', 'ci\\_']
  .map((prefix) => `u.username NOT LIKE '${prefix}%' ESCAPE '\\'`)
  .join(' AND ');

/** Whether the reader may see what this author posts. */
const shown = (authorId: string, conditions = 'TRUE') =>
  `(SELECT u.status = 'active' AND ${NOT_BLOCKED}
    AND NOT EXISTS (SELECT 1 FROM user_mutes WHERE muter_id = ?1 AND muted_id = u.id) AND ${conditions}
    FROM users u WHERE u.id = ${authorId})`;

/** Test accounts are sorted out before the window is cut: a run of their posts must not end the feed for everybody. */
const listed = (surface: Surface, authorId = 'p.author_id') => shown(authorId, surface === 'home' ? NO_TEST_ACCOUNT : undefined);

const newestFirst = (alias: string) => `ORDER BY ${alias}.created_at DESC, ${alias}.id DESC`;
const belowBoundary = (alias: string) => `(${alias}.created_at, ${alias}.id) < (?2, ?3)`;

export const newestSql = (surface: Surface) =>
  `SELECT ${WINDOW_COLUMNS} FROM posts p
   WHERE p.surface = '${surface}' AND p.status = 'published' AND ${belowBoundary('p')} AND ${listed(surface)}
   ${newestFirst('p')} LIMIT ?4`;

/**
 * The newest posts of the followed authors. Looking through the whole feed for them finds nothing for long, so each
 * author's own posts are read, and of those only what is as new as the window can reach: its edge is the newest post of
 * the author who comes last in it when everybody gives one.
 */
export const followedSql = (surface: Surface) => {
  const posts = (authorId: string) =>
    `FROM posts q WHERE q.author_id = ${authorId} AND q.status = 'published' AND +q.surface = '${surface}' AND ${belowBoundary('q')}`;
  return `WITH authors AS MATERIALIZED (
      SELECT f.following_id AS id, (SELECT q.created_at ${posts('f.following_id')} ${newestFirst('q')} LIMIT 1) AS newest
      FROM follows f WHERE f.follower_id = ?1 AND ${listed(surface, 'f.following_id')}),
    edge AS MATERIALIZED (
      SELECT COALESCE((SELECT newest FROM authors WHERE newest IS NOT NULL ORDER BY newest DESC LIMIT 1 OFFSET ?4 - 1), 0) AS time)
    SELECT ${WINDOW_COLUMNS} FROM edge CROSS JOIN authors a CROSS JOIN posts p ON p.rowid IN (
      SELECT q.rowid ${posts('a.id')} AND q.created_at >= edge.time ${newestFirst('q')} LIMIT ?4)
    WHERE a.newest >= edge.time ${newestFirst('p')} LIMIT ?4`;
};

const reelsOfCategory = (column: 'category_primary' | 'category_secondary') =>
  `SELECT r FROM (SELECT p.rowid AS r FROM posts p
   WHERE p.surface = 'reel' AND p.status = 'published' AND p.${column} = ?5 AND ${belowBoundary('p')} AND ${listed('reel')}
   ${newestFirst('p')} LIMIT ?4)`;

/** `?5` is the category. A reel may name it twice, hence no UNION ALL. */
export const REEL_CATEGORY_SQL = `SELECT ${WINDOW_COLUMNS}
  FROM (${reelsOfCategory('category_primary')} UNION ${reelsOfCategory('category_secondary')}) k
  CROSS JOIN posts p ON p.rowid = k.r ${newestFirst('p')} LIMIT ?4`;

/** Those of the posts in the JSON list `?2` that the reader may still see, newest first. */
export const pendingSql = (surface: Surface, condition = 'TRUE') =>
  `SELECT ${WINDOW_COLUMNS} FROM (SELECT DISTINCT value FROM json_each(?2)) j
   CROSS JOIN posts p ON p.id = j.value
   WHERE +p.surface = '${surface}' AND p.status = 'published' AND ${shown('p.author_id')} AND ${condition} ${newestFirst('p')}`;

/**
 * For each post of the JSON list `?2` the three newest likers whom the reader follows and who follow back. Either the
 * post's likes or the reader's friends are gone through, whichever are fewer.
 */
export const LIKERS_SQL = `WITH mutual AS MATERIALIZED (SELECT f.following_id AS id FROM follows f
    CROSS JOIN follows g ON g.follower_id = f.following_id AND g.following_id = ?1 WHERE f.follower_id = ?1),
  page AS MATERIALIZED (SELECT p.id, p.likes_count < (SELECT COUNT(*) FROM mutual) AS few FROM json_each(?2) j CROSS JOIN posts p ON p.id = j.value),
  known AS (
    SELECT l.* FROM page CROSS JOIN post_likes l ON l.post_id = page.id WHERE page.few AND +l.user_id IN mutual
    UNION ALL
    SELECT l.* FROM page CROSS JOIN mutual CROSS JOIN post_likes l ON l.post_id = page.id AND l.user_id = mutual.id WHERE NOT page.few),
  ranked AS (SELECT k.post_id, k.user_id, row_number() OVER (PARTITION BY k.post_id ORDER BY k.created_at DESC, k.user_id) AS place
    FROM known k CROSS JOIN users u ON u.id = k.user_id AND u.status = 'active')
  SELECT r.post_id, u.id, u.username, u.display_name, ${avatarSql('u')} AS avatar_url FROM ranked r CROSS JOIN users u ON u.id = r.user_id
  WHERE r.place <= 3 ORDER BY r.post_id, r.place`;
