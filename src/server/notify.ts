import type { NotificationTarget, NotificationType } from '../shared/wire/notifications.ts';
import type { DatabaseBinding, PreparedStatement, SqlValue } from './bindings.ts';
import { newId } from './ids.ts';

export interface NewNotification {
  /** Made here unless the caller needs a telling one. A second row with the same id is left out. */
  id?: string;
  recipientId: string;
  actorId: string;
  type: NotificationType;
  text: string;
  targetType: NotificationTarget;
  targetId: string;
}

interface Terms {
  /** Writes nothing unless the statement before it changed a row. */
  onlyIfChanged?: boolean;
  /** Writes nothing unless this SQL condition holds; `values` are those of its placeholders. */
  onlyIf?: string;
  values?: SqlValue[];
}

const COLUMNS = 'id, recipient_id, actor_id, type, text, target_type, target_id, is_read, created_at';

/** The insert of one notification, for a batch. */
export function notificationStatement(db: DatabaseBinding, row: NewNotification, terms: Terms = {}): PreparedStatement {
  const { onlyIfChanged, onlyIf = onlyIfChanged ? 'changes() > 0' : 'TRUE', values = [] } = terms;
  const { id = newId('notif'), recipientId, actorId, type, text, targetType, targetId } = row;
  return db
    .prepare(`INSERT OR IGNORE INTO notifications (${COLUMNS}) SELECT ?, ?, ?, ?, ?, ?, ?, 0, ? WHERE ${onlyIf}`)
    .bind(id, recipientId, actorId, type, text, targetType, targetId, Date.now(), ...values);
}

export async function notify(db: DatabaseBinding, row: NewNotification, terms?: Terms): Promise<void> {
  await notificationStatement(db, row, terms).run();
}
