-- Finds the message of an attachment by the storage key in its URL, whatever the host of the URL.
CREATE INDEX IF NOT EXISTS idx_messages_media
  ON direct_messages (conversation_id, sender_id, substr(media_url, instr(media_url, '/media/users/') + 7)) WHERE media_url IS NOT NULL;

-- Includes deleted_at, so that the index covers the unread count.
DROP INDEX IF EXISTS idx_messages_unread;
CREATE INDEX idx_messages_unread ON direct_messages (recipient_id, conversation_id, deleted_at) WHERE is_read = 0;
