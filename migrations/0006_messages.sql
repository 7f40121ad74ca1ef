CREATE TABLE IF NOT EXISTS conversations (
  id TEXT PRIMARY KEY NOT NULL,
  participant_one_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,    -- the smaller id
  participant_two_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  last_message_text TEXT,
  last_message_at INTEGER,
  created_at INTEGER NOT NULL,
  UNIQUE (participant_one_id, participant_two_id),     -- insert or ignore, then read the pair back
  CHECK (participant_one_id < participant_two_id)
);
CREATE INDEX IF NOT EXISTS idx_conversations_two ON conversations (participant_two_id);

CREATE TABLE IF NOT EXISTS direct_messages (
  id TEXT PRIMARY KEY NOT NULL,
  conversation_id TEXT NOT NULL REFERENCES conversations(id) ON DELETE CASCADE,
  sender_id TEXT NOT NULL,
  recipient_id TEXT NOT NULL,
  message_text TEXT NOT NULL,
  media_url TEXT,
  media_type TEXT,
  message_type TEXT NOT NULL DEFAULT 'text',
  is_read INTEGER NOT NULL DEFAULT 0,
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL,
  is_edited INTEGER NOT NULL DEFAULT 0,
  edited_at INTEGER,
  deleted_at INTEGER,
  reply_to_id TEXT,
  forwarded_from_id TEXT
);
CREATE INDEX IF NOT EXISTS idx_messages_conversation ON direct_messages (conversation_id, created_at DESC);
CREATE INDEX IF NOT EXISTS idx_messages_unread ON direct_messages (recipient_id, conversation_id) WHERE is_read = 0;

CREATE TABLE IF NOT EXISTS message_reactions (
  message_id TEXT NOT NULL REFERENCES direct_messages(id) ON DELETE CASCADE,
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  reaction TEXT NOT NULL,
  created_at INTEGER NOT NULL,
  PRIMARY KEY (message_id, user_id)
);

CREATE TABLE IF NOT EXISTS message_reports (
  id TEXT PRIMARY KEY NOT NULL,
  reporter_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  message_id TEXT NOT NULL,
  reported_user_id TEXT NOT NULL,
  reason TEXT NOT NULL,
  details TEXT,
  created_at INTEGER NOT NULL,
  UNIQUE (reporter_id, message_id)
);
