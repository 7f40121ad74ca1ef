-- Removes text that its sender has since deleted or edited from the inbox previews.
UPDATE conversations SET last_message_text = COALESCE(
  (SELECT IIF(deleted_at IS NULL, message_text, 'This message was deleted') FROM direct_messages
   WHERE conversation_id = conversations.id ORDER BY created_at DESC LIMIT 1),
  last_message_text);
