import type { ChatDialogue } from '#/services/chatDialogue.ts';
import type { ChatMessage } from '../chatMessage.ts';

/** A photo or video from the gallery or the camera. The receiver creates and revokes its own object URL. */
export interface MediaItem {
  type: 'image' | 'video' | 'video_note';
  file: Blob;
  name: string;
  /** Trimmed. Becomes the message's text. */
  caption?: string;
}

export interface VoiceNote {
  file: Blob;
  /** Such as "0:07". */
  duration: string;
}

/** Media that can be opened once. Local chats only. */
export interface ViewOnceItem {
  type: 'image' | 'video' | 'audio';
  file: Blob;
  /** Of a voice note. */
  duration?: string;
}

export interface LockedOffer {
  title: string;
  description: string;
  /** Whole naira. */
  price: number;
  previewType: 'audio' | 'video' | 'image';
  previewUrl: string;
}

/** What the full-screen media viewer shows. */
export interface ViewedMedia {
  url: string;
  isVideo: boolean;
  sender: string;
  time: string;
  messageId: ChatMessage['id'];
}

/** The overlay that is open above a conversation. */
export type OpenTool =
  | { kind: 'gallery' | 'camera' | 'offer' | 'theme' | 'details' }
  | { kind: 'report'; messageId: string }
  | { kind: 'sticker'; url: string }
  | { kind: 'media'; item: ViewedMedia }
  | { kind: 'viewOnce'; message: ChatMessage };

/** Whether the server accepted the message. Undefined if it was deleted or settled in another tab, so that nobody sends it again. */
export type IsSent = boolean | undefined;

/** Settles once the server has responded. The sender shows its own failure toast and never rejects. */
type Send<Payload> = (payload: Payload) => Promise<IsSent>;

export interface MessageComposerProps {
  chat: ChatDialogue;
  inputText: string;
  setInputText(text: string): void;
  /** Sends the text or saves the edit, and clears the text. */
  onSendMessage(): void;
  onTyping(typing: boolean): void;
  onSendVoiceNote: Send<VoiceNote>;
  /** Resends a camera capture that failed. */
  onSendMedia: Send<MediaItem>;
  /** Omit it to hide the view-once toggle. */
  onSendDisappearingMedia?(item: ViewOnceItem): void;
  /** These two receive a path of the app, a data URL or an https URL. */
  onSendGif(url: string): void;
  onSendSticker(url: string): void;
  replyingToMessage?: ChatMessage | null;
  onCancelReply(): void;
  isEditing: boolean;
  activePartnerName: string;
  onOpenTool(tool: OpenTool): void;
}

export interface ChatToolsProps {
  tool: OpenTool | null;
  onClose(): void;
  chat: ChatDialogue;
  messages: readonly ChatMessage[];
  /** Loads the messages before these. Omit it if there are none. */
  loadEarlier?(): Promise<void>;
  /** True for a chat with a real account, even before its conversation has been opened. */
  isPersistent: boolean;
  onSendMedia: Send<MediaItem>;
  /** Omit it to hide the view-once toggles. */
  onSendDisappearingMedia?(item: ViewOnceItem): void;
  /** Returns whether the offer was added. */
  onDropOffer(offer: LockedOffer): boolean;
  /** The view-once viewer was left, by whatever way. Called once, just before `onClose`. */
  onViewOnceComplete(message: ChatMessage): void;
  /** A reply that fails goes into the composer. */
  onSendReply(text: string, messageId: ChatMessage['id']): void;
  /** Resolves to true if the reaction is now set; false if it was removed or refused. */
  onSendReaction(emoji: string, messageId: ChatMessage['id']): Promise<boolean>;
  onViewProfile(): void;
  onOpenSearch(): void;
  /** The server has confirmed that the partner is blocked. */
  onBlocked(): void;
  disappearingMessages: DisappearingTimer;
  /** Only called in a local chat. */
  setDisappearingMessages(timer: DisappearingTimer): void;
}

export type DisappearingTimer = 'Off' | '24 Hours' | '7 Days' | '90 Days';

/** Props of the voice-note and video-note bubbles. */
export interface NoteBubbleProps {
  message: ChatMessage;
  isMe: boolean;
}
