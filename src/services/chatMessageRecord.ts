// A message as the conversation screen holds it, whether it came from the server or exists only on this device.
import type { MessageReaction } from '#/shared/wire/messages.ts';

/** The server's id ("msg_…"), a pending id ("pending_…"), or the creation time of a local message. */
export type MessageId = string | number;

type MessageKind =
  | 'text'
  | 'audio'
  | 'image'
  | 'gif'
  | 'video'
  | 'sticker'
  | 'status_reply'
  | 'status_reaction'
  | 'video_note'
  | 'locked_offer'
  | 'disappearing_media'
  | 'tip'
  | 'subscription';

/** The story that a message replies or reacts to. */
export interface StatusReference {
  id: string;
  mediaUrl: string;
  caption?: string;
  creatorName?: string;
  creatorAvatar?: string;
  mediaType?: string;
}

export interface ChatMessage {
  id: MessageId;
  /** "me", or the partner's username. */
  sender: string;
  /** Time of day, formatted for display. */
  time: string;
  serverMessageId?: string;
  /** The `Idempotency-Key` that an own message was sent with, and its id until the server has confirmed it. */
  clientPendingId?: string;
  /** The sort key. Missing on some local kinds. */
  timestamp?: number;
  /** Defaults to "text". */
  type?: MessageKind;
  text?: string;
  /** Media URLs of server messages are private and expire: never store or share them. */
  url?: string;
  imageUrl?: string;
  videoUrl?: string;
  audioUrl?: string;
  isGif?: boolean;
  /** Length of a voice note, such as "0:05". Server rows have none. */
  duration?: string;
  status?: 'sending' | 'sent' | 'delivered' | 'read';
  isEdited?: boolean;
  deletedAt?: number;
  starred?: boolean;
  reactions?: MessageReaction[];
  /** The emoji shown on the bubble: the user's own, otherwise the partner's. */
  reaction?: string;
  ownReaction?: string;
  replyToId?: string;
  /** The original of a reply, as it was when this message was loaded. */
  quoted?: Pick<ChatMessage, 'sender' | 'type' | 'text'>;
  replyTo?: { id: MessageId; senderName: string; text: string };

  // Story replies and reactions
  emoji?: string;
  statusStory?: StatusReference;

  // Paid offers
  title?: string;
  description?: string;
  /** In naira. */
  price?: number;
  previewType?: string;
  previewUrl?: string;
  unlocked?: boolean;

  // Demonstration payments
  /** In naira. */
  amount?: number;
  refId?: string;

  // View-once media
  mediaType?: 'image' | 'video' | 'audio';
  /** In seconds. */
  timer?: number;
  opened?: boolean;
  expired?: boolean;
  watermarkText?: string;
}
