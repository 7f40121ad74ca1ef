import type {
  ConversationRecord,
  EditedMessage,
  MessageMediaKind,
  MessageRecord,
  MessageReportReason,
  MessageReportResult,
  NewMessage,
  OpenedConversation,
  Reaction,
  SentMessage,
  ToggledReaction,
  UploadedMessageMedia,
} from '#/shared/wire/messages.ts';
import { currentUserId } from './accountScope.ts';
import { apiClient, apiOrigin } from './api/apiClient.ts';
import { tokenOwner } from './api/apiRequest.ts';
import { ApiFailure, readData } from './api/readData.ts';
import { upload } from './api/uploads.ts';
import { timeoutSignal } from './lib/index.ts';
import { firstLink } from './messageLinks.ts';
import { connectRealtime } from './messagingRealtime.ts';

const ROOT = '/api/messages';
const pathOf = (conversationId: string, ...parts: string[]): string =>
  [`${ROOT}/conversations`, ...[conversationId, ...parts].map(encodeURIComponent)].join('/');

/** Puts the picture's size into its file name. The server keeps it in the URL, so that a thread can lay the picture out before it loads. */
async function nameWithSize(picture: Blob, name: string): Promise<string> {
  const bitmap = await createImageBitmap(picture).catch(() => null);
  if (!bitmap) return name;
  const { width, height } = bitmap;
  bitmap.close();
  return name.replace(/(\.\w+)?$/, `_${width}x${height}$1`);
}

/** The URL without its query if the signed-in user already uploaded that file to this conversation, otherwise null. */
function alreadyUploadedUrl(conversationId: string, url: string): string | null {
  const [bareUrl = ''] = url.split(/[?#]/);
  const folder = `media/users/${currentUserId()}/messages/${conversationId}/`;
  return ['messages', 'posts'].some((owner) => bareUrl.startsWith(`${apiOrigin()}/api/${owner}/${folder}`)) ? bareUrl : null;
}

const TIMEOUT_MS = 30_000;
/** For a GIF or sticker from another site. */
const READ_TIMEOUT_MS = 120_000;
/** Short, because they are sent every other second: on a dead network they would take all of the browser's few connections. */
const TYPING_TIMEOUT_MS = 5000;

/** For everything but files. Loads and sends wait for each other, so a stalled connection must not hold them back for minutes. */
const call = <Data>(method: string, path: string, body?: object, options?: { headers?: HeadersInit; timeoutMs?: number }) =>
  apiClient.request<Data>(path, { timeoutMs: TIMEOUT_MS, ...options, method, body: body && JSON.stringify(body) });

/** Direct messages. Failures throw with the server's message, or a fallback for each call. */
export const messagingService = {
  /** Whether the next request would carry this user's token. */
  actsAs: (userId: string): boolean => tokenOwner() === userId,

  async sendTyping(conversationId: string, typing: boolean): Promise<void> {
    const signal = call('POST', `${ROOT}/typing`, { conversationId, typing }, { timeoutMs: TYPING_TIMEOUT_MS });
    readData(await signal, 'Typing status could not be sent.');
  },

  /** Most recent first. `before` is the time of the oldest conversation already loaded. */
  listConversations: async (before?: number) =>
    readData(
      await call<ConversationRecord[]>('GET', `${ROOT}/conversations${before ? `?before=${before}` : ''}`),
      'Could not load conversations.',
    ),

  openConversation: async (peerId: string) =>
    readData(await call<OpenedConversation>('POST', pathOf(peerId), {}), 'Could not open conversation.'),

  /** Oldest first. `before` is the timestamp of the oldest message already loaded. */
  async listMessages(conversationId: string, { before, limit }: { before?: number; limit?: number } = {}): Promise<MessageRecord[]> {
    const query = new URLSearchParams();
    if (before) query.set('before', String(before));
    if (limit) query.set('limit', String(limit));
    const messages = readData(
      await call<MessageRecord[]>('GET', `${pathOf(conversationId, 'messages')}?${query}`),
      'Could not load messages.',
    );
    return messages.map((message) => ({ ...message, media_url: firstLink(message.id, message.media_url) }));
  },

  async uploadMedia(
    conversationId: string,
    media: Blob,
    name: string,
    mediaType: MessageMediaKind,
    cancelled?: AbortSignal,
  ): Promise<UploadedMessageMedia> {
    let photo: File | null = null;
    if (mediaType === 'image' && media instanceof File) {
      const { optimizePhotoForUpload } = await import('./device/photoOptimizer.ts');
      photo = await optimizePhotoForUpload(media);
    }
    const path = pathOf(conversationId, 'media');
    const file = photo ?? media;
    const fileName = mediaType === 'image' ? await nameWithSize(file, photo?.name ?? name) : name;
    const response = await upload<UploadedMessageMedia>(path, file, fileName, { mediaType }, undefined, cancelled);
    return readData(response, 'Media upload failed.');
  },

  /** Uploads the media at a blob or remote URL to the conversation, ready for `sendMessage`. */
  async persistMediaUrl(conversationId: string, url: string, name: string, mediaType: MessageMediaKind): Promise<UploadedMessageMedia> {
    const mediaUrl = alreadyUploadedUrl(conversationId, url);
    if (mediaUrl) return { mediaUrl, mediaType };
    const response = await fetch(url, { signal: timeoutSignal(READ_TIMEOUT_MS) });
    if (!response.ok) throw new Error('The selected media could not be read for upload.');
    const media = await response.blob();
    if (media.size === 0) throw new Error('The selected media file is empty.');
    return messagingService.uploadMedia(conversationId, media, name, mediaType);
  },

  /** Can be repeated until a response arrives: the server stores only one message for each `key`. */
  async sendMessage(conversationId: string, message: NewMessage, key: string): Promise<SentMessage> {
    const response = await call<SentMessage>('POST', pathOf(conversationId, 'messages'), message, { headers: { 'Idempotency-Key': key } });
    // Such a body is refused before it reaches the messaging routes.
    if (response.status === 413) throw new ApiFailure('This message is too long.', 'INVALID_REQUEST');
    const sent = readData(response, 'Message could not be sent.');
    // The sign-in page of a public network answers every request.
    if (!sent.id) throw new Error("The response was not Kelumi's.");
    return { ...sent, mediaUrl: firstLink(sent.id, sent.mediaUrl) };
  },

  editMessage: async (conversationId: string, messageId: string, text: string) =>
    readData(await call<EditedMessage>('PATCH', pathOf(conversationId, 'messages', messageId), { text }), 'Message could not be edited.'),

  async deleteMessage(conversationId: string, messageId: string): Promise<void> {
    readData(await call('DELETE', pathOf(conversationId, 'messages', messageId)), 'Message could not be deleted.');
  },

  reportMessage: async (messageId: string, report: { reason: MessageReportReason; details?: string }) =>
    readData(
      await call<MessageReportResult>('POST', `${ROOT}/messages/${encodeURIComponent(messageId)}/report`, report),
      'Could not report this message.',
    ),

  toggleReaction: async (messageId: string, reaction: Reaction) =>
    readData(
      await call<ToggledReaction>('POST', `${ROOT}/messages/${encodeURIComponent(messageId)}/reactions`, { reaction }),
      'Reaction could not be saved.',
    ),

  connectRealtime,
};
