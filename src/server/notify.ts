import type { NotificationTarget, NotificationType } from '../shared/wire/notifications.ts';
import type { DatabaseBinding, PreparedStatement, SqlValue } from './bindings.ts';
import { newId } from './ids.ts';

export interface NewNotification {
  /** Random by default. A tip's id deduplicates, because a second row with the same id is ignored. */
  id?: string;
  recipientId: string;
  actorId: string;
  type: NotificationType;
  text: string;
  targetType: NotificationTarget;
  targetId: string;
}

interface Conditions {
  /** Writes nothing unless the batch's previous statement changed a row. */
  onlyIfChanged?: boolean;
  /** Writes nothing unless this SQL condition holds; `values` fills its placeholders. */
  onlyIf?: string;
  values?: SqlValue[];
}

const COLUMNS = 'id, recipient_id, actor_id, type, text, target_type, target_id, is_read, created_at';

/**
 * A repeated like or follow replaces its earlier notification, and is unread and newest again. Which types do so is up to the index
 * `idx_notifications_replaced`. All others keep their own; a trigger limits those of messages and comments.
 */
const REPLACE = `ON CONFLICT (id) DO NOTHING
  ON CONFLICT DO UPDATE SET id = excluded.id, text = excluded.text, is_read = 0, created_at = excluded.created_at`;

/** Prepares the insert of a notification, for use in a batch. */
export function notificationStatement(db: DatabaseBinding, row: NewNotification, conditions: Conditions = {}): PreparedStatement {
  const { onlyIfChanged, onlyIf = onlyIfChanged ? 'changes() > 0' : 'TRUE', values = [] } = conditions;
  const { id = newId('notif'), recipientId, actorId, type, text, targetType, targetId } = row;
  return db
    .prepare(`INSERT INTO notifications (${COLUMNS}) SELECT ?, ?, ?, ?, ?, ?, ?, 0, ? WHERE ${onlyIf} ${REPLACE}`)
    .bind(id, recipientId, actorId, type, text, targetType, targetId, Date.now(), ...values);
}

export async function notify(db: DatabaseBinding, row: NewNotification, conditions?: Conditions): Promise<void> {
  await notificationStatement(db, row, conditions).run();
}
