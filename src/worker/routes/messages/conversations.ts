import { avatarSql } from '../../../server/data/avatar.ts';
import { badgeSql } from '../../../server/data/badge.ts';
import { notBlockedSql } from '../../../server/data/blocks.ts';
import type { KelumiDatabase } from '../../../server/db.ts';
import { newId } from '../../../server/ids.ts';
import { wholeNumber } from '../../../server/values.ts';
import { CONVERSATION_PAGE, type ConversationRecord, type OpenedConversation } from '../../../shared/wire/messages.ts';
import { getFeedAvatarUrl } from '../../avatarUrl.ts';
import { currentMediaUrl } from '../../media/ownMediaUrl.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { successResponse } from '../../utils.ts';
import { messagingError, requireSafeId, unavailable } from './access.ts';

const LATEST_FIRST = 'ORDER BY COALESCE(c.last_message_at, c.created_at) DESC, c.id DESC';
const IS_OPEN = notBlockedSql('c.participant_one_id', 'c.participant_two_id');

/** The conversations that the badge counts. The list contains them however old they are, so that the user can always clear the badge. */
const UNREAD = `FROM (SELECT conversation_id, COUNT(*) AS unread FROM direct_messages
    WHERE recipient_id = ?1 AND is_read = 0 AND deleted_at IS NULL GROUP BY conversation_id) m
  JOIN conversations c ON c.id = m.conversation_id WHERE ${IS_OPEN}`;

export async function countUnread({ db, userId }: MemberCall): Promise<Response> {
  const row = await db.first(`SELECT SUM(m.unread) AS n ${UNREAD}`, userId);
  return successResponse({ count: Number(row?.n ?? 0) });
}

/** More than the time between two machines' clocks, or the extra milliseconds in a burst of messages. */
export const CLOCK_TOLERANCE_MS = 60_000;

/**
 * Moves conversations from the future to the present. Their last message was sent while the server's clock was ahead, and would
 * keep them on top until that time comes. The messages keep their dates: should the clock be behind now, those are the right ones.
 */
async function correctFutureDates(db: KelumiDatabase, rows: ConversationRecord[]): Promise<void> {
  const now = Date.now();
  const ahead = rows.filter((row) => Number(row.last_message_at) > now + CLOCK_TOLERANCE_MS);
  if (ahead.length === 0) return;
  const sql = 'UPDATE conversations SET last_message_at = ? WHERE id = ? AND last_message_at = ?';
  await db.db.batch(ahead.map((row, index) => db.db.prepare(sql).bind(now - 1 - index, row.id, row.last_message_at)));
  for (const [index, row] of ahead.entries()) row.last_message_at = now - 1 - index;
}

/**
 * The latest 100 conversations and the latest 500 with unread messages. With `before`, the 100 up to that time. A page may repeat
 * the last one of the page before it.
 */
export async function listConversations({ url, db, userId, origin }: MemberCall): Promise<Response> {
  const before = wholeNumber(url.searchParams.get('before'), Number.MAX_SAFE_INTEGER, 0);
  const rows = await db.list<ConversationRecord>(
    `SELECT c.id, c.participant_one_id, c.participant_two_id, c.last_message_text, c.last_message_at, c.created_at, u.id AS partner_id,
       u.username AS partner_username, u.display_name AS partner_name, ${avatarSql('u')} AS partner_avatar,
       u.video_avatar_url AS partner_video_avatar,
       (SELECT COUNT(*) FROM direct_messages m WHERE m.recipient_id = ?1 AND m.conversation_id = c.id AND m.is_read = 0
         AND m.deleted_at IS NULL) AS unread_count, ${badgeSql('u')} AS partner_is_verified
     FROM (SELECT id FROM (SELECT c.id FROM conversations c WHERE (c.participant_one_id = ?1 OR c.participant_two_id = ?1) AND ${IS_OPEN}
         AND COALESCE(c.last_message_at, c.created_at) <= ?2 ${LATEST_FIRST} LIMIT ${CONVERSATION_PAGE})
       UNION SELECT id FROM (SELECT c.id ${UNREAD} AND ?2 = ${Number.MAX_SAFE_INTEGER} ${LATEST_FIRST} LIMIT 500)) listed
     CROSS JOIN conversations c ON c.id = listed.id
     CROSS JOIN users u ON u.id = CASE ?1 WHEN c.participant_one_id THEN c.participant_two_id ELSE c.participant_one_id END
     ${LATEST_FIRST}`,
    userId,
    before,
  );
  await correctFutureDates(db, rows);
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
