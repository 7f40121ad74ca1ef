-- The search index over active users, written only by the triggers below.
-- LOWER folds A to Z only, exactly as LIKE does, so the index finds what LIKE matches.
CREATE TABLE user_search (
  id INTEGER PRIMARY KEY,                              -- the rowid in user_search_text (rowids of users can change in a VACUUM)
  user_id TEXT NOT NULL UNIQUE,
  handle TEXT NOT NULL,
  name TEXT NOT NULL
);

-- The text is the handle, the name and two spaces. The spaces make every character the start of a trigram,
-- so a query of one or two characters is a range of user_search_trigrams.
CREATE VIRTUAL TABLE user_search_text USING fts5(text, content = '', contentless_delete = 1, tokenize = 'trigram case_sensitive 1');
CREATE VIRTUAL TABLE user_search_trigrams USING fts5vocab(user_search_text, instance);

INSERT INTO user_search (user_id, handle, name) SELECT id, LOWER(username), LOWER(display_name) FROM users WHERE status = 'active';
INSERT INTO user_search_text (rowid, text) SELECT id, handle || ' ' || name || '  ' FROM user_search;

CREATE INDEX idx_user_search_name ON user_search (name, user_id, handle);
CREATE INDEX idx_user_search_handle ON user_search (handle);
-- Handles with the same first one or two characters, in name order.
CREATE INDEX idx_user_search_initial ON user_search (substr(handle, 1, 1), name, user_id, handle);
CREATE INDEX idx_user_search_initials ON user_search (substr(handle, 1, 2), name, user_id, handle);
DROP INDEX IF EXISTS idx_users_search;

CREATE TRIGGER user_search_text_insert AFTER INSERT ON user_search
BEGIN
  INSERT INTO user_search_text (rowid, text) VALUES (new.id, new.handle || ' ' || new.name || '  ');
END;

CREATE TRIGGER user_search_text_delete AFTER DELETE ON user_search
BEGIN
  DELETE FROM user_search_text WHERE rowid = old.id;
END;

CREATE TRIGGER user_search_insert AFTER INSERT ON users WHEN new.status = 'active'
BEGIN
  INSERT INTO user_search (user_id, handle, name) VALUES (new.id, LOWER(new.username), LOWER(new.display_name));
END;

CREATE TRIGGER user_search_update AFTER UPDATE OF username, display_name, status ON users
BEGIN
  DELETE FROM user_search WHERE user_id = old.id;
  INSERT INTO user_search (user_id, handle, name) SELECT new.id, LOWER(new.username), LOWER(new.display_name) WHERE new.status = 'active';
END;

CREATE TRIGGER user_search_delete AFTER DELETE ON users
BEGIN
  DELETE FROM user_search WHERE user_id = old.id;
END;
