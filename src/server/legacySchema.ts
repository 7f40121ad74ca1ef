// Databases that predate the migrations can lack tables or columns, or have them under other names. Everything about them is here.
// On a migrated database each "ensure" function changes nothing, and runs once per isolate or process.
import type { DatabaseBinding, SqlValue } from './bindings.ts';
import { oncePerBinding } from './oncePerBinding.ts';

const createOnce = (...statements: string[]) => oncePerBinding((db) => db.batch(statements.map((sql) => db.prepare(sql))));

/** The table of bookmarks. */
export const ensureReelSchema = createOnce(
  `CREATE TABLE IF NOT EXISTS post_bookmarks (
     post_id TEXT NOT NULL REFERENCES posts(id) ON DELETE CASCADE,
     user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
     created_at INTEGER NOT NULL,
     PRIMARY KEY (post_id, user_id))`,
  'CREATE INDEX IF NOT EXISTS idx_post_bookmarks_user ON post_bookmarks (user_id, created_at DESC)',
);

export const ensureSandboxEntitlementTable = createOnce(
  `CREATE TABLE IF NOT EXISTS kelumi_test_entitlements (
     user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
     product_type TEXT NOT NULL CHECK (product_type IN ('creator_tools', 'comment_creator')),
     plan_id TEXT NOT NULL,
     status TEXT NOT NULL DEFAULT 'active' CHECK (status IN ('active', 'expired')),
     starts_at INTEGER NOT NULL,
     expires_at INTEGER NOT NULL,
     updated_at INTEGER NOT NULL,
     PRIMARY KEY (user_id, product_type))`,
);

/** The names of a table's columns, without generated ones. */
async function readColumns(db: DatabaseBinding, table: string): Promise<Set<string>> {
  const { results } = await db.prepare(`PRAGMA table_info(${table})`).all<{ name: string }>();
  return new Set(results.map(({ name }) => name));
}

const ATTACHMENT_COLUMNS = ['audio_url', 'audio_duration', 'media_url', 'media_type'];

/** Rebuilds the views table with `viewer_key`. The joins drop orphaned rows, which would violate the foreign keys. */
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

/** Upgrades the tables of comments and views in one transaction. */
export const ensureEngagementSchema = oncePerBinding(async (db) => {
  const [comments, views] = await Promise.all([readColumns(db, 'post_comments'), readColumns(db, 'post_views')]);
  const changes = ATTACHMENT_COLUMNS.filter((name) => !comments.has(name)).map(
    (name) => `ALTER TABLE post_comments ADD COLUMN ${name} TEXT`,
  );
  if (!views.has('viewer_key')) changes.push(...KEYED_VIEWS);
  if (changes.length > 0) await db.batch(changes.map((sql) => db.prepare(sql)));
});

/** Whether a table has a column. Read once per database, as soon as the table exists. */
function columnProbe(table: string, column: string) {
  const known = new WeakMap<DatabaseBinding, boolean>();
  return async (db: DatabaseBinding): Promise<boolean> => {
    const answer = known.get(db);
    if (answer !== undefined) return answer;
    const columns = await readColumns(db, table);
    if (columns.size > 0) known.set(db, columns.has(column));
    return columns.has(column);
  };
}

/** Whether an insert into `post_likes` must also set `viewer_key`. */
export const ensurePostLikesSchema = columnProbe('post_likes', 'viewer_key');

/** Whether the ledger's columns are those of `LedgerHistoryRow`. */
export const ledgerHasWalletIds = columnProbe('financial_transactions', 'source_wallet_id');

const REQUIRED_POST_COLUMNS = [
  'id',
  'author_id',
  'post_type',
  'media_urls_json',
  'media_type',
  'category_primary',
  'status',
  'created_at',
  'updated_at',
];

/** Fits a new post to the columns that this database has. Throws if a required one is missing. */
export async function fitPostColumns(db: DatabaseBinding, post: Record<string, SqlValue>): Promise<[string, SqlValue][]> {
  const existing = await readColumns(db, 'posts');
  if (!REQUIRED_POST_COLUMNS.every((name) => existing.has(name)))
    throw new Error('Posts schema is not ready for publishing; required columns are missing.');
  const { author_id = null, media_urls_json = null } = post;
  const columns = { ...post, creator_id: author_id, media_urls: media_urls_json };
  return Object.entries(columns).filter(([name]) => existing.has(name));
}
