/*
 * Handles reacting to a message and reporting one. Both handlers load the message with the
 * caller's id before they read the body, so a message the caller cannot reach is refused first. A
 * reaction is then toggled in one database batch and broadcast to the conversation, while a report
 * is stored without a broadcast.
 */
import { newId } from '../../../server/ids.ts';
import { MESSAGE_REPORT_REASONS, type MessageReportResult, REACTIONS, type ToggledReaction } from '../../../shared/wire/messages.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { readObject } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { findMessage, messagingError, ownsConversation, requireSafeId } from './access.ts';
import { broadcastMessageChange } from './events.ts';

const MAX_DETAILS = 1_000;

/** Sets the caller's single reaction to a message. Sending the same reaction again removes it. */
export async function toggleReaction(call: MemberCall): Promise<Response> {
  const { request, db, userId, params } = call;
  const message = await findMessage(db.db, params.messageId ?? '', userId);
  // A block does not stop a reaction here. The conversation is also needed later for the
  // broadcast.
  const conversation = await ownsConversation(db.db, message.conversation_id, userId, { blocks: false });
  if (message.deleted_at) throw messagingError(400, 'Deleted messages cannot be reacted to.');
  const requested = (await readObject(request))?.reaction;
  const reaction = REACTIONS.find((key) => key === requested);
  if (!reaction) throw messagingError(400, 'Unsupported reaction.');

  // The order matters, because `changes()` counts the rows removed by the DELETE just before it.
  // With 'love' stored, another 'love' deletes one row and the INSERT selects nothing. A different
  // reaction deletes nothing, so the upsert replaces the stored one.
  const [, set] = await db.db.batch([
    db.db.prepare('DELETE FROM message_reactions WHERE message_id = ? AND user_id = ? AND reaction = ?').bind(message.id, userId, reaction),
    db.db
      .prepare(
        `INSERT INTO message_reactions (message_id, user_id, reaction, created_at) SELECT ?, ?, ?, ? WHERE changes() = 0
         ON CONFLICT (message_id, user_id) DO UPDATE SET reaction = excluded.reaction, created_at = excluded.created_at`,
      )
      .bind(message.id, userId, reaction, Date.now()),
  ]);
  await broadcastMessageChange(call, conversation, 'message:reaction', message.id);
  // Only the second statement's count is used: 1 means the reaction is now set, 0 means it was
  // removed.
  return successResponse({ messageId: message.id, reaction, active: Boolean(set?.meta.changes) } satisfies ToggledReaction);
}

/** Stores a report for moderators, at most one per user and message. */
export async function reportMessage({ request, db, userId, params }: MemberCall): Promise<Response> {
  const message = await findMessage(db.db, requireSafeId(params.messageId, 'Invalid message reference.'), userId);
  if (message.sender_id === userId) throw messagingError(400, 'You cannot report your own message.');
  const body = await readObject(request);
  const reason = MESSAGE_REPORT_REASONS.find((key) => key === body?.reason);
  if (!reason) throw messagingError(400, 'Choose a valid report reason.');
  const details = typeof body?.details === 'string' ? body.details.trim().slice(0, MAX_DETAILS) : '';

  const id = newId('report');
  // On a conflict no row is written and the new id is dropped, so the reply below has to look up
  // the id of the earlier report.
  const reported = await db.changeOne(
    `INSERT INTO message_reports (id, reporter_id, message_id, reported_user_id, reason, details, created_at)
     VALUES (?, ?, ?, ?, ?, ?, ?) ON CONFLICT DO NOTHING`,
    id,
    userId,
    message.id,
    message.sender_id,
    reason,
    details || null,
    Date.now(),
  );
  if (reported) return successResponse({ id, reported } satisfies MessageReportResult, 201);
  const sql = 'SELECT id FROM message_reports WHERE reporter_id = ? AND message_id = ?';
  const earlier = await db.first<{ id: string }>(sql, userId, message.id);
  return successResponse({ id: earlier?.id ?? '', alreadyReported: true } satisfies MessageReportResult);
}
