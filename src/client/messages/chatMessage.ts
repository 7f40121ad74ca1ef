import type { ChatMessage, MessageId } from '#/services/chatMessageRecord.ts';
import { formatTime } from '#/services/lib/index.ts';
import { DELETED_TEXT, type MessageRecord, type MessageType, PLACEHOLDER_TEXTS, type Reaction } from '#/shared/wire/messages.ts';

export type { ChatMessage, MessageId } from '#/services/chatMessageRecord.ts';

export const QUICK_REACTION_EMOJIS = ['❤️', '🔥', '👍', '😮', '😂', '🙏'] as const;

/** The first emoji of each key is the one shown. */
const REACTION_EMOJIS: Record<Reaction, readonly string[]> = {
  like: ['❤️', '❤'],
  love: ['🔥', '❤️‍🔥', '😍'],
  laugh: ['😂', '😆', '🤣'],
  wow: ['😮'],
  sad: ['😢'],
  angry: ['😡'],
  thumbs_up: ['👍'],
  pray: ['🙏'],
};

export const emojiOf = (key: Reaction | undefined): string | undefined => key && REACTION_EMOJIS[key]?.[0];

export const reactionKeyOf = (emoji: string): Reaction =>
  (Object.keys(REACTION_EMOJIS) as Reaction[]).find((key) => REACTION_EMOJIS[key].includes(emoji)) ?? 'like';

export const isOwn = (message: Pick<ChatMessage, 'sender'>): boolean => message.sender === 'me';

/** A `clientPendingId` for a new message. */
export const newSendKey = (): string => `pending_${Date.now()}_${Math.random().toString(36).slice(2)}`;
export const isSendKey = (id: string | undefined): boolean => id?.startsWith('pending_') === true;

/** Identifies a message both before and after the server has confirmed it. */
export const keyOf = (message: ChatMessage): MessageId => message.clientPendingId ?? message.id;

/** The fields that turn any message into a deleted one. */
export const deletedLook = (deletedAt: number): Partial<ChatMessage> => ({
  ...mediaFields(undefined, false),
  type: 'text',
  text: DELETED_TEXT,
  deletedAt,
});

export const mediaFields = (url: string | undefined, isVideo: boolean): Partial<ChatMessage> => ({
  url,
  imageUrl: url,
  audioUrl: url,
  videoUrl: isVideo ? url : undefined,
});

/** The line that stands for a message in a reply's quote. */
export const excerptOf = ({ text, type }: Pick<ChatMessage, 'text' | 'type'>): string =>
  text || (type === 'sticker' ? 'Sticker' : type === 'audio' ? 'Voice Note' : 'Media');

/** The text that a person wrote. The server gives media without one a text for the inbox. */
export const withoutPlaceholder = (type: MessageType, text: string): string => (text === PLACEHOLDER_TEXTS[type] ? '' : text);

export const kindOf = (type: MessageType) => (type === 'voice' ? 'audio' : type);

export function mapServerMessage(row: MessageRecord, ownId: string): ChatMessage {
  const reactions = row.reactions ?? [];
  const quote = row.reply_to;
  const own = reactions.find(({ userId }) => String(userId) === ownId);
  const message: ChatMessage = {
    id: row.id,
    serverMessageId: row.id,
    clientPendingId: row.idempotency_key ?? undefined,
    timestamp: row.created_at,
    // "me" is the marker for own messages, whatever the partner is called.
    sender: row.sender_id === ownId ? 'me' : row.sender_username && row.sender_username !== 'me' ? row.sender_username : 'partner',
    type: kindOf(row.message_type),
    text: withoutPlaceholder(row.message_type, row.message_text),
    ...mediaFields(row.media_url ?? undefined, row.media_type === 'video'),
    time: formatTime(row.created_at),
    status: row.is_read ? 'read' : 'sent',
    isEdited: Boolean(row.is_edited),
    reactions,
    reaction: emojiOf((own ?? reactions[0])?.reaction),
    ownReaction: emojiOf(own?.reaction),
    replyToId: row.reply_to_id ?? undefined,
    quoted: quote
      ? {
          sender: quote.senderId === ownId ? 'me' : 'partner',
          type: kindOf(quote.type),
          text: withoutPlaceholder(quote.type, quote.text),
        }
      : undefined,
  };
  return row.deleted_at ? { ...message, ...deletedLook(row.deleted_at) } : message;
}

const VIBRATIONS = { tap: 20, send_msg: 35, send_voice: [40, 50, 60], receive_msg: [70, 40, 70] };

export function triggerHaptic(kind: keyof typeof VIBRATIONS = 'tap'): void {
  try {
    navigator.vibrate?.(VIBRATIONS[kind]);
  } catch {
    // Some web views throw until the user has interacted with the page.
  }
}
