-- The saved sounds list returns the newest 200. Without this index it sorts everything the user ever saved.
CREATE INDEX IF NOT EXISTS idx_saved_sounds_user ON user_saved_sounds (user_id, created_at);
