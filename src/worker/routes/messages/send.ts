/*
 * Validates a message, stores it at most once per sender and idempotency key, and announces it to
 * the conversation and to the partner's inbox. `sendMessage` first looks for an earlier message
 * with the key, then tries to insert, and looks again if a parallel request won. Whichever step
 * yields the row, the response is built from it in the same way, so a repeat gets the message's
 * current state.
 */
import type { Row } from '../../../server/bindings.ts';
import { newId } from '../../../server/ids.ts';
import { notify } from '../../../server/notify.ts';
import {
  DELETED_TEXT,
  MESSAGE_MAX_LENGTH,
  MESSAGE_MEDIA_KINDS,
  MESSAGE_TYPES,
  type MessageMediaKind,
  type MessageRecord,
  PLACEHOLDER_TEXTS,
  type SentMessage,
} from '../../../shared/wire/messages.ts';
import { requireBucket } from '../../media/mediaBucket.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { readObject } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { isSafeId, messagingError, type OwnConversation, requireSafeId, unavailable } from './access.ts';
import { CLOCK_TOLERANCE_MS } from './conversations.ts';
import { broadcastConversationEvent, broadcastInboxEvent } from './events.ts';
import { linkForViewer, readMediaUrl } from './mediaLinks.ts';

/** Checked before parsing, because parsing a huge URL blocks the process. It leaves room for a ticket in the query. */
const MAX_URL_LENGTH = 4_096;
const MAX_KEY_LENGTH = 255;

/**
 * Half an emoji becomes a replacement character here, as it does in the database. Otherwise the
 * text of a repeated request would not equal the stored text in `findSent`.
 */
const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim().toWellFormed() : '');
/**
 * Narrows a plain string to the list's own type, which lets `readContent` return a checked message
 * type.
 */
const isOneOf = <T extends string>(list: readonly T[], value: string): value is T => list.some((item) => item === value);

function readContent(body: Row) {
  const mediaType = typeof body.mediaType === 'string' ? body.mediaType : '';
  // Without an explicit type, audio becomes 'voice' and everything else 'text', even with an image
  // attached.
  const type = typeof body.type === 'string' ? body.type : mediaType === 'audio' ? 'voice' : 'text';
  if (!isOneOf(MESSAGE_TYPES, type)) throw messagingError(400, 'Unsupported message type.');
  if (mediaType && !isOneOf(MESSAGE_MEDIA_KINDS, mediaType)) throw messagingError(400, 'Unsupported attachment type.');
  const text = trimmed(body.text);
  const mediaUrl = trimmed(body.mediaUrl);
  // A status reaction may be empty, because it gets a substitute text below.
  if (!text && !mediaUrl && type !== 'status_reaction') throw messagingError(400, 'A message must contain text or media.');
  if (text.length > MESSAGE_MAX_LENGTH) throw messagingError(400, 'Messages cannot exceed 5,000 characters.');
  // The stored text is never empty: it falls back to the type's placeholder, then to a space. A
  // repeated request gets the same substitute, so it still matches in `findSent`.
  return { type, mediaType: (mediaType || null) as MessageMediaKind | null, text: text || PLACEHOLDER_TEXTS[type] || ' ', mediaUrl };
}

/** Checks that the sender uploaded the attachment to this conversation, and returns the URL to store. */
async function requireAttachment({ env, userId, origin }: MemberCall, conversationId: string, mediaUrl: string): Promise<string> {
  const bucket = requireBucket(env);
  if (mediaUrl.length > MAX_URL_LENGTH || !URL.canParse(mediaUrl)) throw messagingError(400, 'Choose a valid message attachment.');
  const url = new URL(mediaUrl);
  const media = readMediaUrl(url);
  // `readMediaUrl` ignores the host, so the origin is compared here. An unreadable URL gives null,
  // whose missing owner never equals the user's id, so it is refused as well.
  if (url.origin !== origin || media?.ownerId !== userId || media.conversationId !== conversationId)
    throw messagingError(403, 'Only media uploaded by you for this conversation can be attached.');
  // A well-formed key does not prove that the upload exists, so the bucket is asked without
  // fetching the file.
  if (!(await bucket.head(media.key))) throw messagingError(404, 'The uploaded attachment could not be found.');
  // A URL copied from the thread carries one viewer's ticket, which must not be stored.
  return url.origin + url.pathname;
}

async function readReply({ db }: MemberCall, conversationId: string, target: unknown): Promise<string | null> {
  // These three values mean that the message is not a reply. Any other value must name an
  // undeleted message in the same conversation.
  if (target === undefined || target === null || target === '') return null;
  const id = requireSafeId(target, 'Invalid reply target.');
  const sql = 'SELECT 1 FROM direct_messages WHERE id = ? AND conversation_id = ? AND deleted_at IS NULL';
  if (!(await db.first(sql, id, conversationId))) throw messagingError(400, "The message you're replying to is unavailable.");
  return id;
}

/** What a send's response is built from. */
type StoredMessage = Pick<
  MessageRecord,
  | 'id'
  | 'conversation_id'
  | 'recipient_id'
  | 'message_text'
  | 'media_url'
  | 'media_type'
  | 'message_type'
  | 'is_read'
  | 'created_at'
  | 'is_edited'
  | 'deleted_at'
  | 'reply_to_id'
>;

/**
 * Used both by the insert's RETURNING and by the lookup in `findSent`, so that new and repeated
 * sends give rows of the same shape. Keep it in step with `StoredMessage`.
 */
const COLUMNS = `id, conversation_id, recipient_id, message_text, media_url, media_type, message_type, is_read, created_at, is_edited,
  deleted_at, reply_to_id`;

/** Keeps `created_at` strictly increasing within a conversation, because it is the paging cursor. */
const INSERT = `INSERT INTO direct_messages (id, conversation_id, sender_id, recipient_id, message_text, media_url, media_type, message_type,
    is_read, created_at, updated_at, reply_to_id, forwarded_from_id, idempotency_key)
  SELECT ?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, 0, time, time, ?10, ?11, ?12 FROM (SELECT MAX(?9, 1 + COALESCE(
    (SELECT created_at FROM direct_messages WHERE conversation_id = ?2 ORDER BY created_at DESC LIMIT 1), 0)) AS time) WHERE TRUE
  ON CONFLICT (sender_id, idempotency_key) WHERE idempotency_key IS NOT NULL DO NOTHING
  RETURNING ${COLUMNS}`;

/** After a message from the future, `created_at` is in the future too, which must not keep the conversation on top. */
const PREVIEW = `UPDATE conversations SET last_message_text = m.message_text, last_message_at = MIN(m.created_at, ?2)
  FROM direct_messages m WHERE m.id = ?1 AND conversations.id = m.conversation_id`;

type Content = ReturnType<typeof readContent>;

/** Stores the message and announces it. Returns undefined if a parallel request with the same key was faster. */
async function storeMessage(call: MemberCall, conversation: OwnConversation, body: Row, content: Content, key: string | null) {
  const { env, db, userId } = call;
  const { id: conversationId, partnerId, isBlocked } = conversation;
  // Checked here and not in `sendMessage`, so that a repeat of a message that already arrived is
  // still answered after a block.
  if (isBlocked) throw unavailable();
  const { type, mediaType, text, mediaUrl } = content;
  const url = mediaUrl ? await requireAttachment(call, conversationId, mediaUrl) : null;
  const replyToId = await readReply(call, conversationId, body.replyToId);
  // An invalid forward reference is dropped, while an invalid reply target rejects the message.
  const forwardedFromId = isSafeId(body.forwardedFromId) ? body.forwardedFromId : null;

  const id = newId('msg');
  const now = Date.now();
  // The preview must follow the insert, because it finds the new row by its id. If the key was
  // already taken, no such row exists and the preview changes nothing. If the clock says 1,000 but
  // the newest message has 1,005, the new one gets 1,006.
  const [stored] = await db.db.batch<StoredMessage>([
    db.db.prepare(INSERT).bind(id, conversationId, userId, partnerId, text, url, mediaType, type, now, replyToId, forwardedFromId, key),
    db.db.prepare(PREVIEW).bind(id, now + CLOCK_TOLERANCE_MS),
  ]);
  const message = stored?.results[0];
  // A conflict returns no row. Leaving here keeps the slower request from notifying or
  // broadcasting a second time.
  if (!message) return undefined;

  // The condition skips the notification if the message has been read by now. A failure is only
  // logged, because the message is already stored and the send must not appear to have failed.
  await notify(
    db.db,
    {
      recipientId: partnerId,
      actorId: userId,
      type: 'message',
      text: 'sent you a message',
      targetType: 'conversation',
      targetId: conversationId,
    },
    { onlyIf: 'EXISTS (SELECT 1 FROM direct_messages WHERE id = ? AND is_read = 0)', values: [id] },
  ).catch((error) => console.warn('Could not create message notification:', error));
  await broadcastConversationEvent(env, conversationId, { type: 'message:new', messageId: id, senderId: userId });
  // Only the partner's inbox is told. The sender's open conversation gets the event above.
  await broadcastInboxEvent(env, partnerId, { type: 'inbox:message:new', messageId: id, senderId: userId });
  return message;
}

function readKey(request: Request): string | null {
  const key = request.headers.get('Idempotency-Key');
  if (key && key.length > MAX_KEY_LENGTH) throw messagingError(400, 'Invalid idempotency key.');
  // An empty header counts as no key. Such messages are stored with NULL, which the insert's
  // conflict rule leaves out, so they never collide.
  return key || null;
}

/** Finds the message that the sender has already sent with this key. Throws if that was a different one. */
async function findSent({ db, userId }: MemberCall, key: string | null, conversationId: string, { type, text }: Content) {
  // Without a key nothing can be matched, so identical requests are stored as separate messages.
  if (!key) return null;
  const sql = `SELECT ${COLUMNS} FROM direct_messages WHERE sender_id = ? AND idempotency_key = ?`;
  const message = await db.first<StoredMessage>(sql, userId, key);
  if (!message) return null;
  // The attachment's URL may differ: the file can have been uploaded again.
  const hasOwnText = !message.is_edited && !message.deleted_at;
  // Conversation and type must always match. The text is compared only while it is still what was
  // sent, since an edit or deletion would make a genuine repeat look different.
  if (message.conversation_id !== conversationId || message.message_type !== type || (hasOwnText && message.message_text !== text))
    throw messagingError(400, 'Idempotency key was already used for a different message.');
  return message;
}

/** A repeated request with the same `Idempotency-Key` returns the first message, as it is now. */
export async function sendMessage(call: MemberCall, conversation: OwnConversation): Promise<Response> {
  const { request, userId } = call;
  const body = await readObject(request);
  if (!body) throw messagingError(400, 'Invalid message payload.');
  const content = readContent(body);
  const key = readKey(request);
  const find = () => findSent(call, key, conversation.id, content);
  // Two parallel requests with one key can both find nothing at first. One inserts its row, the
  // other gets undefined from `storeMessage`, and the last lookup returns the winner's row.
  const message = (await find()) ?? (await storeMessage(call, conversation, body, content, key)) ?? (await find());
  if (!message) throw new Error('The sent message could not be read back.');

  const { id, conversation_id: conversationId, media_url: url } = message;
  // Built from the row and not from the request, because a repeated message may since have been
  // read, edited or deleted. The media link gets a fresh ticket for the sender each time.
  const sent: SentMessage = {
    id,
    conversationId,
    senderId: userId,
    recipientId: message.recipient_id,
    text: message.deleted_at ? DELETED_TEXT : message.message_text,
    mediaUrl: await linkForViewer(call, userId, { url, senderId: userId, conversationId }),
    mediaType: message.media_type,
    type: message.message_type,
    isRead: message.is_read === 1,
    createdAt: message.created_at,
    replyToId: message.reply_to_id,
  };
  // A repeat is also answered with 201, so the client can treat it like the first response.
  return successResponse(sent, 201);
}
