// Keeps a real conversation in step with the server: over its socket, or by polling while the socket is down.
import { StaleResponse } from '#/services/accountScope.ts';
import { ApiFailure } from '#/services/api/readData.ts';
import { notify, singleFlight } from '#/services/lib/index.ts';
import { messagingService } from '#/services/messagingService.ts';
import type { RealtimeEvent } from '#/shared/wire/messages.ts';
import { type ChatMessage, keyOf, type MessageId, mapServerMessage } from '../chatMessage.ts';
import { deleteIfRemembered } from './deletedKeys.ts';
import { mergeThread } from './mergeThread.ts';
import { resume } from './outbox.ts';
import { assertOwnSession, findMessage, isOwnSession, openConversation, type Thread } from './thread.ts';

const PAGE_SIZE = 100;
/** How much of a long list is brought up to date after a pause. The rest stays as it was, because the user may be reading there. */
const MAX_REFRESHED = 10 * PAGE_SIZE;
const POLL_MS = 1500;
const TYPING_SHOWN_MS = 2600;

const isForbidden = (error: unknown): error is ApiFailure => error instanceof ApiFailure && error.code === 'FORBIDDEN';

/** Resolves to the conversation's id, opening the conversation first if necessary. After a failure, the next call tries again. */
export async function conversationIdOf(thread: Thread): Promise<string> {
  const { store, chat, ownId } = thread;
  assertOwnSession(thread);
  if (store.get().conversationId) return store.get().conversationId;
  try {
    const conversationId = await openConversation(ownId, chat.backendRecipientId ?? '');
    store.set({ conversationId });
    return conversationId;
  } catch (error) {
    store.set({ status: 'failed', refusal: isForbidden(error) ? error.message : '' });
    throw error;
  }
}

/** Opens the conversation, or reloads it if it is already open. */
export async function connect(thread: Thread): Promise<void> {
  thread.store.set({ status: 'loading' });
  try {
    await conversationIdOf(thread);
    thread.refreshThread();
  } catch (error) {
    if (isForbidden(error) || error instanceof StaleResponse) return;
    console.warn('Could not initialize server conversation:', error);
    notify('Could not connect to this conversation. Please try again.', 'error');
  }
}

/** Asks for the conversation again after it was refused. */
export const reopen = ({ store }: Thread): void => store.set({ conversationId: '', refusal: '' });

/** Reopens a refused conversation once the server allows it, which it does not announce: the partner may have lifted a block. */
export async function retryRefused(thread: Thread): Promise<void> {
  if (!isOwnSession(thread)) return;
  const request = messagingService.openConversation(thread.chat.backendRecipientId ?? '');
  if (await request.then(Boolean, () => false)) reopen(thread);
}

interface PageRange {
  /** A message of the list. Without it, the page holds the newest messages. */
  last?: ChatMessage;
  /** Goes on until this message has been loaded, too. */
  until?: MessageId;
  /** Goes on until all messages since this time have been loaded, up to `MAX_REFRESHED`. */
  since?: number;
}

const firstSent = ({ store }: Thread) => store.get().messages.find(({ serverMessageId }) => serverMessageId);

/** Loads a page into the list. Rejects if that fails. */
async function loadPage(thread: Thread, { last, until, since }: PageRange = {}, signal?: AbortSignal): Promise<void> {
  const { store, ownId, overrides } = thread;
  thread.requestCount += 1;
  const request = thread.requestCount;
  const query = { before: last?.timestamp && last.timestamp + 1, limit: PAGE_SIZE };
  const { conversationId } = store.get();
  const records = await messagingService.listMessages(conversationId, query);
  let isFull = records.length === PAGE_SIZE;
  const isIncomplete = () =>
    since === undefined
      ? until && !records.some(({ id }) => id === until)
      : records.length < MAX_REFRESHED && records.every(({ created_at }) => created_at > since);
  // Rendered all at once, because a thread can have hundreds of pages.
  while (isFull && !thread.isClosed && isIncomplete()) {
    const earlier = await messagingService.listMessages(conversationId, { before: records[0]?.created_at, limit: PAGE_SIZE });
    records.unshift(...earlier);
    isFull = earlier.length === PAGE_SIZE;
  }
  const page = records.map((record) => mapServerMessage(record, ownId));
  const { messages, hasEarlier } = store.get();
  const isLoaded = (message?: ChatMessage) => messages.some(({ id }) => id === message?.id);
  if (signal?.aborted || (last && !isLoaded(last))) return;

  // If the newest page does not reach back to the loaded messages, those in between are missing, so the list starts again with the page.
  const start = page[0]?.timestamp ?? 0;
  const startsAgain = !last && !isLoaded(page[0]);
  const adjacent = startsAgain ? messages.filter(({ status, timestamp = 0 }) => status === 'sending' || timestamp >= start) : messages;
  store.set({
    messages: mergeThread(adjacent, page, request, overrides),
    hasEarlier: isFull && (hasEarlier || startsAgain || !isLoaded(page[0])),
    status: 'ready',
  });
  for (const { clientPendingId, id } of page) if (clientPendingId) deleteIfRemembered(clientPendingId, conversationId, String(id));
  // An older request for the newest messages cannot be in flight any more.
  if (!last) for (const override of overrides) if (request > override.lastStaleRequest) overrides.delete(override);
}

/** Adds a page before the first message, or as many as it takes to reach `until`. Rejects if that fails. */
export async function loadEarlier(thread: Thread, until?: MessageId): Promise<void> {
  assertOwnSession(thread);
  await loadPage(thread, { last: firstSent(thread), until });
}

/** Closes the search and scrolls to a message, after loading everything since then. */
export async function showMessage(thread: Thread, key: MessageId): Promise<void> {
  const { store } = thread;
  try {
    if (!findMessage(store.get(), key) && store.get().hasEarlier) await loadEarlier(thread, key);
    const message = findMessage(store.get(), key);
    if (message) store.set({ soughtKey: keyOf(message), search: null });
  } catch (error) {
    console.warn('Could not load earlier messages:', error);
    notify('Earlier messages could not be loaded. Check your connection.', 'error');
  }
}

/** Starts syncing and returns the function that stops it. It also stops once the server refuses the conversation. */
export function startSync(thread: Thread, conversationId: string): () => void {
  const { store, ownId } = thread;
  const running = new AbortController();
  const { signal } = running;
  let isFirstLoad = true;
  let isSocketUp = false;
  let hasFailed = false;
  /** Any loaded message may have changed unannounced, because the socket was down. */
  let isOutdated = false;
  let wasWholeListLoaded = false;
  let typingTimer: ReturnType<typeof setTimeout> | undefined;

  async function load(): Promise<void> {
    // Loading marks the messages as read for the token's owner.
    if (signal.aborted || document.hidden || !isOwnSession(thread)) return;
    const since = isOutdated ? firstSent(thread)?.timestamp : undefined;
    wasWholeListLoaded = isOutdated;
    isOutdated = false;
    try {
      await loadPage(thread, { since }, signal);
      hasFailed = false;
    } catch (error) {
      isOutdated = true;
      if (!signal.aborted) onLoadFailure(error);
    }
    isFirstLoad = false;
  }

  function onLoadFailure(error: unknown): void {
    hasFailed = true;
    if (store.get().status === 'loading') store.set({ status: 'failed' });
    if (isForbidden(error)) {
      store.set({ refusal: error.message });
      stop();
      return;
    }
    console.warn('Could not refresh server messages:', error);
    if (isFirstLoad) notify('Messages could not be loaded. Check your connection.', 'error');
  }

  function showTyping(isPartnerTyping: boolean): void {
    clearTimeout(typingTimer);
    store.set({ isPartnerTyping });
    if (isPartnerTyping) typingTimer = setTimeout(() => showTyping(false), TYPING_SHOWN_MS);
  }

  function onEvent(event: RealtimeEvent): void {
    const isPartners = 'senderId' in event ? String(event.senderId) !== ownId : true;
    if (event.type === 'typing:start' || event.type === 'typing:stop') {
      if (isPartners) showTyping(event.type === 'typing:start');
      return;
    }
    if (event.type === 'message:new' && isPartners) showTyping(false);
    refresh();
    const changedId = 'messageId' in event && event.messageId;
    const changed = store
      .get()
      .messages.slice(0, -PAGE_SIZE)
      .find(({ id }) => id === changedId);
    if (changed) loadPage(thread, { last: changed }, signal).catch(() => undefined);
  }

  function stop(): void {
    running.abort();
    clearInterval(poll);
    showTyping(false);
    disconnect();
  }

  const refresh = singleFlight(load);
  // The socket announces each change once, so a failed load is repeated even while it is up.
  const poll = setInterval(() => (!isSocketUp || hasFailed) && refresh(), POLL_MS);
  const disconnect = messagingService.connectRealtime(conversationId, onEvent, (isUp) => {
    isSocketUp = isUp;
    // After a pause, the socket is ready moments after the whole list has been requested.
    if (!isUp || !wasWholeListLoaded) isOutdated = true;
    if (isUp) resume();
  });
  const refreshAll = () => {
    isOutdated = true;
    refresh();
  };
  document.addEventListener('visibilitychange', refreshAll, { signal });
  thread.refreshThread = refresh;
  refresh();
  return stop;
}

const typingRepeats = new WeakMap<Thread, ReturnType<typeof setInterval>>();

/** Tells the partner that the user is typing, and repeats it before their typing bubble times out. */
export function signalTyping(thread: Thread, isTyping: boolean): void {
  const send = () => {
    const { conversationId, refusal } = thread.store.get();
    if (conversationId && !refusal && isOwnSession(thread)) messagingService.sendTyping(conversationId, isTyping).catch(() => undefined);
  };
  clearInterval(typingRepeats.get(thread));
  if (isTyping) typingRepeats.set(thread, setInterval(send, TYPING_SHOWN_MS - 600));
  send();
}
