/*
 * Puts an open chat together: the header bars, the message list, the footer, the tools and, for
 * fans in a demonstration, the payment views. `useThread` supplies one thread object that is
 * passed to all of these, and they share state through its store instead of through callbacks
 * between siblings. This component reads only whether a search is open and whether writing is
 * refused.
 */
import { type CSSProperties, useRef } from 'react';
import { SkipLink } from '#/client/kit/index.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { useStore } from '#/services/lib/index.ts';
import { PaymentViews } from '../payments/PaymentViews.tsx';
import { useThread } from '../thread/useThread.ts';
import { ChatBackdrop, MESSAGE_FIELD, useChatTheme } from '../tools/index.ts';
import { type ChatVariant, CREATOR_VARIANT, FAN_VARIANT } from '../variants.ts';
import { ChatFooter } from './ChatFooter.tsx';
import { ChatHeader } from './ChatHeader.tsx';
import { PinnedBar, SearchBar } from './HeaderBars.tsx';
import { MessageList } from './MessageList.tsx';
import { ToolHost } from './ToolHost.tsx';
import { useVisibleArea } from './useVisibleArea.ts';

interface ChatScreenProps {
  chat: ChatDialogue;
  onBack(): void;
}

/**
 * The two screens differ only in the variant, which the components below consult for their tools,
 * quick replies and wording.
 */
export const CreatorChatScreen = (props: ChatScreenProps) => <ConversationScreen {...props} variant={CREATOR_VARIANT} />;
export const FanChatScreen = (props: ChatScreenProps) => <ConversationScreen {...props} variant={FAN_VARIANT} />;

/** One open chat. Each child subscribes to its own slice of the thread, so a keystroke or a new message re-renders very little. */
function ConversationScreen({ chat, variant, onBack }: ChatScreenProps & { variant: ChatVariant }) {
  const thread = useThread(chat, variant);
  const screen = useRef<HTMLElement>(null);
  useVisibleArea(screen);
  // Both values are reduced to booleans, so the letters of a query do not matter here. The test is
  // against null because an empty string means that the search bar is open with nothing typed yet.
  const { isSearching, canWrite } = useStore(thread.store, ({ search, refusal }) => ({ isSearching: search !== null, canWrite: !refusal }));
  // The bubble colours become CSS variables on the section, so descendants can use them without
  // receiving them as props.
  const { bgHex, textColor } = useChatTheme().activeBubbleColor;
  return (
    <section
      ref={screen}
      aria-label={`Conversation with ${chat.name}`}
      style={{ '--bubble': bgHex, '--on-bubble': textColor } as CSSProperties}
      className="fixed inset-0 mx-auto max-w-column overflow-clip bg-ground"
    >
      <h1 className="sr-only">{chat.name}</h1>
      {canWrite && <SkipLink to={`#${MESSAGE_FIELD}`}>Write a message</SkipLink>}
      <ChatBackdrop />
      <div className="relative flex h-full flex-col">
        <div className="z-10 shrink-0 border-b border-hairline bg-ground pt-[calc(env(safe-area-inset-top)+var(--top-stack,0px))]">
          <ChatHeader thread={thread} chat={chat} onBack={onBack} />
          {isSearching && <SearchBar thread={thread} />}
          {variant.hasCreatorTools && <PinnedBar thread={thread} />}
        </div>
        <MessageList thread={thread} chat={chat} />
        <ChatFooter thread={thread} partnerName={chat.name} />
      </div>
      <ToolHost thread={thread} chat={chat} />
      {variant.hasFanTools && !thread.isPersistent && <PaymentViews thread={thread} chat={chat} />}
    </section>
  );
}
