// Every way to add a message. The sends resolve to whether the message was accepted, show their own toasts and never reject.
import { loadVideoConversion } from '#/client/creation/index.ts';
import { withDuration } from '#/services/device/mediaDuration.ts';
import { hasCommonCodec } from '#/services/device/videoCodec.ts';
import { formatTime, isSessionEnded, notify } from '#/services/lib/index.ts';
import { messagingService } from '#/services/messagingService.ts';
import type { MessageMediaKind, MessageType } from '#/shared/wire/messages.ts';
import {
  type ChatMessage,
  excerptOf,
  isOwn,
  keyOf,
  type MessageId,
  mediaFields,
  newSendKey,
  triggerHaptic,
  withoutPlaceholder,
} from '../chatMessage.ts';
import type { LockedOffer, MediaItem, ViewOnceItem, VoiceNote } from '../tools/types.ts';
import { sendFrom, takeTexts, type Unsent } from './drafts.ts';
import { mergeThread } from './mergeThread.ts';
import { conversationIdOf } from './sync.ts';
import { findMessage, isOwnSession, refusalText, removeMessage, requireSession, type Thread, write } from './thread.ts';

const VIEW_ONCE_SECONDS = 5;

interface Outgoing {
  type: MessageType;
  text?: string;
  /** What the bubble shows until the server responds, or for good in a local chat. */
  preview?: Partial<ChatMessage>;
  /** Without a `file`, the bytes are fetched from `url`. */
  attachment?: { kind: MessageMediaKind; name: string; url: string; file?: Blob };
  replyTo?: ChatMessage;
  /** Of a text that is being sent again. */
  key?: string;
  /** The toast and the console line for a failure. */
  failure: [toast: string, log: string];
}

function append({ store }: Thread, message: ChatMessage): void {
  store.set(({ messages }) => ({ messages: [...messages, message] }));
}

let lastLocalId = 0;

/** Adds a message that exists only on this screen. */
export function addLocalMessage(thread: Thread, fields: Partial<ChatMessage>): void {
  // Several files can be sent within one millisecond.
  lastLocalId = Math.max(Date.now(), lastLocalId + 1);
  append(thread, { id: lastLocalId, sender: 'me', time: formatTime(lastLocalId), status: 'sent', ...fields });
}

function objectUrlOf(thread: Thread, file: Blob): string {
  const url = URL.createObjectURL(file);
  thread.objectUrls.add(url);
  return url;
}

async function upload(thread: Thread, { kind, name, url, file }: NonNullable<Outgoing['attachment']>) {
  const conversationId = await conversationIdOf(thread);
  if (!file) return messagingService.persistMediaUrl(conversationId, url, name, kind);
  const isUncommon = kind === 'video' && file instanceof File && !(await hasCommonCodec(file));
  const media = isUncommon ? await (await loadVideoConversion()).convertVideo(file) : file;
  return messagingService.uploadMedia(conversationId, kind === 'image' ? media : await withDuration(media), name, kind);
}

/** Keys of files that could not be sent. Sending one again with the same text repeats the message. */
const unsentFiles = new WeakMap<Blob, { key: string; text?: string }>();

function keyOfFile(file: Blob | undefined, text: string | undefined): string {
  const earlier = file && unsentFiles.get(file);
  return earlier && earlier.text === text ? earlier.key : newSendKey();
}

async function sendToServer(
  thread: Thread,
  { type, text, preview, attachment, replyTo, failure, ...outgoing }: Outgoing,
): Promise<boolean> {
  const { store } = thread;
  const file = attachment?.file;
  const key = outgoing.key ?? keyOfFile(file, text);
  // The device's clock may be behind the server's.
  const timestamp = Math.max(Date.now(), (store.get().messages.at(-1)?.timestamp ?? 0) + 1);
  const pending: ChatMessage = {
    id: key,
    clientPendingId: key,
    timestamp,
    sender: 'me',
    time: formatTime(timestamp),
    status: 'sending',
    type: type === 'voice' ? 'audio' : type,
    text,
    replyToId: replyTo && String(keyOf(replyTo)),
    ...preview,
  };
  append(thread, pending);
  /** The room announces a message before its sender gets the response, so the thread may already have it. */
  const isListed = () => Boolean(findMessage(store.get(), key)?.serverMessageId);

  try {
    // Awaited before joining the queue, so that sends share one attempt to open the conversation and do not wait for uploads.
    const [conversationId, media] = await Promise.all([conversationIdOf(thread), attachment && upload(thread, attachment)]);
    await write(thread, async () => {
      // Looked up now, because the message may have been pending when the user replied to it.
      const replyToId = replyTo && (replyTo.serverMessageId ?? findMessage(store.get(), keyOf(replyTo))?.serverMessageId);
      const sent = await messagingService.sendMessage(conversationId, { type, text, replyToId, ...media }, key);
      if (isListed()) return;
      const confirmed: ChatMessage = {
        ...pending,
        ...mediaFields(sent.mediaUrl ?? undefined, type === 'video'),
        id: sent.id,
        serverMessageId: sent.id,
        timestamp: sent.createdAt,
        time: formatTime(sent.createdAt),
        status: 'sent',
        text: withoutPlaceholder(sent.type, sent.text),
        replyToId,
      };
      store.set(({ messages }) => ({ messages: mergeThread(messages, [confirmed]) }));
    });
    if (file) unsentFiles.delete(file);
    return true;
  } catch (error) {
    if (isListed()) return true;
    if (file) unsentFiles.set(file, { key, text });
    removeMessage(thread, pending);
    console.error(failure[1], error);
    const reason = refusalText(error) ?? failure[0];
    // In another chat, the toast would seem to be about that one.
    if (!isSessionEnded(error)) notify(thread.isClosed && isOwnSession(thread) ? `To ${thread.chat.name}: ${reason}` : reason, 'error');
    return false;
  } finally {
    if (attachment && thread.objectUrls.delete(attachment.url)) URL.revokeObjectURL(attachment.url);
    // Also after a failure: the response may have been lost, or the partner may have blocked the user.
    thread.refreshThread();
  }
}

async function send(thread: Thread, outgoing: Outgoing): Promise<boolean> {
  if (!requireSession(thread)) return false;
  const { type, text, preview, replyTo } = outgoing;
  triggerHaptic(type === 'voice' ? 'send_voice' : 'send_msg');
  if (thread.isPersistent) return sendToServer(thread, outgoing);

  const senderName = replyTo && isOwn(replyTo) ? 'You' : thread.chat.name || 'Partner';
  const quote = replyTo && { id: replyTo.id, senderName, text: excerptOf(replyTo) };
  addLocalMessage(thread, { timestamp: Date.now(), type: type === 'voice' ? 'audio' : type, text, replyTo: quote, ...preview });
  return true;
}

/** Returns the message being replied to and closes the reply banner. */
function takeReplyTarget({ store }: Thread): ChatMessage | undefined {
  const target = findMessage(store.get(), store.get().replyKey);
  store.set({ replyKey: null });
  // The server refuses replies to deleted messages.
  return target?.deletedAt ? undefined : target;
}

async function sendText(thread: Thread, message: Unsent & Pick<Outgoing, 'replyTo' | 'preview'>): Promise<boolean> {
  const { replyTo } = message;
  const failure: Outgoing['failure'] = ['Message was not sent. Please try again.', 'Server message send failed:'];
  const isSent = await sendFrom(thread.draft, message, () => send(thread, { type: 'text', ...message, failure }));
  if (!isSent && replyTo) thread.store.set(({ replyKey }) => ({ replyKey: replyKey ?? keyOf(replyTo) }));
  return isSent;
}

export function sendDraft(thread: Thread): void {
  if (!thread.draft.get().text.trim()) return;
  // Only the first one replies, because the banner's target is taken once.
  for (const message of takeTexts(thread.draft)) sendText(thread, { ...message, replyTo: takeReplyTarget(thread) });
}

/** A reply typed in the media viewer. */
export async function replyToMedia(thread: Thread, text: string, messageId: MessageId): Promise<boolean> {
  const target = findMessage(thread.store.get(), messageId);
  const message = { text, key: newSendKey(), replyTo: target };
  if (thread.isPersistent) return sendText(thread, message);
  const senderName = target && isOwn(target) ? 'You' : thread.chat.name || 'Partner';
  notify('Reply sent! 💬', 'gold', { subject: 'sent' });
  return sendText(thread, { ...message, preview: { replyTo: { id: messageId, senderName, text: '📷 Media attachment' } } });
}

export const sendQuickReply = (thread: Thread, text: string): Promise<boolean> =>
  send(thread, { type: 'text', text, failure: ['Message could not be sent. Please try again.', 'Persistent quick reply failed:'] });

export async function sendVoiceNote(thread: Thread, { file, duration }: VoiceNote): Promise<boolean> {
  const url = objectUrlOf(thread, file);
  const isSent = await send(thread, {
    type: 'voice',
    preview: { audioUrl: url, duration },
    attachment: { kind: 'audio', name: `voice-note-${Date.now()}.webm`, url, file },
    replyTo: takeReplyTarget(thread),
    failure: ['Voice note could not be sent. Please try again.', 'Persistent voice note failed:'],
  });
  if (isSent) notify(`Voice note sent (${duration})!`, 'success', { subject: 'sent' });
  return isSent;
}

export async function sendMedia(thread: Thread, { type, file, name, caption }: MediaItem): Promise<boolean> {
  const { isPersistent, variant } = thread;
  const kind = type === 'image' ? 'image' : 'video';
  const url = objectUrlOf(thread, file);
  const isRoundNote = type === 'video_note' && !isPersistent && variant.hasCreatorTools;
  const isSent = await send(thread, {
    type: kind,
    text: caption,
    preview: { ...mediaFields(url, kind === 'video'), ...(isRoundNote && { type }) },
    attachment: { kind, name: name || `attachment-${Date.now()}`, url, file },
    replyTo: takeReplyTarget(thread),
    failure: ['Media could not be sent. Please try again.', 'Persistent creator media message failed:'],
  });
  const label = kind === 'video' ? 'Video' : 'Photo';
  if (isSent && isPersistent) notify(`${label} sent!`, 'success', { subject: 'sent' });
  else if (isSent && variant.confirmsEverything) notify(`${label} sent from gallery!`, 'success', { subject: 'sent' });
  return isSent;
}

const PICTURES = {
  sticker: { extension: 'png', failure: ['Sticker could not be sent. Please try again.', 'Persistent sticker message failed:'] },
  gif: { extension: 'gif', failure: ['GIF could not be sent. Please try again.', 'Persistent GIF message failed:'] },
} satisfies Record<string, Pick<Outgoing, 'failure'> & { extension: string }>;

export function sendPicture(thread: Thread, type: keyof typeof PICTURES, url: string): Promise<boolean> {
  const { extension, failure } = PICTURES[type];
  return send(thread, {
    type,
    preview: { ...mediaFields(url, false), isGif: type === 'gif' },
    attachment: { kind: 'image', name: `message-${type}-${Date.now()}.${extension}`, url },
    replyTo: takeReplyTarget(thread),
    failure,
  });
}

/** Local chats only. */
export function sendViewOnce(thread: Thread, { type, file, duration }: ViewOnceItem): void {
  const url = objectUrlOf(thread, file);
  const media = type === 'audio' ? { audioUrl: url, duration } : { url };
  addLocalMessage(thread, { type: 'disappearing_media', mediaType: type, timer: VIEW_ONCE_SECONDS, ...media });
}

export function dropOffer(thread: Thread, offer: LockedOffer): boolean {
  if (thread.isPersistent) notify('Paid content offers are not connected to real conversations yet. No offer was sent.', 'info');
  else addLocalMessage(thread, { type: 'locked_offer', unlocked: true, ...offer });
  return !thread.isPersistent;
}
