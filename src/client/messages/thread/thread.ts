// The state of one open chat. Syncing, sending and the message actions are plain functions that take a `Thread`.
import { currentUserId, StaleResponse, whileCurrent } from '#/services/accountScope.ts';
import { ApiFailure } from '#/services/api/readData.ts';
import { authService } from '#/services/auth/index.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { UnplayableVideo } from '#/services/device/canOpenVideo.ts';
import { createStore, notify, type Store } from '#/services/lib/index.ts';
import { messagingService } from '#/services/messagingService.ts';
import { loadChatThread } from '#/services/state/localDialogueStore.ts';
import type { OpenedConversation } from '#/shared/wire/messages.ts';
import { type ChatMessage, keyOf, type MessageId } from '../chatMessage.ts';
import type { PaymentView } from '../payments/payments.ts';
import type { DisappearingTimer, OpenTool } from '../tools/types.ts';
import type { ChatVariant } from '../variants.ts';
import { type Draft, draftOf } from './drafts.ts';
import type { Override } from './mergeThread.ts';

export interface ThreadState {
  messages: ChatMessage[];
  /** Empty in a local chat, and until the server has opened the conversation. */
  conversationId: string;
  status: 'loading' | 'ready' | 'failed';
  /** The server has messages before the first one of `messages`. */
  hasEarlier: boolean;
  /** The server's explanation once it refuses the conversation, as it does after a block. */
  refusal: string;
  isPartnerTyping: boolean;
  /** The composer's text while a message is being edited. The draft waits meanwhile. */
  editText: string;
  /** Null while the search bar is closed. */
  search: string | null;

  // These hold `keyOf` a message.
  selectedKey: MessageId | null;
  reactingKey: MessageId | null;
  replyKey: MessageId | null;
  editingKey: MessageId | null;
  pinnedKeys: MessageId[];
  /** The message to scroll to, until the list has done so. */
  soughtKey: MessageId | null;

  tool: OpenTool | null;
  paymentView: PaymentView | null;
  /** These two are labels, and can only be changed in a local chat. */
  disappearing: DisappearingTimer;
  isMuted: boolean;
}

export interface Thread {
  /** The chat as it was when the screen opened. */
  readonly chat: ChatDialogue;
  readonly variant: ChatVariant;
  readonly ownId: string;
  /** A chat with a real account, whether or not its conversation has been opened yet. Other chats never reach the server. */
  readonly isPersistent: boolean;
  readonly store: Store<ThreadState>;
  readonly draft: Draft;
  readonly overrides: Set<Override>;
  /** Object URLs of local messages, revoked when the screen closes. */
  readonly objectUrls: Set<string>;
  /** The number of list requests started so far. */
  requestCount: number;
  /** Sends and edits can settle after the screen has closed. */
  isClosed: boolean;
  /** Settles after the latest change to a message. Changes wait for it, so that the server receives them in order. */
  lastWrite: Promise<unknown>;
  /** Reloads the messages. Does nothing unless the thread is being synced. */
  refreshThread(): void;
}

export function createThread(chat: ChatDialogue, variant: ChatVariant): Thread {
  const isPersistent = (chat.backendConversationId ?? chat.backendRecipientId) !== undefined;
  const ownId = currentUserId();
  return {
    chat,
    variant,
    isPersistent,
    ownId,
    draft: draftOf(ownId, chat.backendRecipientId ?? chat.id),
    store: createStore<ThreadState>({
      messages: isPersistent ? [] : loadChatThread(chat.id),
      conversationId: chat.backendConversationId ?? '',
      status: isPersistent ? 'loading' : 'ready',
      hasEarlier: false,
      refusal: '',
      isPartnerTyping: false,
      editText: '',
      search: null,
      selectedKey: null,
      reactingKey: null,
      replyKey: null,
      editingKey: null,
      pinnedKeys: [],
      soughtKey: null,
      tool: null,
      paymentView: null,
      disappearing: isPersistent ? 'Off' : '24 Hours',
      isMuted: false,
    }),
    overrides: new Set(),
    objectUrls: new Set(),
    requestCount: 0,
    isClosed: false,
    lastWrite: Promise.resolve(),
    refreshThread() {},
  };
}

/** Finds a message by its key or by its id. */
export const findMessage = ({ messages }: ThreadState, key: MessageId | null | undefined): ChatMessage | undefined =>
  key == null ? undefined : messages.find((message) => keyOf(message) === key || message.id === key);

export function patchMessage({ store }: Thread, target: ChatMessage, patch: Partial<ChatMessage>): void {
  store.set(({ messages }) => ({ messages: messages.map((one) => (keyOf(one) === keyOf(target) ? { ...one, ...patch } : one)) }));
}

export function removeMessage({ store }: Thread, target: ChatMessage): void {
  store.set(({ messages }) => ({ messages: messages.filter((one) => keyOf(one) !== keyOf(target)) }));
}

export const openTool = ({ store }: Thread, tool: OpenTool): void => store.set({ tool, reactingKey: null });

export const clearSelection = ({ store }: Thread): void => store.set({ selectedKey: null, reactingKey: null });

/** False, with a toast, if the chat needs a session and there is none. */
export function requireSession(thread: Thread): boolean {
  if (!thread.isPersistent || authService.getToken()) return true;
  notify('Your session has expired. Sign in again before sending.', 'error');
  return false;
}

/** Asks the token, because after a switch in another tab it changes a round trip before `currentUserId` does. */
export const isOwnSession = ({ ownId }: Pick<Thread, 'ownId'>): boolean => messagingService.actsAs(ownId);

export function assertOwnSession(owner: Pick<Thread, 'ownId'>): void {
  if (!isOwnSession(owner)) throw new StaleResponse();
}

/** Requests in flight, by user and partner. */
const opening = new Map<string, Promise<OpenedConversation>>();

/** Resolves to the id of the conversation with a partner. Calls at the same time share one request. */
export async function openConversation(ownId: string, partnerId: string): Promise<string> {
  assertOwnSession({ ownId });
  const key = `${ownId} ${partnerId}`;
  const request = opening.get(key) ?? whileCurrent(messagingService.openConversation(partnerId)).finally(() => opening.delete(key));
  opening.set(key, request);
  return (await request).id;
}

/** Changes a message after the thread's earlier changes, and never under another account than the one that asked for it. */
export function write<Result>(thread: Thread, request: () => Promise<Result>): Promise<Result> {
  const result = thread.lastWrite.then(() => {
    assertOwnSession(thread);
    return request();
  });
  thread.lastWrite = result.catch(() => undefined);
  return result;
}

const REFUSALS = ['INVALID_REQUEST', 'FORBIDDEN', 'NOT_FOUND', 'INSUFFICIENT_STORAGE'];

/** The explanation if trying again would not help, as with a text that is too long or after a block. */
export const refusalText = (error: unknown): string | undefined =>
  error instanceof UnplayableVideo || (error instanceof ApiFailure && REFUSALS.includes(error.code ?? '')) ? error.message : undefined;
