-- A repeated like, follow, message or comment replaces its earlier notification. Tips are not merged: each has its own amount.
DROP INDEX IF EXISTS idx_notifications_unread;
DELETE FROM notifications WHERE rowid IN (
  SELECT row FROM (
    SELECT rowid AS row, ROW_NUMBER() OVER (PARTITION BY recipient_id, type, target_id, actor_id ORDER BY created_at DESC, rowid DESC) AS age
    FROM notifications WHERE type <> 'tip' AND target_id IS NOT NULL AND actor_id IS NOT NULL)
  WHERE age > 1);
CREATE UNIQUE INDEX idx_notifications_replaced ON notifications (recipient_id, type, target_id, actor_id) WHERE type <> 'tip';

-- With the actor in the index, unread notifications from blocked users are counted without reading the table.
CREATE INDEX idx_notifications_unread ON notifications (recipient_id, actor_id) WHERE is_read = 0;
