import type { Row } from '../../../server/bindings.ts';
import { avatarSql } from '../../../server/data/avatar.ts';
import { parseJson, wholeNumber } from '../../../server/values.ts';
import { DELETED_TEXT, type MessageRecord } from '../../../shared/wire/messages.ts';
import { getFeedAvatarUrl } from '../../avatarUrl.ts';
import { currentMediaUrl } from '../../media/ownMediaUrl.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { successResponse } from '../../utils.ts';
import type { OwnConversation } from './access.ts';
import { broadcastConversationEvent, broadcastInboxEvent } from './events.ts';
import { linkForViewer } from './mediaLinks.ts';

type SenderFields = 'sender_username' | 'sender_name' | 'sender_avatar' | 'sender_video_avatar';
type StoredMessage = Omit<MessageRecord, SenderFields | 'reactions' | 'reply_to'> & { quote_json: string | null };
type Sender = Pick<MessageRecord, SenderFields> & { id: string };

const QUOTE_LENGTH = 200;

const PAGE = `SELECT m.id, m.conversation_id, m.sender_id, m.recipient_id, m.message_text, m.media_url, m.media_type, m.message_type,
    m.is_read, m.created_at, m.updated_at, m.is_edited, m.edited_at, m.deleted_at, m.reply_to_id, m.forwarded_from_id,
    IIF(m.sender_id = ?1, m.idempotency_key, NULL) AS idempotency_key,
    (SELECT json_group_array(json_object('reaction', r.reaction, 'userId', r.user_id)) FROM message_reactions r
      WHERE r.message_id = m.id) AS reactions_json,
    (SELECT json_object('senderId', q.sender_id, 'type', q.message_type,
        'text', IIF(q.deleted_at IS NULL, substr(q.message_text, 1, ${QUOTE_LENGTH}), '${DELETED_TEXT}'))
      FROM direct_messages q WHERE q.id = m.reply_to_id) AS quote_json
  FROM direct_messages m WHERE m.conversation_id = ?2 AND m.created_at < ?3 ORDER BY m.created_at DESC LIMIT ?4`;

const SENDERS = `SELECT id, username AS sender_username, display_name AS sender_name, ${avatarSql('u')} AS sender_avatar,
    video_avatar_url AS sender_video_avatar FROM users u WHERE id IN (?, ?)`;

/** Reads a page and marks the caller's messages as read in one batch, so that a message arriving in between stays unread. */
async function readPage({ url, db, userId }: MemberCall, { id, partnerId }: OwnConversation) {
  const query = url.searchParams;
  const before = wholeNumber(query.get('before'), Number.MAX_SAFE_INTEGER, 0);
  const limit = wholeNumber(query.get('limit'), 50, 1, 100);
  const [page, senders, marked] = await db.db.batch<Row>([
    db.db.prepare(PAGE).bind(userId, id, before, limit),
    db.db.prepare(SENDERS).bind(userId, partnerId),
    db.db.prepare('UPDATE direct_messages SET is_read = 1 WHERE conversation_id = ? AND recipient_id = ? AND is_read = 0').bind(id, userId),
    db.conversationReadStatement(userId, partnerId),
  ]);
  return {
    messages: (page?.results ?? []) as unknown as StoredMessage[],
    senders: (senders?.results ?? []) as unknown as Sender[],
    markedRead: (marked?.meta.changes ?? 0) > 0,
  };
}

/** A page of the thread, oldest first. */
export async function showThread(call: MemberCall, conversation: OwnConversation): Promise<Response> {
  const { env, userId, origin } = call;
  const { messages, senders, markedRead } = await readPage(call, conversation);
  if (markedRead) {
    await broadcastConversationEvent(env, conversation.id, { type: 'messages:read' });
    await broadcastInboxEvent(env, userId, { type: 'inbox:messages:read' });
  }

  const sendersById = new Map(
    senders.map(({ id, ...sender }) => [
      id,
      {
        ...sender,
        sender_avatar: getFeedAvatarUrl(sender.sender_avatar, id, origin) || null,
        sender_video_avatar: currentMediaUrl(sender.sender_video_avatar, origin) || null,
      },
    ]),
  );
  const toRecord = async ({ quote_json: quote, ...row }: StoredMessage) => {
    const { sender_id: senderId, media_url: url, deleted_at: deletedAt } = row;
    return {
      ...row,
      message_text: deletedAt ? DELETED_TEXT : row.message_text,
      media_url: deletedAt ? null : await linkForViewer(call, userId, { url, senderId, conversationId: conversation.id }),
      ...sendersById.get(senderId),
      reactions: parseJson(row.reactions_json, []),
      reply_to: parseJson(quote, null),
    };
  };
  return successResponse(await Promise.all(messages.reverse().map(toRecord)));
}
