import { avatarSql } from '../../../server/data/avatar.ts';
import { newId } from '../../../server/ids.ts';
import type { ConversationRecord, OpenedConversation } from '../../../shared/wire/messages.ts';
import { getFeedAvatarUrl } from '../../avatarUrl.ts';
import { currentMediaUrl } from '../../media/ownMediaUrl.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { requestOrigin } from '../../origin.ts';
import { successResponse } from '../../utils.ts';
import { messagingError, requireSafeId, unavailable } from './access.ts';

const LATEST_FIRST = 'ORDER BY COALESCE(c.last_message_at, c.created_at) DESC, c.id DESC';

/** Also counts the messages of conversations that a block hides. */
export async function countUnread({ db, userId }: MemberCall): Promise<Response> {
  const row = await db.first(
    'SELECT COUNT(*) AS n FROM direct_messages WHERE recipient_id = ? AND is_read = 0 AND deleted_at IS NULL',
    userId,
  );
  return successResponse({ count: Number(row?.n ?? 0) });
}

export async function listConversations({ request, env, db, userId }: MemberCall): Promise<Response> {
  const rows = await db.list<ConversationRecord>(
    `SELECT c.id, c.participant_one_id, c.participant_two_id, c.last_message_text, c.last_message_at, c.created_at, u.id AS partner_id,
       u.username AS partner_username, u.display_name AS partner_name, ${avatarSql('u')} AS partner_avatar,
       u.video_avatar_url AS partner_video_avatar,
       (SELECT COUNT(*) FROM direct_messages m WHERE m.recipient_id = ?1 AND m.conversation_id = c.id AND m.is_read = 0
         AND m.deleted_at IS NULL) AS unread_count
     FROM (SELECT c.* FROM conversations c WHERE (c.participant_one_id = ?1 OR c.participant_two_id = ?1)
         AND NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocker_id = c.participant_one_id AND blocked_id = c.participant_two_id)
         AND NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocker_id = c.participant_two_id AND blocked_id = c.participant_one_id)
       ${LATEST_FIRST} LIMIT 100) c
     CROSS JOIN users u ON u.id = CASE ?1 WHEN c.participant_one_id THEN c.participant_two_id ELSE c.participant_one_id END
     ${LATEST_FIRST}`,
    userId,
  );
  const origin = requestOrigin(request, env);
  for (const row of rows) {
    row.partner_avatar = getFeedAvatarUrl(row.partner_avatar, row.partner_id, origin) || null;
    row.partner_video_avatar = currentMediaUrl(row.partner_video_avatar, origin) || null;
  }
  return successResponse(rows);
}

/** Finds or creates the pair's conversation. The unique key keeps it single when both users open it at once. */
export async function startConversation({ db, userId, params }: MemberCall): Promise<Response> {
  const invalid = 'Choose a valid user to message.';
  const partnerId = requireSafeId(params.userId, invalid);
  if (partnerId === userId) throw messagingError(400, invalid);
  const partner = await db.first("SELECT 1 FROM users WHERE id = ? AND status = 'active'", partnerId);
  if (!partner) throw messagingError(404, 'User not found.');
  if (await db.isBlockedEitherDirection(userId, partnerId)) throw unavailable();

  const [one = '', two = ''] = [userId, partnerId].sort();
  const created = await db.changeOne(
    'INSERT INTO conversations (id, participant_one_id, participant_two_id, created_at) VALUES (?, ?, ?, ?) ON CONFLICT DO NOTHING',
    newId('conv'),
    one,
    two,
    Date.now(),
  );
  const found = await db.first<{ id: string }>(
    'SELECT id FROM conversations WHERE participant_one_id = ? AND participant_two_id = ?',
    one,
    two,
  );
  if (!found) throw new Error('The conversation could not be read back.');
  return successResponse({ id: found.id, created } satisfies OpenedConversation, created ? 201 : 200);
}
