-- A covering index for user search, which avoids reading rows with inline images. Replaced in 0029.
CREATE INDEX IF NOT EXISTS idx_users_search ON users (status, username, display_name, id);
