/*
 * Turns a list of post ids into full post records for a given reader. The ids travel as one JSON
 * array to two parallel queries, one for posts with their authors and one for likers, and the
 * results are joined by post id when the records are built. The feed and other lists can thus
 * choose and order ids cheaply and load details for one page.
 */
import type { KelumiDatabase } from '../../../server/db.ts';
import { asText } from '../../../server/values.ts';
import type { PostLiker, PostRecord } from '../../../shared/wire/posts.ts';
import { getFeedAvatarUrl } from '../../avatarUrl.ts';
import { AUTHOR_COLUMNS, LIKERS_SQL, POST_COLUMNS } from '../../feedSql.ts';
import type { Call } from '../../router.ts';
import { type PostForm, postRecord } from './postRecord.ts';
import { completeRenditions } from './renditions.ts';

export interface PostReader {
  /** Empty for guests. */
  id: string;
  /**
   * Base for the URLs in the records, passed on to the avatar and record builders.
   */
  origin: string;
}

/**
 * json_each yields the array index as key, so sorting by it restores the caller's order. CROSS
 * JOIN makes SQLite start from the ids. An id without a post or author yields no row, so fewer
 * records may come back.
 */
const POSTS_SQL = `SELECT ${POST_COLUMNS}, ${AUTHOR_COLUMNS},
    EXISTS (SELECT 1 FROM post_likes WHERE post_id = p.id AND user_id = ?1) AS is_liked,
    EXISTS (SELECT 1 FROM post_bookmarks WHERE post_id = p.id AND user_id = ?1) AS is_bookmarked
  FROM json_each(?2) j CROSS JOIN posts p ON p.id = j.value CROSS JOIN users u ON u.id = p.author_id ORDER BY j.key`;

/** Up to three mutual follows of the reader who liked each post, by post id. */
async function readLikers(db: KelumiDatabase, ids: string, reader: PostReader): Promise<Map<string, PostLiker[]>> {
  const likers = new Map<string, PostLiker[]>();
  if (!reader.id) return likers;
  for (const row of await db.list(LIKERS_SQL, reader.id, ids)) {
    const id = asText(row.id);
    const name = asText(row.display_name).trim() || asText(row.username).trim() || 'Kelumi Creator';
    const postId = asText(row.post_id);
    // Appending keeps the order of the query, which must also apply the limit of three.
    likers.set(postId, [...(likers.get(postId) ?? []), { id, name, avatar: getFeedAvatarUrl(row.avatar_url, id, reader.origin) }]);
  }
  return likers;
}

/** Reads the full records of these posts, in the given order. */
export async function readPostRecords(call: Call, rows: { id: string }[], form: PostForm, reader: PostReader): Promise<PostRecord[]> {
  if (rows.length === 0) return [];
  const ids = JSON.stringify(rows.map((row) => row.id));
  // For the other forms the liker query is skipped and the map stays empty.
  const showsLikers = form === 'home' || form === 'mine' || form === 'whole';
  const [posts, likers] = await Promise.all([
    call.db.list(POSTS_SQL, reader.id, ids),
    showsLikers ? readLikers(call.db, ids, reader) : new Map<string, PostLiker[]>(),
  ]);
  // Its return value is not used, so it can affect the records only through these rows and must
  // finish before they are mapped.
  await completeRenditions(call, posts);
  return posts.map((row) => postRecord(row, form, reader.origin, likers.get(asText(row.id))));
}
