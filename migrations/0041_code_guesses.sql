-- Guesses at mailed codes, which are limited per client. Rows older than an hour are deleted.
CREATE TABLE code_guesses (
  id INTEGER PRIMARY KEY,
  client TEXT NOT NULL,                                -- its network address
  target TEXT NOT NULL,                                -- the reset's target hash, or the id of the user who confirms an address
  created_at INTEGER NOT NULL
);
CREATE INDEX idx_code_guesses_client ON code_guesses (client, created_at);
