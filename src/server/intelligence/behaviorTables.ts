import { oncePerBinding } from '../oncePerBinding.ts';

/** A no-op on a migrated database. */
export const ensureBehaviorTables = oncePerBinding((db) =>
  db.batch(
    [
      `CREATE TABLE IF NOT EXISTS behavior_events (
         id TEXT PRIMARY KEY,
         user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
         event_type TEXT NOT NULL,
         entity_id TEXT, creator_id TEXT, category TEXT,
         duration_ms INTEGER NOT NULL DEFAULT 0,
         value REAL NOT NULL DEFAULT 1,
         metadata_json TEXT,
         created_at INTEGER NOT NULL)`,
      'CREATE INDEX IF NOT EXISTS idx_behavior_user_created ON behavior_events (user_id, created_at DESC)',
      'CREATE INDEX IF NOT EXISTS idx_behavior_user_category ON behavior_events (user_id, category, created_at DESC)',
      'CREATE INDEX IF NOT EXISTS idx_behavior_user_creator ON behavior_events (user_id, creator_id, created_at DESC, value)',
      `CREATE TABLE IF NOT EXISTS user_interest_profiles (
         user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
         dimension TEXT NOT NULL,
         score REAL NOT NULL DEFAULT 0,
         confidence REAL NOT NULL DEFAULT 0,
         updated_at INTEGER NOT NULL,
         PRIMARY KEY (user_id, dimension))`,
      'CREATE INDEX IF NOT EXISTS idx_interest_profile_user_score ON user_interest_profiles (user_id, score DESC)',
    ].map((sql) => db.prepare(sql)),
  ),
);
