-- Finds the message that carries an attachment by the key in its address, whatever host the address names.
CREATE INDEX IF NOT EXISTS idx_messages_media
  ON direct_messages (conversation_id, sender_id, substr(media_url, instr(media_url, '/media/users/') + 7)) WHERE media_url IS NOT NULL;

-- With the deletion in it, unread messages are counted in the index alone.
DROP INDEX IF EXISTS idx_messages_unread;
CREATE INDEX idx_messages_unread ON direct_messages (recipient_id, conversation_id, deleted_at) WHERE is_read = 0;
