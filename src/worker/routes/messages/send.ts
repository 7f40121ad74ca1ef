import type { Row } from '../../../server/bindings.ts';
import { newId } from '../../../server/ids.ts';
import { notify } from '../../../server/notify.ts';
import {
  MESSAGE_MAX_LENGTH,
  MESSAGE_MEDIA_KINDS,
  MESSAGE_TYPES,
  type MessageMediaKind,
  type MessageType,
  type SentMessage,
} from '../../../shared/wire/messages.ts';
import { requireBucket } from '../../media/mediaBucket.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { requestOrigin } from '../../origin.ts';
import { readObject } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { isSafeId, messagingError, type OwnConversation, requireSafeId } from './access.ts';
import { broadcastConversationEvent, broadcastInboxEvent } from './events.ts';
import { linkForViewer, readMediaUrl } from './mediaLinks.ts';

/** Checked before parsing, because parsing a huge URL blocks the process. It leaves room for a ticket in the query. */
const MAX_URL_LENGTH = 4_096;

/** The text of a message that has none, shown in the thread and in the inbox. */
const PLACEHOLDERS: Partial<Record<MessageType, string>> = {
  voice: 'Voice message',
  image: 'Image',
  video: 'Video',
  gif: 'GIF',
  sticker: 'Sticker',
};

const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');
const isOneOf = <T extends string>(list: readonly T[], value: string): value is T => list.some((item) => item === value);

function readContent(body: Row) {
  const mediaType = typeof body.mediaType === 'string' ? body.mediaType : '';
  const type = typeof body.type === 'string' ? body.type : mediaType === 'audio' ? 'voice' : 'text';
  if (!isOneOf(MESSAGE_TYPES, type)) throw messagingError(400, 'Unsupported message type.');
  if (mediaType && !isOneOf(MESSAGE_MEDIA_KINDS, mediaType)) throw messagingError(400, 'Unsupported attachment type.');
  const text = trimmed(body.text);
  const mediaUrl = trimmed(body.mediaUrl);
  if (!text && !mediaUrl && type !== 'status_reaction') throw messagingError(400, 'A message must contain text or media.');
  if (text.length > MESSAGE_MAX_LENGTH) throw messagingError(400, 'Messages cannot exceed 5,000 characters.');
  return { type, mediaType: (mediaType || null) as MessageMediaKind | null, text: text || PLACEHOLDERS[type] || ' ', mediaUrl };
}

/** Checks that the sender uploaded the attachment to this conversation, and returns the URL to store. */
async function requireAttachment({ request, env, userId }: MemberCall, conversationId: string, mediaUrl: string): Promise<string> {
  const bucket = requireBucket(env);
  if (mediaUrl.length > MAX_URL_LENGTH || !URL.canParse(mediaUrl)) throw messagingError(400, 'Choose a valid message attachment.');
  const url = new URL(mediaUrl);
  const media = readMediaUrl(url);
  if (url.origin !== requestOrigin(request, env) || media?.ownerId !== userId || media.conversationId !== conversationId)
    throw messagingError(403, 'Only media uploaded by you for this conversation can be attached.');
  if (!(await bucket.head(media.key))) throw messagingError(404, 'The uploaded attachment could not be found.');
  // A URL copied from the thread carries one viewer's ticket, which must not be stored.
  return url.origin + url.pathname;
}

async function readReply({ db }: MemberCall, conversationId: string, target: unknown): Promise<string | null> {
  if (target === undefined || target === null || target === '') return null;
  const id = requireSafeId(target, 'Invalid reply target.');
  const sql = 'SELECT 1 FROM direct_messages WHERE id = ? AND conversation_id = ? AND deleted_at IS NULL';
  if (!(await db.first(sql, id, conversationId))) throw messagingError(400, "The message you're replying to is unavailable.");
  return id;
}

/** Keeps `created_at` strictly increasing within a conversation, because it is the paging cursor. */
const INSERT = `INSERT INTO direct_messages (id, conversation_id, sender_id, recipient_id, message_text, media_url, media_type, message_type,
    is_read, created_at, updated_at, reply_to_id, forwarded_from_id)
  SELECT ?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, 0, time, time, ?10, ?11 FROM (SELECT MAX(?9, 1 + COALESCE(
    (SELECT created_at FROM direct_messages WHERE conversation_id = ?2 ORDER BY created_at DESC LIMIT 1), 0)) AS time)
  RETURNING created_at`;

export async function sendMessage(call: MemberCall, { id: conversationId, partnerId }: OwnConversation): Promise<Response> {
  const { request, env, db, userId } = call;
  const body = await readObject(request);
  if (!body) throw messagingError(400, 'Invalid message payload.');
  const { type, mediaType, text, mediaUrl } = readContent(body);
  const url = mediaUrl ? await requireAttachment(call, conversationId, mediaUrl) : null;
  const replyToId = await readReply(call, conversationId, body.replyToId);
  const forwardedFromId = isSafeId(body.forwardedFromId) ? body.forwardedFromId : null;

  const id = newId('msg');
  const [stored] = await db.db.batch<{ created_at: number }>([
    db.db.prepare(INSERT).bind(id, conversationId, userId, partnerId, text, url, mediaType, type, Date.now(), replyToId, forwardedFromId),
    db.db
      .prepare(
        `UPDATE conversations SET last_message_text = ?, last_message_at = (SELECT created_at FROM direct_messages WHERE id = ?)
         WHERE id = ?`,
      )
      .bind(text, id, conversationId),
  ]);

  await notify(db.db, {
    recipientId: partnerId,
    actorId: userId,
    type: 'message',
    text: 'sent you a message',
    targetType: 'conversation',
    targetId: conversationId,
  }).catch((error) => console.warn('Could not create message notification:', error));
  await broadcastConversationEvent(env, conversationId, { type: 'message:new', messageId: id, senderId: userId });
  await broadcastInboxEvent(env, partnerId, { type: 'inbox:message:new', messageId: id, senderId: userId });

  const sent: SentMessage = {
    id,
    conversationId,
    senderId: userId,
    recipientId: partnerId,
    text,
    mediaUrl: await linkForViewer(env, requestOrigin(request, env), userId, { url, senderId: userId, conversationId }),
    mediaType,
    type,
    isRead: false,
    createdAt: Number(stored?.results[0]?.created_at),
    replyToId,
  };
  return successResponse(sent, 201);
}
