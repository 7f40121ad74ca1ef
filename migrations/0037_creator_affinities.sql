-- Behaviour events are now deleted after 90 days, and triggers keep the sum of their values for each user and creator, so that ranking
-- a feed does not add them up.
DROP INDEX IF EXISTS idx_behavior_user_created;
DROP INDEX IF EXISTS idx_behavior_user_category;
DELETE FROM behavior_events WHERE created_at < unixepoch() * 1000 - 7776000000;

CREATE TABLE creator_affinities (
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  creator_id TEXT NOT NULL,
  total REAL NOT NULL,
  last_event_at INTEGER NOT NULL,
  PRIMARY KEY (user_id, creator_id)
) WITHOUT ROWID;

INSERT INTO creator_affinities
SELECT user_id, creator_id, SUM(value), MAX(created_at) FROM behavior_events WHERE creator_id IS NOT NULL GROUP BY user_id, creator_id;

CREATE INDEX idx_creator_affinities_top ON creator_affinities (user_id, total DESC, creator_id, last_event_at);
DROP INDEX IF EXISTS idx_behavior_user_creator;
CREATE INDEX idx_behavior_created ON behavior_events (created_at);             -- finds expired events
DROP INDEX IF EXISTS idx_interest_profile_user_score;                          -- the primary key finds the same rows

CREATE TRIGGER behavior_events_insert AFTER INSERT ON behavior_events WHEN new.creator_id IS NOT NULL
BEGIN
  INSERT INTO creator_affinities VALUES (new.user_id, new.creator_id, new.value, new.created_at)
  ON CONFLICT DO UPDATE SET total = total + excluded.total, last_event_at = max(last_event_at, excluded.last_event_at);
END;

CREATE TRIGGER behavior_events_delete AFTER DELETE ON behavior_events WHEN old.creator_id IS NOT NULL
BEGIN
  -- Events are deleted oldest first, so the newest one is the last.
  DELETE FROM creator_affinities WHERE user_id = old.user_id AND creator_id = old.creator_id AND last_event_at <= old.created_at;
  UPDATE creator_affinities SET total = total - old.value WHERE user_id = old.user_id AND creator_id = old.creator_id;
END;
