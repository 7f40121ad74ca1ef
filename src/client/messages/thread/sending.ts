// Every way to add a message. The sends resolve to whether the message was accepted, show their own toasts and never reject.
import { loadVideoConversion } from '#/client/creation/index.ts';
import { storedSession } from '#/services/auth/authState.ts';
import { withDuration } from '#/services/device/mediaDuration.ts';
import { hasCommonCodec } from '#/services/device/videoCodec.ts';
import { formatTime, isSessionEnded, notify } from '#/services/lib/index.ts';
import { messagingService } from '#/services/messagingService.ts';
import type { UnsentMessage } from '#/services/unsentMessages.ts';
import { type MessageMediaKind, type MessageType, PLACEHOLDER_TEXTS, type SentMessage } from '#/shared/wire/messages.ts';
import {
  type ChatMessage,
  excerptOf,
  isOwn,
  keyOf,
  kindOf,
  type MessageId,
  mediaFields,
  newSendKey,
  triggerHaptic,
  withoutPlaceholder,
} from '../chatMessage.ts';
import type { IsSent, LockedOffer, MediaItem, ViewOnceItem, VoiceNote } from '../tools/types.ts';
import { mergeThread } from './mergeThread.ts';
import { mediaIn, notifyUnsent, type Outcome, post, unsentIn, uploadInTurn } from './outbox.ts';
import { conversationIdOf } from './sync.ts';
import { findMessage, isOwnSession, refusalText, removeMessage, requireSession, type Thread } from './thread.ts';

const VIEW_ONCE_SECONDS = 5;

interface Outgoing {
  type: MessageType;
  text?: string;
  /** What the bubble shows until the server responds, or for good in a local chat. */
  preview?: Partial<ChatMessage>;
  /** Without a `file`, the bytes are fetched from `url`. */
  attachment?: {
    kind: MessageMediaKind;
    name: string;
    url: string;
    file?: Blob;
    /** The file to upload, which was converted if few browsers can play it. Kept, because an upload can take many attempts. */
    converted?: Blob;
  };
  replyTo?: ChatMessage;
  failure: UnsentMessage['failure'];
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

async function upload(thread: Thread, attachment: NonNullable<Outgoing['attachment']>, deleted: AbortSignal) {
  const { kind, name, url, file } = attachment;
  const conversationId = await conversationIdOf(thread);
  if (!file) return messagingService.persistMediaUrl(conversationId, url, name, kind);
  const isUncommon = kind === 'video' && file instanceof File && !(await hasCommonCodec(file));
  attachment.converted ??= isUncommon ? await (await loadVideoConversion()).convertVideo(file) : file;
  const media = attachment.converted;
  return messagingService.uploadMedia(conversationId, kind === 'image' ? media : await withDuration(media), name, kind, deleted);
}

/** After a reload, a placeholder stands for the media. */
const pendingRow = ({ key, timestamp, content }: Pick<UnsentMessage, 'key' | 'timestamp' | 'content'>): ChatMessage => ({
  id: key,
  clientPendingId: key,
  timestamp,
  sender: 'me',
  time: formatTime(timestamp),
  status: 'sending',
  type: kindOf(content.type),
  text: content.text || (content.mediaUrl && PLACEHOLDER_TEXTS[content.type]),
  replyToId: content.replyToId,
});

const confirmedRow = (row: ChatMessage, sent: SentMessage): ChatMessage => ({
  ...row,
  ...mediaFields(sent.mediaUrl ?? undefined, sent.type === 'video'),
  id: sent.id,
  serverMessageId: sent.id,
  timestamp: sent.createdAt,
  time: formatTime(sent.createdAt),
  status: 'sent',
  text: withoutPlaceholder(sent.type, sent.text),
  replyToId: sent.replyToId ?? undefined,
});

/** Updates the row once the server has responded. */
async function settleRow(thread: Thread, row: ChatMessage, outcome: Promise<Outcome>): Promise<IsSent> {
  const { store } = thread;
  const sent = await outcome;
  const isAccepted = typeof sent === 'object';
  // The room announces a message before its sender gets the response, so the thread may already have it.
  if (!findMessage(store.get(), keyOf(row))?.serverMessageId) {
    if (isAccepted) store.set(({ messages }) => ({ messages: mergeThread(messages, [confirmedRow(row, sent)]) }));
    else removeMessage(thread, row);
  }
  if (isAccepted) store.set(({ conversationId }) => ({ conversationId: conversationId || sent.conversationId }));
  else if (sent === 'refused' && row.replyToId) store.set(({ replyKey }) => ({ replyKey: replyKey ?? row.replyToId ?? null }));
  // Also after a refusal: the partner may have blocked the user.
  thread.refreshThread();
  return sent === 'dropped' ? undefined : isAccepted;
}

async function sendToServer(thread: Thread, { type, text, preview, attachment, replyTo, failure }: Outgoing): Promise<IsSent> {
  const { store, chat } = thread;
  const key = newSendKey();
  // The device's clock may be behind the server's.
  const timestamp = Math.max(Date.now(), (store.get().messages.at(-1)?.timestamp ?? 0) + 1);
  /** The key of an original that the server does not have yet. */
  const findReplyToId = () => replyTo && String(findMessage(store.get(), keyOf(replyTo))?.id ?? replyTo.id);
  const message: UnsentMessage = {
    key,
    timestamp,
    partnerId: chat.backendRecipientId ?? '',
    partnerName: chat.name,
    partnerUsername: chat.username,
    content: { type, text, replyToId: findReplyToId() },
    failure,
  };
  const row = { ...pendingRow(message), ...preview };
  append(thread, row);
  const deletion = new AbortController();
  const sendContent = async (): Promise<Outcome> => {
    const media = attachment && (await uploadInTurn(thread, () => upload(thread, attachment, deletion.signal), deletion.signal));
    if (deletion.signal.aborted) return 'dropped';
    return post(thread, { ...message, content: { type, text, replyToId: findReplyToId(), ...media } });
  };
  const sending = { message, row, outcome: sendContent(), deletion };
  const sendingMedia = mediaIn(thread);
  if (attachment) sendingMedia.add(sending);
  try {
    return await settleRow(thread, row, sending.outcome);
  } catch (error) {
    removeMessage(thread, row);
    console.error(failure[1], error);
    // Also after an account switch, but not after a log-out, because the next user would see it.
    const isKnown = isOwnSession(thread) || storedSession(thread.ownId) !== null;
    if (isKnown && !isSessionEnded(error)) notifyUnsent(chat.name, chat.backendRecipientId, refusalText(error) ?? failure[0]);
    return false;
  } finally {
    sendingMedia.delete(sending);
    if (attachment && thread.objectUrls.delete(attachment.url)) URL.revokeObjectURL(attachment.url);
  }
}

/** Shows what has been waiting since before the screen was opened. */
export function showUnsent(thread: Thread): void {
  const { store } = thread;
  const waiting = unsentIn(thread).map(({ message, outcome }) => ({ row: pendingRow(message), outcome }));
  // Media that has been uploaded is in both lists, and only the first one has its preview.
  for (const { row, outcome } of [...mediaIn(thread), ...waiting]) {
    if (findMessage(store.get(), keyOf(row))) continue;
    store.set(({ messages }) => ({ messages: mergeThread(messages, [row]) }));
    settleRow(thread, row, outcome).catch(() => removeMessage(thread, row));
  }
}

async function send(thread: Thread, outgoing: Outgoing): Promise<IsSent> {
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

const TEXT_FAILURE: Outgoing['failure'] = ['Message was not sent. Please try again.', 'Server message send failed:'];

export function sendDraft(thread: Thread): void {
  const text = thread.draft.get().text.trim();
  if (!text || !requireSession(thread)) return;
  thread.draft.set({ text: '' });
  send(thread, { type: 'text', text, replyTo: takeReplyTarget(thread), failure: TEXT_FAILURE });
}

/** A reply typed in the media viewer. */
export async function replyToMedia(thread: Thread, text: string, messageId: MessageId): Promise<IsSent> {
  const target = findMessage(thread.store.get(), messageId);
  const message: Outgoing = { type: 'text', text, replyTo: target, failure: TEXT_FAILURE };
  if (thread.isPersistent) return send(thread, message);
  const senderName = target && isOwn(target) ? 'You' : thread.chat.name || 'Partner';
  notify('Reply sent! 💬', 'gold', { subject: 'sent' });
  return send(thread, { ...message, preview: { replyTo: { id: messageId, senderName, text: '📷 Media attachment' } } });
}

export const sendQuickReply = (thread: Thread, text: string): Promise<IsSent> =>
  send(thread, { type: 'text', text, failure: ['Message could not be sent. Please try again.', 'Persistent quick reply failed:'] });

export async function sendVoiceNote(thread: Thread, { file, duration }: VoiceNote): Promise<IsSent> {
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

export async function sendMedia(thread: Thread, { type, file, name, caption }: MediaItem): Promise<IsSent> {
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

export function sendPicture(thread: Thread, type: keyof typeof PICTURES, url: string): Promise<IsSent> {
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
