/*
 * Shows the scrolling messages of a chat with day headings, search results, loading states and the
 * typing bubble. The scroller is a reversed column, so its zero position is the newest message and
 * scrolling up gives negative values; the scrolling code here depends on that. Other code asks for
 * a message by setting `soughtKey` in the store, and an effect scrolls to it and clears the
 * request. The small components below each read their own part of the store, so a change in typing
 * or status does not redraw the rows.
 */
import './conversation.css';
import { ArrowDown } from 'lucide-react';
import { Fragment, type MouseEvent, useEffect, useRef, useState } from 'react';
import { LoadMore } from '#/client/common/LoadMore.tsx';
import { Button, IconButton, Spinner } from '#/client/kit/index.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { formatDate, textFilter, usePoll, useStore } from '#/services/lib/index.ts';
import { type ChatMessage, isOwn, keyOf } from '../chatMessage.ts';
import { connect, conversationIdOf, loadEarlier } from '../thread/sync.ts';
import { clearSelection, type Thread } from '../thread/thread.ts';
import { Arrivals } from './Arrivals.tsx';
import { MessageRow } from './MessageRow.tsx';
import { PartnerCard, SupporterInsights } from './PartnerCard.tsx';
import { useScrollAnchor } from './useScrollAnchor.ts';

const RETRY_MS = 5000;

/**
 * A message without a timestamp is placed under today. The result is a local calendar day, so it
 * can be compared as a plain string.
 */
const dayOf = ({ timestamp }: ChatMessage): string => new Date(timestamp ?? Date.now()).toDateString();

function dayLabel(day: string): string {
  const date = new Date();
  if (day === date.toDateString()) return 'TODAY';
  // Changes `date` in place, so it must come after the test for today. `setDate` crosses month
  // ends by itself: on 1 March it gets 0, which is the last day of February.
  date.setDate(date.getDate() - 1);
  return day === date.toDateString() ? 'YESTERDAY' : formatDate(Date.parse(day)).toUpperCase();
}

export function MessageList({ thread, chat }: { thread: Thread; chat: ChatDialogue }) {
  const { store, variant } = thread;
  const scroller = useRef<HTMLDivElement>(null);
  const hasEarlier = useStore(store, (state) => state.hasEarlier);
  const soughtKey = useStore(store, (state) => state.soughtKey);
  // True once the reader is more than one screen above the newest message. With a height of 600, a
  // `scrollTop` of -600 does not count yet and -601 does.
  const [isFarUp, setFarUp] = useState(false);
  useScrollAnchor(scroller);

  useEffect(() => {
    if (soughtKey === null) return;
    // The key goes into a quoted selector, so quotes or backslashes in it have to be escaped, and
    // `String` covers keys that are not strings. If no row matches, nothing scrolls, but the
    // request is still cleared below.
    const row = scroller.current?.querySelector(`[data-key="${CSS.escape(String(soughtKey))}"]`);
    const reveal = () => row?.scrollIntoView({ block: 'center' });
    reveal();
    // The rows that this has brought into view had estimated heights until they were rendered.
    requestAnimationFrame(() => requestAnimationFrame(reveal));
    // Fades the row in twice, 600 ms in all, to show which message was meant.
    row?.animate({ opacity: [0.2, 1] }, { duration: 300, iterations: 2 });
    // Without this reset, asking for the same message again would not change the value and the
    // effect would not run. The reset itself triggers one more run, which ends at the null check.
    store.set({ soughtKey: null });
  }, [soughtKey, store]);

  // Sending a message scrolls to it; receiving one leaves the reader where they are.
  useEffect(
    () =>
      store.subscribe(({ messages }, previous) => {
        const last = messages.at(-1);
        // Both tests are needed. Going from messages 3, 4 to 1, 2, 3, 4 makes the list longer but
        // keeps the same last message, so loading an earlier page is not mistaken for a new one.
        // Replacing the last message leaves the length alone.
        const isNew = messages.length > previous.messages.length && last !== previous.messages.at(-1);
        // An own message that already has a server id when it arrives does not move the reader
        // either. Position 0 is the bottom, because the column is reversed.
        if (isNew && last && isOwn(last) && !last.serverMessageId) scroller.current?.scrollTo({ top: 0 });
      }),
    [store],
  );

  // Clicks inside an `article` are left to the row, so only the space around the messages clears
  // the selection.
  const deselect = ({ target }: MouseEvent) => target instanceof Element && !target.closest('article') && clearSelection(thread);
  return (
    <div className="relative flex min-h-0 flex-1 flex-col">
      {/* The reversed column starts at the bottom, and stays there while images load or the keyboard opens. */}
      {/* biome-ignore lint/a11y: a click beside the messages is a shortcut for "Cancel Selection" */}
      <div
        ref={scroller}
        onClick={deselect}
        onKeyDown={({ key }) => key === 'Escape' && clearSelection(thread)}
        onScroll={({ currentTarget: { scrollTop, clientHeight } }) => setFarUp(-scrollTop > clientHeight)}
        className="flex min-h-0 flex-1 flex-col-reverse overflow-x-hidden overflow-y-auto overscroll-contain [scrollbar-width:thin]"
      >
        <div className="mb-auto shrink-0 pb-2">
          {!hasEarlier && (
            <>
              <PartnerCard thread={thread} chat={chat} />
              {variant.hasCreatorTools && <SupporterInsights thread={thread} chat={chat} />}
            </>
          )}
          <Rows thread={thread} />
          <LoadStatus thread={thread} />
          <TypingBubble thread={thread} name={chat.name} />
        </div>
      </div>
      <Arrivals thread={thread} name={chat.name} />
      {isFarUp && (
        <IconButton
          label="Scroll to the newest messages"
          icon={ArrowDown}
          variant="glass"
          onClick={() => scroller.current?.scrollTo({ top: 0 })}
          className="absolute! right-3 bottom-2"
        />
      )}
    </div>
  );
}

function Rows({ thread }: { thread: Thread }) {
  const messages = useStore(thread.store, (state) => state.messages);
  const query = useStore(thread.store, ({ search }) => search?.trim() ?? '');
  const hasEarlier = useStore(thread.store, (state) => state.hasEarlier);
  const matches = textFilter(query);
  // Filters only what has been loaded, which is why the notes below tell the user how many
  // messages were searched, and say "No messages found" only once nothing earlier is left.
  const shown = messages.filter(({ text }) => matches(text));
  const days = shown.map(dayOf);
  // Live announcements are off for the log, so earlier pages are not read aloud as they load.
  // `LoadMore` is keyed by the query, so a new search gives it a fresh state.
  return (
    <div role="log" aria-live="off" aria-label="Messages" className="message-rows relative">
      {query && hasEarlier && <p className="pt-6 text-center text-sm text-soft">Searched the newest {messages.length} messages</p>}
      {hasEarlier && (
        <LoadMore
          key={query}
          at="top"
          what="earlier messages"
          startLabel={query && 'Search earlier messages'}
          load={() => loadEarlier(thread)}
        />
      )}
      {shown.map((message, index) => {
        // Compares with the previous message shown, not the previous one loaded, so headings stay
        // right during a search. The first row is compared with undefined and always gets a
        // heading.
        const day = days[index] ?? '';
        return (
          <Fragment key={keyOf(message)}>
            {day !== days[index - 1] && (
              <p className="mx-auto mt-4 mb-2 w-fit rounded-full bg-ground/60 px-2.5 py-1 text-2xs font-bold tracking-wider text-muted">
                {dayLabel(day)}
              </p>
            )}
            <MessageRow thread={thread} message={message} />
          </Fragment>
        );
      })}
      {query && shown.length === 0 && !hasEarlier && <p className="py-8 text-center text-sm text-soft">No messages found</p>}
    </div>
  );
}

function LoadStatus({ thread }: { thread: Thread }) {
  // A refusal counts as ready, since the footer already gives the reason and a spinner or an error
  // here would contradict it.
  const status = useStore(thread.store, (state) => (state.refusal ? 'ready' : state.status));
  if (status === 'ready') return null;
  return (
    <div className="grid justify-items-center gap-3 py-8 text-sm text-soft">
      {status === 'loading' ? <Spinner size={22} label="Loading messages" /> : <LoadFailure thread={thread} />}
    </div>
  );
}

function LoadFailure({ thread }: { thread: Thread }) {
  // The poll lasts as long as this component is mounted. A rejected attempt is swallowed, because
  // the text already says that loading failed and the next attempt will follow.
  usePoll(() => conversationIdOf(thread).catch(() => undefined), RETRY_MS, { whenVisible: true });
  return (
    <>
      Could not load messages.
      <Button size="small" onClick={() => connect(thread)}>
        Try again
      </Button>
    </>
  );
}

function TypingBubble({ thread, name }: { thread: Thread; name: string }) {
  const isTyping = useStore(thread.store, (state) => state.isPartnerTyping);
  if (!isTyping) return null;
  return (
    <div
      role="status"
      aria-label={`${name} is typing`}
      className="typing-dots mt-2.5 ml-3 flex h-9.5 w-fit items-center gap-1 rounded-media rounded-bl-tail bg-raised px-4 *:size-1.5 *:rounded-full *:bg-soft"
    >
      <span />
      <span />
      <span />
    </div>
  );
}
