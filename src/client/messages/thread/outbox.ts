// How a message gets from the composer to the server:
// 1. `sending.ts` adds a row with the status "sending". When the chat is opened again, `showUnsent` restores it from `media` or `waiting`.
// 2. A file is uploaded first. Until its message has settled, `media` keeps the row, but only in this page.
// 3. `post` adds the message to `waiting` and to the device's storage, where it outlives the page. A chat's messages are sent in order:
//    each waits for the network and for the ones before it.
// 4. Once the server accepts or refuses the message, `settle` removes it from both, and `sending.ts` confirms or removes the row.
import { currentUserId, initPerAccount, StaleResponse } from '#/services/accountScope.ts';
import { ApiFailure } from '#/services/api/readData.ts';
import { notify } from '#/services/lib/index.ts';
import { whenOnline } from '#/services/lib/whenOnline.ts';
import { messagingService } from '#/services/messagingService.ts';
import { navigation } from '#/services/state/navigation.ts';
import { inboxUpdated } from '#/services/state/unreadCounts.ts';
import { trackUpload, type UnsentMessage, unsentDiscarded, unsentMessages } from '#/services/unsentMessages.ts';
import type { SentMessage } from '#/shared/wire/messages.ts';
import { type ChatMessage, isSendKey, type MessageId } from '../chatMessage.ts';
import { deleteIfRemembered, rememberDeleted } from './deletedKeys.ts';
import { draftOf, restoreText } from './drafts.ts';
import { assertOwnSession, openConversation, refusalText, type Thread } from './thread.ts';

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 8000;
/** How often a message may fail while other requests succeed. */
const MAX_FAILURES = 5;
/** How often an upload may fail while the phone keeps its network. Each attempt can cost the user as much data as the whole file. */
const MAX_UPLOADS = 3;
/** How often an upload may fail in all. A long video may never get through between two losses of the network. */
const MAX_ATTEMPTS = 10;
/** How long an attempt to upload holds back the next file. Its connection may be dead, or its video long. */
const UPLOAD_TURN_MS = 60_000;

/** A message is "dropped" if the user deletes it, or if another tab has settled it. */
export type Outcome = SentMessage | 'refused' | 'dropped';

interface Waiting {
  message: UnsentMessage;
  /** False if the device's storage is full or blocked. The message is then lost with the page. */
  isStored: boolean;
  failures: number;
  outcome: Promise<Outcome>;
  settle(outcome: Outcome): void;
}

/** A message with a file, as its chat shows it. */
interface SendingMedia {
  message: UnsentMessage;
  row: ChatMessage;
  outcome: Promise<Outcome>;
  /** Aborted if the user deletes the message before its file has been uploaded. */
  deletion: AbortController;
}

interface Outbox {
  ownId: string;
  partnerId: string;
  conversationId: string;
  waiting: Waiting[];
  /** From the start of the upload until the message has settled. Only this page has the previews. */
  media: Set<SendingMedia>;
  isSending: boolean;
  /** Settles when the next upload may start. Files are uploaded one after the other, so that they arrive in order. */
  lastUpload: Promise<unknown>;
  /** Ends the pause after a failed attempt. */
  wake(): void;
}

const outboxes = new Map<string, Outbox>();

function outboxOf(ownId: string, partnerId: string): Outbox {
  const key = `${ownId} ${partnerId}`;
  const existing = outboxes.get(key);
  if (existing) return existing;
  const outbox: Outbox = {
    ownId,
    partnerId,
    conversationId: '',
    waiting: [],
    media: new Set(),
    isSending: false,
    lastUpload: Promise.resolve(),
    wake() {},
  };
  outboxes.set(key, outbox);
  return outbox;
}

function add(outbox: Outbox, message: UnsentMessage, isStored: boolean): Waiting {
  let settle: Waiting['settle'] = () => {};
  const outcome = new Promise<Outcome>((resolve) => {
    settle = resolve;
  });
  const added = { message, isStored, failures: 0, outcome, settle };
  outbox.waiting.push(added);
  // Two tabs can add messages to the same chat in turn.
  outbox.waiting.sort((a, b) => a.message.timestamp - b.message.timestamp);
  return added;
}

function settle(outbox: Outbox, settled: Waiting, outcome: Outcome): void {
  const { key } = settled.message;
  const { entry } = unsentMessages(outbox.ownId);
  entry(key).remove();
  outbox.waiting = outbox.waiting.filter(({ message }) => message.key !== key);
  for (const one of outbox.waiting) {
    const { content } = one.message;
    if (typeof outcome !== 'object' || content.replyToId !== key) continue;
    one.message = { ...one.message, content: { ...content, replyToId: outcome.id } };
    if (one.isStored) entry(one.message.key).write(one.message);
  }
  settled.settle(outcome);
}

/**
 * Whether to give up. Other errors, such as an outage, a gateway's error or an ended session, can pass. But if the server keeps
 * accepting another request while the message fails, the fault lies in the message: a firewall may object to its text.
 */
async function isRefusal(outbox: Outbox, failed: Waiting, error: unknown): Promise<boolean> {
  if (refusalText(error) !== undefined) return true;
  if (!(error instanceof ApiFailure)) return false;
  await openConversation(outbox.ownId, outbox.partnerId);
  failed.failures += 1;
  return failed.failures >= MAX_FAILURES;
}

/** Shows a toast, which names the partner unless their chat is open. */
export function notifyUnsent(name: string, partnerId: string | undefined, reason: string): void {
  const isOpen = navigation.get().openChat?.backendRecipientId === partnerId;
  notify(isOpen ? reason : `To ${name}: ${reason}`, 'error');
}

async function attempt(outbox: Outbox, { key, content }: UnsentMessage): Promise<SentMessage> {
  outbox.conversationId ||= await openConversation(outbox.ownId, outbox.partnerId);
  assertOwnSession(outbox);
  // The original of a reply may still be uploading, and texts do not wait for uploads.
  const replyToId = isSendKey(content.replyToId) ? undefined : content.replyToId;
  return messagingService.sendMessage(outbox.conversationId, { ...content, replyToId }, key);
}

function refuse(outbox: Outbox, refused: Waiting, error: unknown): void {
  const { key, partnerId, partnerName, content, failure } = refused.message;
  console.error(failure[1], error);
  settle(outbox, refused, 'refused');
  // The user has the text back, so it must not be in the chat as well if an attempt did arrive.
  rememberDeleted(key);
  if (content.type === 'text') restoreText(draftOf(outbox.ownId, partnerId), content.text ?? '');
  if (currentUserId() === outbox.ownId) notifyUnsent(partnerName, partnerId, refusalText(error) ?? failure[0]);
}

const isInStorage = ({ ownId }: Outbox, { message }: Waiting): boolean => Boolean(unsentMessages(ownId).entry(message.key).read());

async function sendFirst(outbox: Outbox, first: Waiting): Promise<void> {
  const { key } = first.message;
  const isSettledElsewhere = () => first.isStored && !isInStorage(outbox, first);
  if (isSettledElsewhere()) return settle(outbox, first, 'dropped');
  try {
    const sent = await attempt(outbox, first.message);
    const wasDeleted = await deleteIfRemembered(key, sent.conversationId, sent.id);
    settle(outbox, first, wasDeleted ? 'dropped' : sent);
    // The inbox's socket does not announce the user's own messages.
    if (!navigation.get().openChat) inboxUpdated.send();
  } catch (error) {
    if (!(await isRefusal(outbox, first, error))) throw error;
    if (outbox.waiting.includes(first) && !isSettledElsewhere()) refuse(outbox, first, error);
  }
}

async function sendAll(outbox: Outbox): Promise<void> {
  if (outbox.isSending) return;
  outbox.isSending = true;
  let pauseMs = FIRST_PAUSE_MS;
  while (outbox.waiting[0] && currentUserId() === outbox.ownId) {
    try {
      await sendFirst(outbox, outbox.waiting[0]);
      pauseMs = FIRST_PAUSE_MS;
    } catch {
      const isWoken = await new Promise((resolve) => {
        outbox.wake = () => resolve(true);
        setTimeout(resolve, pauseMs);
      });
      pauseMs = isWoken ? FIRST_PAUSE_MS : Math.min(2 * pauseMs, LONGEST_PAUSE_MS);
    }
  }
  outbox.isSending = false;
}

/** Sends a message as soon as the network allows it. Never rejects. */
export function post({ ownId, store }: Thread, message: UnsentMessage): Promise<Outcome> {
  const outbox = outboxOf(ownId, message.partnerId);
  outbox.conversationId ||= store.get().conversationId;
  const { outcome } = add(outbox, message, unsentMessages(ownId).entry(message.key).write(message));
  resume();
  return outcome;
}

/** Everything that a user has sent and the server has not confirmed, in all chats. */
export const unconfirmedOf = (userId: string): UnsentMessage[] =>
  [...outboxes.values()]
    .filter(({ ownId }) => ownId === userId)
    .flatMap(({ media, waiting }) => [...media, ...waiting])
    .map(({ message }) => message);

export const unsentIn = ({ ownId, chat }: Thread): readonly Waiting[] => outboxOf(ownId, chat.backendRecipientId ?? '').waiting;

export const mediaIn = ({ ownId, chat }: Thread): Set<SendingMedia> => outboxOf(ownId, chat.backendRecipientId ?? '').media;

/** Returns false if the message is not waiting. */
export function dropUnsent({ ownId, chat }: Thread, key: MessageId): boolean {
  const outbox = outboxOf(ownId, chat.backendRecipientId ?? '');
  const hasKey = ({ message }: Waiting | SendingMedia) => message.key === key;
  const dropped = outbox.waiting.find(hasKey);
  const uploading = [...outbox.media].find(hasKey);
  if (dropped) settle(outbox, dropped, 'dropped');
  else if (uploading) uploading.deletion.abort();
  else return false;
  rememberDeleted(String(key));
  return true;
}

interface Upload<Media> {
  send(): Promise<Media>;
  deleted: AbortSignal;
  /** Called if an attempt takes long. */
  endTurn(): void;
}

/** How often the browser has gone offline. */
let networkLosses = 0;
window.addEventListener('offline', () => {
  networkLosses += 1;
});

/** Repeats an upload until the network and the server have accepted it. Rejects if it is no longer wanted. */
async function uploadOnline<Media>(outbox: Outbox, { send, deleted, endTurn }: Upload<Media>): Promise<Media> {
  const { ownId, partnerId } = outbox;
  let attempts = 0;
  let failures = 0;
  for (let pauseMs = FIRST_PAUSE_MS; ; pauseMs = Math.min(2 * pauseMs, LONGEST_PAUSE_MS)) {
    await whenOnline();
    if (deleted.aborted || currentUserId() !== ownId || outbox !== outboxOf(ownId, partnerId)) throw new StaleResponse();
    // After a failure, a small request finds out whether an attempt is worth its data. A refusal also counts as a response.
    const isReachable = attempts === 0 || (await openConversation(ownId, partnerId).then(Boolean, refusalText));
    const timer = setTimeout(endTurn, UPLOAD_TURN_MS);
    const earlierLosses = networkLosses;
    try {
      if (isReachable) return await send();
    } catch (error) {
      if (refusalText(error) !== undefined || error instanceof StaleResponse) throw error;
      attempts += 1;
      // `failures` leaves out an attempt during which the browser went offline. It may notice that only after the request has failed.
      await new Promise((resolve) => setTimeout(resolve, FIRST_PAUSE_MS));
      if (networkLosses === earlierLosses) failures += 1;
      if (failures === MAX_UPLOADS || attempts === MAX_ATTEMPTS) throw error;
    } finally {
      clearTimeout(timer);
    }
    await new Promise((resolve) => setTimeout(resolve, pauseMs));
  }
}

/** Uploads a file after the chat's earlier ones. Resolves to undefined if it is deleted, and rejects if the user has logged out since. */
export async function uploadInTurn<Media>(
  { ownId, chat }: Thread,
  send: () => Promise<Media>,
  deleted: AbortSignal,
): Promise<Media | undefined> {
  const outbox = outboxOf(ownId, chat.backendRecipientId ?? '');
  const { lastUpload } = outbox;
  let endTurn = () => {};
  const turn = new Promise<void>((resolve) => {
    endTurn = resolve;
  });
  // A photo that is deleted before its turn must not let the next one overtake those before it.
  outbox.lastUpload = lastUpload.then(() => turn);
  const deletion = new Promise<undefined>((resolve) => deleted.addEventListener('abort', () => resolve(undefined)));
  const uploaded = lastUpload.then(() => uploadOnline(outbox, { send, deleted, endTurn }));
  const media = await trackUpload(ownId, Promise.race([deletion, uploaded]).finally(endTurn));
  if (outbox !== outboxOf(ownId, outbox.partnerId)) throw new StaleResponse();
  return media;
}

unsentDiscarded.listen((userId) => {
  for (const [key, outbox] of outboxes) {
    if (outbox.ownId !== userId) continue;
    outboxes.delete(key);
    // A tab that was asleep hears of the log-out late, when newer messages may be in storage.
    for (const waiting of outbox.waiting) if (!isInStorage(outbox, waiting)) settle(outbox, waiting, 'dropped');
  }
});

/** Tries again at once, and takes over what an earlier page or another tab left unsent. */
export function resume(): void {
  const ownId = currentUserId();
  if (!ownId) return;
  for (const message of unsentMessages(ownId).list()) {
    const outbox = outboxOf(ownId, message.partnerId);
    if (!outbox.waiting.some(({ message: { key } }) => key === message.key)) add(outbox, message, true);
  }
  for (const outbox of outboxes.values()) {
    if (outbox.ownId !== ownId) continue;
    outbox.wake();
    sendAll(outbox);
  }
}

initPerAccount(resume);
window.addEventListener('online', resume);
document.addEventListener('visibilitychange', () => document.hidden || resume());
