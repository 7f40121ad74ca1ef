-- Holds all that the search for people reads, so that it never walks through rows with pictures in them.
CREATE INDEX IF NOT EXISTS idx_users_search ON users (status, username, display_name, id);
