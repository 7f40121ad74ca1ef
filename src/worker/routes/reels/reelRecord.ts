/*
 * Turns reel ids into the records that the client receives. One query joins each post with its
 * author, bookmark and tip figures. The ids arrive as a JSON array, and sorting by the array index
 * `j.key` keeps the caller's order, which a ranked feed depends on. An id without a post yields no
 * record, so the result can be shorter than the list. The query does not check status or blocks,
 * so callers must pass ids that they have already filtered.
 */
import type { Row } from '../../../server/bindings.ts';
import { asText, parseJson } from '../../../server/values.ts';
import type { ReelRecord } from '../../../shared/wire/posts.ts';
import { AUTHOR_COLUMNS, POST_COLUMNS } from '../../feedSql.ts';
import type { Call } from '../../router.ts';
import { parseMediaUrls, postCreator, postMedia } from '../posts/postRecord.ts';
import { completeRenditions } from '../posts/renditions.ts';

/** `?1` is the reader, `p` the reel. */
export const BOOKMARK_COLUMNS = `(SELECT COUNT(*) FROM post_bookmarks WHERE post_id = p.id) AS bookmarks,
  EXISTS (SELECT 1 FROM post_bookmarks WHERE post_id = p.id AND user_id = ?1) AS is_bookmarked`;

/** The "<> 0" lets the sum use the partial index of tipped posts. */
const REELS_SQL = `SELECT ${POST_COLUMNS}, ${AUTHOR_COLUMNS}, ${BOOKMARK_COLUMNS},
    (SELECT follower_count FROM user_stats WHERE user_id = u.id) AS followers,
    (SELECT SUM(tipped_amount_kobo) FROM posts WHERE author_id = u.id AND status = 'published' AND tipped_amount_kobo <> 0) AS author_tipped_kobo
  FROM json_each(?2) j CROSS JOIN posts p ON p.id = j.value CROSS JOIN users u ON u.id = p.author_id ORDER BY j.key`;

/**
 * Turns null, undefined and text that is no number into 0.
 */
const count = (value: unknown): number => Number(value) || 0;

function reelRecord(row: Row, origin: string): ReelRecord {
  const { mediaUrls, posterUrl, renditions } = postMedia(row, origin);
  // Optional fields become undefined rather than 0 or "", and JSON then leaves them out. An
  // `aspect_ratio` of 0, for example, is not sent, whereas a `likes_count` of 0 is.
  return {
    id: asText(row.id),
    creator: postCreator(row, origin, { followers: String(count(row.followers)), tippedKobo: row.author_tipped_kobo }),
    videoUrl: mediaUrls[0] ?? '',
    mediaUrls,
    mediaType: asText(row.media_type) || 'video',
    aspectRatio: count(row.aspect_ratio) > 0 ? count(row.aspect_ratio) : undefined,
    videoWidth: count(row.video_width) || undefined,
    videoHeight: count(row.video_height) || undefined,
    durationSeconds: count(row.duration_seconds) || undefined,
    posterUrl,
    renditions,
    caption: asText(row.caption),
    category: asText(row.category_primary) || 'General',
    categories: parseMediaUrls(row.categories_json),
    likesCount: count(row.likes_count),
    bookmarkCount: count(row.bookmarks),
    isBookmarkedByMe: row.is_bookmarked === 1,
    commentsCount: count(row.comments_count),
    sharesCount: count(row.shares_count),
    viewsCount: count(row.views_count),
    location: asText(row.post_location) || undefined,
    musicTitle: asText(row.music_title) || 'Original Sound',
    allowSoundReuse: row.allow_sound_reuse === 1,
    seriesInfo: parseJson(row.series_info_json, undefined),
    createdAt: count(row.created_at),
  };
}

/** Reads the full records of these reels, in the given order. */
export async function readReelRecords(call: Call, ids: string[], readerId: string, origin: string): Promise<ReelRecord[]> {
  // Without ids there is nothing to read, so both the query and the rendition step are skipped.
  if (ids.length === 0) return [];
  const rows = await call.db.list(REELS_SQL, readerId, JSON.stringify(ids));
  // This must finish before the mapping, which takes the renditions from these same rows.
  await completeRenditions(call, rows);
  return rows.map((row) => reelRecord(row, origin));
}
