import type { DatabaseBinding, PreparedStatement } from './bindings.ts';
import { newId } from './ids.ts';

export interface NewNotification {
  /** Made here unless the caller needs a telling one. A second row with the same id is left out. */
  id?: string;
  recipientId: string;
  actorId: string;
  type: 'follow' | 'like' | 'comment' | 'message' | 'tip';
  text: string;
  targetType: 'profile' | 'post' | 'reel' | 'comment' | 'conversation';
  targetId: string;
}

const COLUMNS = 'id, recipient_id, actor_id, type, text, target_type, target_id, is_read, created_at';

/**
 * The insert of one notification, for a batch. With `onlyIfChanged` it writes nothing unless the statement before it
 * changed a row.
 */
export function notificationStatement(db: DatabaseBinding, row: NewNotification, { onlyIfChanged = false } = {}): PreparedStatement {
  return db
    .prepare(
      `INSERT OR IGNORE INTO notifications (${COLUMNS}) SELECT ?, ?, ?, ?, ?, ?, ?, 0, ? ${onlyIfChanged ? 'WHERE changes() > 0' : ''}`,
    )
    .bind(row.id ?? newId('notif'), row.recipientId, row.actorId, row.type, row.text, row.targetType, row.targetId, Date.now());
}

export async function notify(db: DatabaseBinding, row: NewNotification): Promise<void> {
  await notificationStatement(db, row).run();
}
