-- Data derived from users and follows. Only the triggers below write it, so it stays correct under races and cascades.
-- The meta.changes of a statement includes these writes: test a write to users or follows with RETURNING instead.

-- Separate from users, whose rows can hold megabytes of inline images that every follow would rewrite.
CREATE TABLE user_stats (
  user_id TEXT PRIMARY KEY NOT NULL,
  follower_count INTEGER NOT NULL,
  following_count INTEGER NOT NULL,
  is_suggestible INTEGER NOT NULL,                     -- active and discoverable
  joined_at INTEGER NOT NULL
) WITHOUT ROWID;

-- Users who follow each other, stored in both directions.
CREATE TABLE mutual_follows (
  user_id TEXT NOT NULL,
  other_id TEXT NOT NULL,
  PRIMARY KEY (user_id, other_id)
) WITHOUT ROWID;

INSERT INTO user_stats
SELECT id, (SELECT COUNT(*) FROM follows WHERE following_id = users.id), (SELECT COUNT(*) FROM follows WHERE follower_id = users.id),
  status = 'active' AND is_discoverable = 1, created_at
FROM users;

INSERT INTO mutual_follows
SELECT f.follower_id, f.following_id FROM follows f JOIN follows back ON back.follower_id = f.following_id AND back.following_id = f.follower_id;

-- People suggestions, least followed first.
CREATE INDEX idx_user_stats_suggestions ON user_stats (follower_count, joined_at DESC, user_id) WHERE is_suggestible = 1;
DROP INDEX IF EXISTS idx_users_newest;

-- With follower_id in the index, the followers of a user are read without a table lookup for each.
DROP INDEX IF EXISTS idx_follows_following;
CREATE INDEX idx_follows_following ON follows (following_id, created_at DESC, follower_id);

-- Counts instead of starting at zero, because an import may load follows before users.
CREATE TRIGGER user_stats_insert AFTER INSERT ON users
BEGIN
  INSERT INTO user_stats
  VALUES (new.id, (SELECT COUNT(*) FROM follows WHERE following_id = new.id), (SELECT COUNT(*) FROM follows WHERE follower_id = new.id),
    new.status = 'active' AND new.is_discoverable = 1, new.created_at);
END;

CREATE TRIGGER user_stats_update AFTER UPDATE OF status, is_discoverable, created_at ON users
BEGIN
  UPDATE user_stats SET is_suggestible = new.status = 'active' AND new.is_discoverable = 1, joined_at = new.created_at WHERE user_id = new.id;
END;

CREATE TRIGGER user_stats_delete AFTER DELETE ON users
BEGIN
  DELETE FROM user_stats WHERE user_id = old.id;
END;

CREATE TRIGGER follows_insert AFTER INSERT ON follows
BEGIN
  UPDATE user_stats SET follower_count = follower_count + 1 WHERE user_id = new.following_id;
  UPDATE user_stats SET following_count = following_count + 1 WHERE user_id = new.follower_id;
  INSERT INTO mutual_follows
  SELECT * FROM (SELECT new.follower_id, new.following_id UNION SELECT new.following_id, new.follower_id)
  WHERE EXISTS (SELECT 1 FROM follows WHERE follower_id = new.following_id AND following_id = new.follower_id);
END;

CREATE TRIGGER follows_delete AFTER DELETE ON follows
BEGIN
  UPDATE user_stats SET follower_count = follower_count - 1 WHERE user_id = old.following_id;
  UPDATE user_stats SET following_count = following_count - 1 WHERE user_id = old.follower_id;
  DELETE FROM mutual_follows WHERE user_id = old.follower_id AND other_id = old.following_id;
  DELETE FROM mutual_follows WHERE user_id = old.following_id AND other_id = old.follower_id;
END;
