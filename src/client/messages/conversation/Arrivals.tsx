import { useEffect, useState } from 'react';
import { type ChatMessage, excerptOf, isOwn, keyOf } from '../chatMessage.ts';
import type { Thread, ThreadState } from '../thread/thread.ts';

/** The partner's messages that have been added, other than the history: the first load, and what comes before a message already known. */
function arrivals({ messages }: ThreadState, previous: ThreadState): ChatMessage[] {
  if (messages === previous.messages) return [];
  const known = new Set(previous.messages.map(keyOf));
  const start = known.size === 0 && previous.status === 'ready' ? 0 : messages.findIndex((message) => known.has(keyOf(message)));
  return start < 0 ? [] : messages.slice(start).filter((message) => !known.has(keyOf(message)) && !isOwn(message));
}

/** Reads new messages out. The list cannot do that, because a screen reader would also read the history as it loads. */
export function Arrivals({ thread: { store }, name }: { thread: Thread; name: string }) {
  const [latest, setLatest] = useState<ChatMessage[]>([]);
  useEffect(
    () =>
      store.subscribe((state, previous) => {
        const arrived = arrivals(state, previous);
        if (arrived.length > 0) setLatest(arrived);
      }),
    [store],
  );
  return (
    <div aria-live="polite" className="sr-only">
      {latest.map((message) => (
        <p key={keyOf(message)}>
          {name}: {excerptOf(message)}
        </p>
      ))}
    </div>
  );
}
