import { EDIT_WINDOW_MS, type EditedMessage, MESSAGE_MAX_LENGTH } from '../../../shared/wire/messages.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { readObject } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { type OwnMessage, refusal } from './access.ts';
import { broadcastConversationEvent } from './events.ts';

export async function editMessage({ request, env, db, userId }: MemberCall, message: OwnMessage): Promise<Response> {
  const { id, conversation_id: conversationId, created_at: createdAt } = message;
  const deleted = refusal(400, 'Deleted messages cannot be edited.');
  if (message.sender_id !== userId) throw refusal(403, 'You can only edit your own messages.');
  if (message.deleted_at) throw deleted;
  const now = Date.now();
  if (now - createdAt > EDIT_WINDOW_MS) throw refusal(403, 'Messages can only be edited within 5 minutes of sending.');
  const body = await readObject(request);
  const text = typeof body?.text === 'string' ? body.text.trim() : '';
  if (!text || text.length > MESSAGE_MAX_LENGTH) throw refusal(400, 'Enter a message of 1–5,000 characters.');

  // Always later than the message itself: by the equal time the inbox knows that its last message was never edited.
  const editedAt = Math.max(now, createdAt + 1);
  const [edited] = await db.db.batch([
    db.db
      .prepare(
        'UPDATE direct_messages SET message_text = ?, is_edited = 1, edited_at = ?, updated_at = ? WHERE id = ? AND deleted_at IS NULL',
      )
      .bind(text, editedAt, editedAt, id),
    db.db
      .prepare('UPDATE conversations SET last_message_text = ?, last_message_at = ? WHERE id = ? AND last_message_at = ? AND changes() = 1')
      .bind(text, editedAt, conversationId, createdAt),
  ]);
  if (edited?.meta.changes !== 1) throw deleted;
  await broadcastConversationEvent(env, conversationId, { type: 'message:edited', messageId: id, senderId: userId });
  return successResponse({ id, text, editedAt } satisfies EditedMessage);
}

/** Empties the message and keeps its place in the thread. */
export async function deleteMessage({ env, db, userId }: MemberCall, message: OwnMessage): Promise<Response> {
  const { id, conversation_id: conversationId } = message;
  if (message.sender_id !== userId) throw refusal(403, 'You can only delete your own messages.');
  await db.change(
    `UPDATE direct_messages SET message_text = '', media_url = NULL, media_type = NULL, deleted_at = ?1, updated_at = ?1
     WHERE id = ?2 AND deleted_at IS NULL`,
    Date.now(),
    id,
  );
  await broadcastConversationEvent(env, conversationId, { type: 'message:deleted', messageId: id, senderId: userId });
  return successResponse({ id, deleted: true });
}
