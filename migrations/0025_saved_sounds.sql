-- The list of saved sounds shows the newest 200: without this it reads and sorts all that a person ever saved.
CREATE INDEX IF NOT EXISTS idx_saved_sounds_user ON user_saved_sounds (user_id, created_at);
