import { type ChatMessage, isOwn, keyOf, type MessageId } from '../chatMessage.ts';

/** A reaction, edit or deletion made on this device, which responses to older requests must not undo. */
export interface Override {
  id: MessageId;
  patch: Partial<ChatMessage>;
  /** The last list request that may predate the change. Infinite while the change is in flight. */
  lastStaleRequest: number;
}

/** Messages that are being sent come last, because the server will give them the time at which they arrive. */
const inOrder = (a: ChatMessage, b: ChatMessage): number =>
  Number(a.status === 'sending') - Number(b.status === 'sending') || (a.timestamp ?? 0) - (b.timestamp ?? 0);

/**
 * Adds a page to the list, or updates the part of the list that it covers. `request` is the number of the request that returned
 * it. Unchanged messages, and an unchanged list, keep their identity so that they do not re-render.
 */
export function mergeThread(current: ChatMessage[], page: ChatMessage[], request = 0, overrides: Iterable<Override> = []): ChatMessage[] {
  const others = new Map(current.map((message) => [keyOf(message), message]));
  const newerOverrides = [...overrides].filter(({ lastStaleRequest }) => request <= lastStaleRequest);

  const update = (row: ChatMessage): ChatMessage => {
    const previous = others.get(keyOf(row));
    others.delete(keyOf(row));
    // Starting from the previous record keeps what only this device knows, such as the length of a voice note.
    const next = { ...previous, ...row };
    for (const { id, patch } of newerOverrides) if (id === row.id && !row.deletedAt) Object.assign(next, patch);
    return previous && JSON.stringify(previous) === JSON.stringify(next) ? previous : next;
  };
  const updated = page.map(update);

  // The partner reads a whole conversation at once.
  const readUntil = page.findLast((row) => isOwn(row) && row.status === 'read')?.timestamp ?? 0;
  const markRead = (message: ChatMessage): ChatMessage =>
    message.status === 'sent' && isOwn(message) && (message.timestamp ?? 0) < readUntil ? { ...message, status: 'read' } : message;

  const merged = [...updated, ...[...others.values()].map(markRead)].sort(inOrder);
  return merged.length === current.length && merged.every((message, index) => message === current[index]) ? current : merged;
}
