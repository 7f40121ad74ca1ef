/*
 * Creates the bookmark table and its index where they are missing. A query that names
 * `post_bookmarks` has to await this first, because it fails on a database without the table.
 */
import type { KelumiDatabase } from '../../server/db.ts';
import { oncePerBinding } from '../../server/oncePerBinding.ts';

export { ensureSandboxEntitlementTable as ensureCreatorBadgeTable } from '../plans.ts';

/** A no-op on a migrated database. */
const createBookmarks = oncePerBinding((db) =>
  db.batch([
    db.prepare(
      `CREATE TABLE IF NOT EXISTS post_bookmarks (
         post_id TEXT NOT NULL REFERENCES posts(id) ON DELETE CASCADE,
         user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
         created_at INTEGER NOT NULL,
         PRIMARY KEY (post_id, user_id))`,
    ),
    db.prepare('CREATE INDEX IF NOT EXISTS idx_post_bookmarks_user ON post_bookmarks (user_id, created_at DESC)'),
  ]),
);

/**
 * Passes on the inner binding, because `oncePerBinding` takes that and not the wrapper.
 */
export const ensureReelSchema = (db: KelumiDatabase): Promise<void> => createBookmarks(db.db);
