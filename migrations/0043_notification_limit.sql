-- Only likes and follows are merged, because they can be undone and repeated. Of the messages and of the comments that one user sends
-- another, the newest 20 keep their notifications, so that nobody can push those of others out of the list.
DROP INDEX idx_notifications_replaced;
CREATE UNIQUE INDEX idx_notifications_replaced ON notifications (recipient_id, type, target_id, actor_id) WHERE type IN ('like', 'follow');
CREATE INDEX idx_notifications_actor ON notifications (recipient_id, actor_id, type, created_at);
-- Lists read the newest messages and the newest others.
DROP INDEX idx_notifications_recipient;
CREATE INDEX idx_notifications_recipient ON notifications (recipient_id, (type = 'message'), created_at DESC);

CREATE TRIGGER notifications_insert AFTER INSERT ON notifications WHEN new.type IN ('message', 'comment')
BEGIN
  DELETE FROM notifications WHERE rowid IN (
    SELECT rowid FROM notifications WHERE recipient_id = new.recipient_id AND actor_id = new.actor_id AND type = new.type
    ORDER BY created_at DESC, rowid DESC LIMIT -1 OFFSET 20);
END;
