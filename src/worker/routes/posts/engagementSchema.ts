import type { KelumiDatabase } from '../../../server/db.ts';
import { oncePerBinding } from '../../../server/oncePerBinding.ts';
import { tableColumns } from '../../../server/tableColumns.ts';

const ATTACHMENT_COLUMNS = ['audio_url', 'audio_duration', 'media_url', 'media_type'];

/** Rebuilds a legacy views table with `viewer_key`. The joins drop orphaned rows, which would violate the foreign keys. */
const KEYED_VIEWS = [
  `CREATE TABLE post_views_keyed (
     post_id TEXT NOT NULL REFERENCES posts(id) ON DELETE CASCADE,
     user_id TEXT REFERENCES users(id) ON DELETE CASCADE,
     viewer_key TEXT NOT NULL,
     created_at INTEGER NOT NULL,
     PRIMARY KEY (post_id, viewer_key))`,
  `INSERT OR IGNORE INTO post_views_keyed (post_id, user_id, viewer_key, created_at)
   SELECT v.post_id, v.user_id, 'user:' || v.user_id, v.created_at FROM post_views v
   JOIN posts ON posts.id = v.post_id JOIN users ON users.id = v.user_id`,
  'DROP TABLE post_views',
  'ALTER TABLE post_views_keyed RENAME TO post_views',
];

/** Upgrades the engagement tables of a database that predates the migrations, in one transaction. */
export const ensureEngagementSchema = oncePerBinding(async (db) => {
  const [comments, views] = await Promise.all([tableColumns(db, 'post_comments'), tableColumns(db, 'post_views')]);
  const changes = ATTACHMENT_COLUMNS.filter((name) => !comments.has(name)).map(
    (name) => `ALTER TABLE post_comments ADD COLUMN ${name} TEXT`,
  );
  if (!views.has('viewer_key')) changes.push(...KEYED_VIEWS);
  if (changes.length > 0) await db.batch(changes.map((sql) => db.prepare(sql)));
});

/** Whether `post_likes` has the legacy `viewer_key` column. */
export async function ensurePostLikesSchema(db: KelumiDatabase): Promise<boolean> {
  return (await tableColumns(db.db, 'post_likes')).has('viewer_key');
}
