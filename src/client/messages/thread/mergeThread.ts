import { type ChatMessage, isOwn, type MessageId } from '../chatMessage.ts';

/** How long an own message stays in the list although the server's responses lack it. */
const KEEP_OWN_MS = 60_000;

/** A reaction, edit or deletion made on this device, which responses to older requests must not undo. */
export interface Override {
  id: MessageId;
  patch: Partial<ChatMessage>;
  /** The last list request that may predate the change. Infinite while the change is in flight. */
  lastStaleRequest: number;
}

interface MergeContext {
  /** The number of the request that returned the rows. */
  request: number;
  overrides: Iterable<Override>;
  pendingSends: ReadonlySet<MessageId>;
  now: number;
}

export const byTimestamp = (a: ChatMessage, b: ChatMessage): number => (a.timestamp ?? 0) - (b.timestamp ?? 0);

const isSending = (message: ChatMessage): boolean => message.status === 'sending';

/**
 * The room announces a message before its sender gets the response, so the list may already contain a message that is
 * still pending here. That row is held back until the send settles; otherwise the message would briefly appear twice.
 */
function findEchoes(current: ChatMessage[], unknownRows: ChatMessage[]): Set<ChatMessage> {
  const echoes = new Set<ChatMessage>();
  for (const { type = 'text', text } of current.filter(isSending)) {
    const echo = unknownRows.findLast(
      (row) => isOwn(row) && !echoes.has(row) && row.type === type && (type !== 'text' || row.text === text),
    );
    if (echo) echoes.add(echo);
  }
  return echoes;
}

/** The list after a response. Unchanged messages, and an unchanged list, keep their identity so that they do not re-render. */
export function mergeThread(current: ChatMessage[], rows: ChatMessage[], context: MergeContext): ChatMessage[] {
  const { request, pendingSends, now } = context;
  const known = new Map(current.map((message) => [message.id, message]));
  const overrides = [...context.overrides].filter(({ lastStaleRequest }) => request <= lastStaleRequest);
  const echoes = findEchoes(
    current,
    rows.filter(({ id }) => !known.has(id)),
  );

  const update = (row: ChatMessage): ChatMessage => {
    const previous = known.get(row.id);
    // Starting from the previous record keeps what only this device knows, such as the length of a voice note.
    const next = { ...previous, ...row };
    for (const { id, patch } of overrides) if (id === row.id && !row.deletedAt) Object.assign(next, patch);
    return previous && JSON.stringify(previous) === JSON.stringify(next) ? previous : next;
  };

  const listed = new Set(rows.map(({ id }) => id));
  const isProtected = (message: ChatMessage) =>
    isSending(message) || pendingSends.has(message.id) || (isOwn(message) && now - (message.timestamp ?? 0) < KEEP_OWN_MS);

  const merged = [
    ...rows.filter((row) => !echoes.has(row)).map(update),
    ...current.filter((message) => !listed.has(message.id) && isProtected(message)),
  ].sort(byTimestamp);
  return merged.length === current.length && merged.every((message, index) => message === current[index]) ? current : merged;
}
