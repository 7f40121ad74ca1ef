// Messages on their way to the server. Those of one chat are sent in order: each waits for the network and for the ones before it.
import { currentUserId, initPerAccount } from '#/services/accountScope.ts';
import { notify } from '#/services/lib/index.ts';
import { messagingService } from '#/services/messagingService.ts';
import { navigation } from '#/services/state/navigation.ts';
import { inboxUpdated } from '#/services/state/unreadCounts.ts';
import type { SentMessage } from '#/shared/wire/messages.ts';
import { isSendKey, type MessageId } from '../chatMessage.ts';
import { draftOf, restoreText } from './drafts.ts';
import { assertOwnSession, openConversation, refusalText, type Thread } from './thread.ts';
import { type UnsentMessage, unsentMessages } from './unsentMessages.ts';

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 8000;

/** A message is "dropped" if the user deletes it, or if another tab has settled it. */
export type Outcome = SentMessage | 'refused' | 'dropped';

interface Waiting {
  message: UnsentMessage;
  /** False if the device's storage is full or blocked. The message is then lost with the page. */
  isStored: boolean;
  outcome: Promise<Outcome>;
  settle(outcome: Outcome): void;
}

interface Outbox {
  ownId: string;
  partnerId: string;
  conversationId: string;
  waiting: Waiting[];
  isSending: boolean;
  /** Ends the pause after a failed attempt. */
  wake(): void;
}

const outboxes = new Map<string, Outbox>();

function outboxOf(ownId: string, partnerId: string): Outbox {
  const key = `${ownId} ${partnerId}`;
  const outbox = outboxes.get(key) ?? { ownId, partnerId, conversationId: '', waiting: [], isSending: false, wake() {} };
  outboxes.set(key, outbox);
  return outbox;
}

function add(outbox: Outbox, message: UnsentMessage, isStored: boolean): Waiting {
  let settle: Waiting['settle'] = () => {};
  const outcome = new Promise<Outcome>((resolve) => {
    settle = resolve;
  });
  const added = { message, isStored, outcome, settle };
  outbox.waiting.push(added);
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

/** Anything else, such as an outage, a gateway's error or an ended session, can pass. */
const isRefusal = (error: unknown): boolean => refusalText(error) !== undefined;

/** Shows a toast, which names the partner unless their chat is open. */
export function notifyFailure(name: string, partnerId: string | undefined, reason: string): void {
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
  const { partnerId, partnerName, content, failure } = refused.message;
  console.error(failure[1], error);
  settle(outbox, refused, 'refused');
  if (content.type === 'text') restoreText(draftOf(outbox.ownId, partnerId), content.text ?? '');
  if (currentUserId() === outbox.ownId) notifyFailure(partnerName, partnerId, refusalText(error) ?? failure[0]);
}

/** Deletes a message that the user had deleted before it arrived. If that fails, the thread does it when it next lists the message. */
async function deleteArrived({ conversationId, id }: SentMessage, key: string): Promise<void> {
  await messagingService.deleteMessage(conversationId, id).catch(() => deletedKeys.add(key));
}

async function sendFirst(outbox: Outbox, first: Waiting): Promise<void> {
  const isSettledElsewhere = first.isStored && !unsentMessages(outbox.ownId).entry(first.message.key).read();
  if (isSettledElsewhere) return settle(outbox, first, 'dropped');
  try {
    const sent = await attempt(outbox, first.message);
    if (takeDeletedKey(first.message.key)) return await deleteArrived(sent, first.message.key);
    settle(outbox, first, sent);
    // The inbox's socket does not announce the user's own messages.
    if (!navigation.get().openChat) inboxUpdated.send();
  } catch (error) {
    if (!isRefusal(error)) throw error;
    if (outbox.waiting.includes(first)) refuse(outbox, first, error);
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

function start(outbox: Outbox): void {
  outbox.wake();
  sendAll(outbox);
}

/** Sends a message as soon as the network allows it. Never rejects. */
export function post({ ownId, chat, store }: Thread, message: Omit<UnsentMessage, 'partnerId' | 'partnerName'>): Promise<Outcome> {
  const { backendRecipientId: partnerId = '', name: partnerName } = chat;
  const outbox = outboxOf(ownId, partnerId);
  outbox.conversationId ||= store.get().conversationId;
  const unsent = { ...message, partnerId, partnerName };
  const { outcome } = add(outbox, unsent, unsentMessages(ownId).entry(unsent.key).write(unsent));
  start(outbox);
  return outcome;
}

export const unsentIn = ({ ownId, chat }: Thread): readonly Waiting[] => outboxOf(ownId, chat.backendRecipientId ?? '').waiting;

/** The keys of messages that the user deleted while they were waiting. They may have arrived. */
const deletedKeys = new Set<unknown>();

/** Returns false if the message is not waiting, such as one whose file is being uploaded. */
export function dropUnsent({ ownId, chat }: Thread, key: MessageId): boolean {
  const outbox = outboxOf(ownId, chat.backendRecipientId ?? '');
  const dropped = outbox.waiting.find(({ message }) => message.key === key);
  if (!dropped) return false;
  deletedKeys.add(key);
  settle(outbox, dropped, 'dropped');
  return true;
}

/** Whether the user deleted the message while it was waiting. True only once. */
export const takeDeletedKey = (key: unknown): boolean => deletedKeys.delete(key);

/** Tries again at once, and takes over what an earlier page or another tab left unsent. */
export function resume(): void {
  const ownId = currentUserId();
  if (!ownId) return;
  for (const message of unsentMessages(ownId).list()) {
    const outbox = outboxOf(ownId, message.partnerId);
    if (!outbox.waiting.some(({ message: { key } }) => key === message.key)) add(outbox, message, true);
  }
  for (const outbox of outboxes.values()) if (outbox.ownId === ownId) start(outbox);
}

initPerAccount(resume);
window.addEventListener('online', resume);
document.addEventListener('visibilitychange', () => document.hidden || resume());
