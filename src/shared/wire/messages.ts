// Wire types for direct messages and their realtime events.

export const MESSAGE_TYPES = ['text', 'voice', 'image', 'video', 'gif', 'sticker', 'status_reply', 'status_reaction'] as const;
export type MessageType = (typeof MESSAGE_TYPES)[number];

/** The text of a message that has none, for the inbox. */
export const PLACEHOLDER_TEXTS: Partial<Record<MessageType, string>> = {
  voice: 'Voice message',
  image: 'Image',
  video: 'Video',
  gif: 'GIF',
  sticker: 'Sticker',
};

export const DELETED_TEXT = 'This message was deleted';

export const MESSAGE_MEDIA_KINDS = ['image', 'video', 'audio'] as const;
export type MessageMediaKind = (typeof MESSAGE_MEDIA_KINDS)[number];

export const REACTIONS = ['like', 'love', 'laugh', 'wow', 'sad', 'angry', 'thumbs_up', 'pray'] as const;
export type Reaction = (typeof REACTIONS)[number];

export const MESSAGE_REPORT_REASONS = [
  'spam',
  'scam',
  'illegal_sales',
  'harassment',
  'hate',
  'sexual_content',
  'violence',
  'other',
] as const;
export type MessageReportReason = (typeof MESSAGE_REPORT_REASONS)[number];

export const MESSAGE_MAX_LENGTH = 5_000;
export const EDIT_WINDOW_MS = 300_000;

/** What a client sends over a realtime socket to test it, and the room's response. */
export const HEARTBEAT = ['ping', 'pong'] as const;

const MIB = 1024 * 1024;
/** The largest file of each kind, in bytes. */
export const MESSAGE_MEDIA_LIMITS: Record<MessageMediaKind, number> = { image: 50 * MIB, video: 300 * MIB, audio: 25 * MIB };

/** A shorter page of the inbox is the last one. */
export const CONVERSATION_PAGE = 100;

/** A row of the inbox. */
export interface ConversationRecord {
  id: string;
  participant_one_id: string;
  participant_two_id: string;
  /** Null before the first message. */
  last_message_text: string | null;
  last_message_at: number | null;
  created_at: number;
  partner_id: string;
  partner_username: string;
  partner_name: string;
  partner_avatar: string | null;
  partner_video_avatar: string | null;
  unread_count: number;
  /** 0 or 1. */
  partner_is_verified: number;
}

export interface MessageReaction {
  reaction: Reaction;
  userId: string;
}

/** The start of the message that another one replies to. It may be on a much earlier page. */
export interface QuotedMessage {
  senderId: string;
  type: MessageType;
  text: string;
}

/** A message of a thread. */
export interface MessageRecord {
  id: string;
  conversation_id: string;
  sender_id: string;
  recipient_id: string;
  message_text: string;
  /** A private link issued to the viewer. It expires after an hour. */
  media_url: string | null;
  media_type: MessageMediaKind | null;
  message_type: MessageType;
  /** 0 or 1: the state before this request marked the thread as read. */
  is_read: number;
  /** Unique within a conversation. Pass the oldest message's value as `before` to get the next page. */
  created_at: number;
  updated_at: number;
  is_edited: number;
  edited_at: number | null;
  deleted_at: number | null;
  reply_to_id: string | null;
  reply_to: QuotedMessage | null;
  forwarded_from_id: string | null;
  /** The `Idempotency-Key` header of the send. Null for everyone but the sender. */
  idempotency_key: string | null;
  sender_username: string;
  sender_name: string;
  sender_avatar: string | null;
  sender_video_avatar: string | null;
  reactions_json: string;
  reactions: MessageReaction[];
}

/** Send it with an `Idempotency-Key` header: a repeated request with the same key then returns the first message. */
export interface NewMessage {
  text?: string;
  /** The URL that the upload returned. */
  mediaUrl?: string;
  mediaType?: MessageMediaKind;
  type?: MessageType;
  replyToId?: string;
  forwardedFromId?: string;
}

export interface SentMessage {
  id: string;
  conversationId: string;
  senderId: string;
  recipientId: string;
  text: string;
  mediaUrl: string | null;
  mediaType: MessageMediaKind | null;
  type: MessageType;
  isRead: boolean;
  createdAt: number;
  replyToId: string | null;
}

export interface OpenedConversation {
  id: string;
  created: boolean;
}

export interface EditedMessage {
  id: string;
  text: string;
  editedAt: number;
}

export interface UploadedMessageMedia {
  mediaUrl: string;
  mediaType: MessageMediaKind;
}

export interface ToggledReaction {
  messageId: string;
  reaction: Reaction;
  /** False when the toggle removed the reaction. */
  active: boolean;
}

export type MessageReportResult = { id: string; reported: true } | { id: string; alreadyReported: true };

export interface RealtimeTicket {
  ticket: string;
  /** Seconds. */
  expiresIn: number;
}

/** An event broadcast to a room. Events carry no message text; clients fetch what they need. */
export type RoomEvent =
  | { type: 'typing:start' | 'typing:stop'; senderId: string }
  | {
      type: 'message:new' | 'inbox:message:new' | 'message:edited' | 'message:deleted' | 'message:reaction';
      messageId: string;
      senderId: string;
    }
  | { type: 'messages:read' | 'inbox:messages:read' };

/** A WebSocket message. `conversationId` is the room's name: a conversation, or "inbox_" and a user's id. */
export type RealtimeEvent = (RoomEvent | { type: 'connection:ready' }) & { conversationId: string; emittedAt: number };
