/*
 * Adds two optional bars under the chat header: a search field and a count of pinned messages.
 * Both read the thread's store and write back to it, so the message list filters by the same
 * `search` value that is typed here.
 */
import { Pin } from 'lucide-react';
import { Button, SearchField, useBackGesture } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { Thread } from '../thread/thread.ts';

export function SearchBar({ thread: { store } }: { thread: Thread }) {
  const text = useStore(store, ({ search }) => search ?? '');
  // Null closes the search, whereas clearing the field stores an empty string and leaves the bar
  // open.
  const close = () => store.set({ search: null });
  useBackGesture(true, close);
  return (
    <div className="flex items-center gap-1 pr-1 pb-2.5 pl-3">
      <SearchField
        autoFocus
        label="Search in this conversation"
        placeholder="Search in this conversation..."
        value={text}
        onChange={(search) => store.set({ search })}
        className="min-w-0 flex-1"
      />
      <Button variant="quiet" size="small" onClick={close} className="px-3!">
        Done
      </Button>
    </div>
  );
}

export function PinnedBar({ thread: { store } }: { thread: Thread }) {
  const count = useStore(store, ({ pinnedKeys }) => pinnedKeys.length);
  // Zero never reaches the text below, so testing for more than one is enough: "1 pinned message",
  // "2 pinned messages".
  if (count === 0) return null;
  return (
    <div className="flex h-11 items-center gap-2 border-t border-hairline pr-1 pl-4 text-sm font-semibold text-soft">
      <Pin aria-hidden size={15} className="fill-amber text-amber" />
      <span className="flex-1">{`${count} pinned message${count > 1 ? 's' : ''}`}</span>
      <Button variant="quiet" size="small" onClick={() => store.set({ pinnedKeys: [] })} className="px-3!">
        Clear All
      </Button>
    </div>
  );
}
