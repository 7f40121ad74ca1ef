// What the user can do with a message that is already in the thread.
import { copyAndNotify, isSessionEnded, notify } from '#/services/lib/index.ts';
import { messagingService } from '#/services/messagingService.ts';
import { EDIT_WINDOW_MS } from '#/shared/wire/messages.ts';
import { type ChatMessage, deletedLook, emojiOf, keyOf, reactionKeyOf, triggerHaptic } from '../chatMessage.ts';
import { restoreText } from './drafts.ts';
import type { Override } from './mergeThread.ts';
import { dropUnsent } from './outbox.ts';
import { clearSelection, findMessage, patchMessage, refusalText, removeMessage, requireSession, type Thread, write } from './thread.ts';

/** False, with a toast, for a message of a real conversation that the server does not have. */
function requireSent(thread: Thread, message: ChatMessage): boolean {
  // A local chat has no server copy of its messages, so there the check passes without an id.
  if (!thread.isPersistent || message.serverMessageId) return true;
  notify('This message has not been sent. No change was made.', 'info');
  return false;
}

interface ServerChange {
  /** Applied at once, and reverted if the request fails. */
  optimistic?: Partial<ChatMessage>;
  /** Resolves to the fields that the server confirmed. */
  send(messageId: string, conversationId: string): Promise<Partial<ChatMessage>>;
  /**
   * The toast is a fallback for errors that have no refusal text of their own; the log text goes
   * to the console.
   */
  failure: [toast: string, log: string];
}

/** Resolves to the confirmed fields, or to null after a failure. */
async function changeOnServer(thread: Thread, message: ChatMessage, { optimistic = {}, send, failure }: ServerChange) {
  // Infinity marks a change that is still in flight, so no thread request counts as recent enough
  // to replace it. A finite number takes its place once the server has confirmed.
  const override: Override = { id: message.id, patch: optimistic, lastStaleRequest: Number.POSITIVE_INFINITY };
  thread.overrides.add(override);
  patchMessage(thread, message, optimistic);
  try {
    override.patch = await write(thread, () => send(String(message.id), thread.store.get().conversationId));
    // Read after the answer, not before: requests begun up to now may have been served the state
    // from before the change.
    override.lastStaleRequest = thread.requestCount;
    // Later changes to the same message are still in flight, and stay on top.
    for (const { id, patch } of thread.overrides) if (id === message.id) patchMessage(thread, message, patch);
    return override.patch;
  } catch (error) {
    // Removed before the fields are reverted, so that the failed change is not applied again from
    // the set.
    thread.overrides.delete(override);
    // Only the fields this change touched go back, to their values in the `message` passed in.
    // After a failed edit these are `text` and `isEdited`. A deletion has no optimistic fields and
    // so nothing to revert.
    const fields = Object.keys(optimistic) as (keyof ChatMessage)[];
    patchMessage(thread, message, Object.fromEntries(fields.map((field) => [field, message[field]])));
    console.error(failure[1], error);
    // An ended session is logged but gets no toast here.
    if (!isSessionEnded(error)) notify(refusalText(error) ?? failure[0], 'error');
    return null;
  } finally {
    // Runs after success and failure alike, so the thread is refreshed from the server in both
    // cases.
    thread.refreshThread();
  }
}

/** Sets the user's reaction, or removes it if it is the same. Resolves to whether it is now set. */
export async function toggleReaction(thread: Thread, message: ChatMessage, emoji: string): Promise<boolean> {
  triggerHaptic();
  clearSelection(thread);
  if (!requireSent(thread, message)) return false;
  // The other person's reaction, which is shown again when the user's own is removed.
  const partners = emojiOf(message.reactions?.find(({ userId }) => userId !== thread.ownId)?.reaction);
  // Removal keeps `ownReaction` as a key with the value undefined. `changeOnServer` collects the
  // fields to revert from the keys, so leaving it out would lose the old reaction after a failure.
  const reacted = (isSet: boolean) => (isSet ? { ownReaction: emoji, reaction: emoji } : { ownReaction: undefined, reaction: partners });

  if (!thread.isPersistent) {
    patchMessage(thread, message, reacted(message.ownReaction !== emoji));
    return message.ownReaction !== emoji;
  }
  // The server is sent this key rather than the emoji, so two emoji with the same key count as the
  // same reaction. The optimistic state is a guess by that comparison; the `active` in the answer
  // then decides.
  const key = reactionKeyOf(emoji);
  const confirmed = await changeOnServer(thread, message, {
    optimistic: reacted(!message.ownReaction || reactionKeyOf(message.ownReaction) !== key),
    send: async (id) => reacted((await messagingService.toggleReaction(id, key)).active),
    failure: ['Reaction could not be saved. Please try again.', 'Server message reaction failed:'],
  });
  // A failed request gives null and therefore false.
  return Boolean(confirmed?.ownReaction);
}

export function startReply({ store }: Thread, message: ChatMessage): void {
  store.set({ replyKey: keyOf(message), reactingKey: null, selectedKey: null });
}

export function startEdit(thread: Thread, message: ChatMessage): void {
  // A message without a timestamp skips the time limit. The limit is checked when editing starts,
  // not again in `submitEdit`.
  if (message.timestamp && Date.now() - message.timestamp > EDIT_WINDOW_MS)
    notify('Messages can only be edited within 5 minutes of sending.', 'error');
  else if (requireSent(thread, message)) thread.store.set({ editingKey: keyOf(message), editText: message.text ?? '', replyKey: null });
}

export const stopEditing = ({ store }: Thread): void => store.set({ editingKey: null });

/** Reopens an edit that failed. If the user has moved on, Enter must not change its meaning, so the text joins the draft instead. */
function restoreEdit({ store, draft, isClosed }: Thread, message: ChatMessage, text: string): void {
  // Three cases send the text to the draft: the thread is closed, something is typed in the draft,
  // or another edit is open.
  if (isClosed || draft.get().text || store.get().editingKey !== null) restoreText(draft, text);
  else store.set({ editingKey: keyOf(message), editText: text });
}

export async function submitEdit(thread: Thread): Promise<void> {
  // A snapshot from before `stopEditing`, so the message and the text are still at hand after the
  // editor has closed.
  const state = thread.store.get();
  const message = findMessage(state, state.editingKey);
  const text = state.editText.trim();
  // Returns with the editor still open, so blank text or a missing session does not discard the
  // edit.
  if (!text || !requireSession(thread)) return;
  triggerHaptic('send_msg');
  stopEditing(thread);
  // The message may have left the thread during the edit. The editor is closed by now, and nothing
  // is sent.
  if (!message) return;

  const edited = { text, isEdited: true };
  if (!thread.isPersistent) {
    patchMessage(thread, message, edited);
    return notify('Message edited');
  }
  const confirmed = await changeOnServer(thread, message, {
    optimistic: edited,
    // The server's answer is not used; on success the fields that were sent count as confirmed.
    send: (id, conversationId) => messagingService.editMessage(conversationId, id, text).then(() => edited),
    failure: ['Message could not be edited. Please try again.', 'Server message edit failed:'],
  });
  if (!confirmed) restoreEdit(thread, message, text);
  else if (thread.variant.confirmsEverything) notify('Message edited');
}

export async function deleteMessage(thread: Thread, message: ChatMessage): Promise<void> {
  // Comes before `requireSent`, which would refuse an unsent message in a real conversation. If
  // `dropUnsent` returns false, the checks below decide.
  if (!message.serverMessageId && dropUnsent(thread, keyOf(message))) return notify('Message deleted');
  if (!requireSent(thread, message)) return;
  if (!thread.isPersistent) {
    removeMessage(thread, message);
    // Drops the key as well, so that no pin points to a message that is gone.
    thread.store.set(({ pinnedKeys }) => ({ pinnedKeys: pinnedKeys.filter((key) => key !== keyOf(message)) }));
    return notify('Message deleted');
  }
  // Without `optimistic` the message keeps its look until the server has confirmed the deletion.
  const confirmed = await changeOnServer(thread, message, {
    send: (id, conversationId) => messagingService.deleteMessage(conversationId, id).then(() => deletedLook(Date.now())),
    failure: ['Message could not be deleted. Please try again.', 'Server message delete failed:'],
  });
  if (confirmed) notify('Message deleted');
}

export function togglePin({ store, isPersistent }: Thread, message: ChatMessage): void {
  const { pinnedKeys } = store.get();
  const others = pinnedKeys.filter((key) => key !== keyOf(message));
  // The filtered list is shorter only if the key was in it: pinning B after A gives A, B, and
  // toggling A then leaves B.
  const wasPinned = others.length < pinnedKeys.length;
  if (isPersistent) notify('Pinned messages are not saved in real conversations yet. No change was made.', 'info');
  else {
    store.set({ pinnedKeys: wasPinned ? others : [...others, keyOf(message)] });
    notify(wasPinned ? 'Unpinned message' : 'Pinned message', 'success', { subject: 'pin' });
  }
}

export function toggleStar(thread: Thread, message: ChatMessage): void {
  if (thread.isPersistent) notify('Starred messages are not saved in real conversations yet. No change was made.', 'info');
  else {
    patchMessage(thread, message, { starred: !message.starred });
    // `message` is the object from before the patch, so its old `starred` value chooses the text:
    // true means that the star was just removed.
    notify(message.starred ? 'Message unstarred' : 'Message starred', 'gold', { subject: 'star' });
  }
}

export async function copyMessage({ text }: ChatMessage, success: string): Promise<void> {
  // A message without text copies nothing and shows no toast.
  if (text) await copyAndNotify(text, success);
}

export const markViewed = (thread: Thread, message: ChatMessage): void => patchMessage(thread, message, { opened: true, expired: true });
