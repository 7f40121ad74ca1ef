/*
 * Lets a sender edit or delete one direct message that the caller has already looked up together
 * with its conversation. The cheap checks come first, then one batch changes the message row and,
 * if that message is the latest, the conversation's inbox preview. After the batch the change is
 * broadcast to the room, which stays silent when `isBlocked` is set.
 */
import { DELETED_TEXT, EDIT_WINDOW_MS, type EditedMessage, MESSAGE_MAX_LENGTH } from '../../../shared/wire/messages.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { readObject } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { messagingError, type OwnConversation, type OwnMessage } from './access.ts';
import { broadcastMessageChange } from './events.ts';

/** Matches conversation ?1 if message ?2 is its latest, and so the one that the inbox previews. */
const PREVIEWS_MESSAGE = 'id = ?1 AND ?2 = (SELECT id FROM direct_messages WHERE conversation_id = ?1 ORDER BY created_at DESC LIMIT 1)';

export async function editMessage(call: MemberCall, message: OwnMessage, conversation: OwnConversation): Promise<Response> {
  const { request, db, userId } = call;
  const { id, conversation_id: conversationId, created_at: createdAt } = message;
  // Built ahead because it is thrown twice: for a message known to be deleted, and for one deleted
  // while the edit was under way.
  const deleted = messagingError(400, 'Deleted messages cannot be edited.');
  if (message.sender_id !== userId) throw messagingError(403, 'You can only edit your own messages.');
  if (message.deleted_at) throw deleted;
  const now = Date.now();
  if (now - createdAt > EDIT_WINDOW_MS) throw messagingError(403, 'Messages can only be edited within 5 minutes of sending.');
  const body = await readObject(request);
  // A missing or non-string text becomes '' and fails the same check as a blank one.
  const text = typeof body?.text === 'string' ? body.text.trim() : '';
  if (!text || text.length > MESSAGE_MAX_LENGTH) throw messagingError(400, 'Enter a message of 1–5,000 characters.');

  // Only the first edit moves a conversation up in the inbox. Equal timestamps mean "never edited", so an edit must be later.
  const editedAt = Math.max(now, createdAt + 1);
  // The order matters: `changes()` in the second statement is the row count of the first, so an
  // edit that hits no row leaves the preview alone. Created at 1000 and edited at 5000,
  // `last_message_at` goes from 1000 to 5000; another edit at 9000 finds 5000 instead of 1000 and
  // keeps it.
  const [edited] = await db.db.batch([
    db.db
      .prepare(
        'UPDATE direct_messages SET message_text = ?, is_edited = 1, edited_at = ?, updated_at = ? WHERE id = ? AND deleted_at IS NULL',
      )
      .bind(text, editedAt, editedAt, id),
    db.db
      .prepare(
        `UPDATE conversations SET last_message_text = ?3, last_message_at = IIF(last_message_at = ?4, ?5, last_message_at)
         WHERE changes() = 1 AND ${PREVIEWS_MESSAGE}`,
      )
      .bind(conversationId, id, text, createdAt, editedAt),
  ]);
  // No changed row means that a deletion came between the lookup and this batch.
  if (!edited?.meta.changes) throw deleted;
  await broadcastMessageChange(call, conversation, 'message:edited', id);
  return successResponse({ id, text, editedAt } satisfies EditedMessage);
}

/** Erases the message's content, also from the inbox preview. The row stays as a placeholder in the thread. */
export async function deleteMessage(call: MemberCall, message: OwnMessage, conversation: OwnConversation): Promise<Response> {
  const { db, userId } = call;
  const { id, conversation_id: conversationId } = message;
  if (message.sender_id !== userId) throw messagingError(403, 'You can only delete your own messages.');
  // A repeated deletion keeps the first `deleted_at` and writes the same preview text again.
  await db.db.batch([
    db.db
      .prepare(
        `UPDATE direct_messages SET message_text = '', media_url = NULL, media_type = NULL, deleted_at = ?1, updated_at = ?1
         WHERE id = ?2 AND deleted_at IS NULL`,
      )
      .bind(Date.now(), id),
    db.db.prepare(`UPDATE conversations SET last_message_text = ?3 WHERE ${PREVIEWS_MESSAGE}`).bind(conversationId, id, DELETED_TEXT),
  ]);
  await broadcastMessageChange(call, conversation, 'message:deleted', id);
  return successResponse({ id, deleted: true });
}
