import { useDeferredValue, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useBackGesture } from '#/client/kit/index.ts';
import { currentUserId, useIdentityKey } from '#/services/accountScope.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { DEMO_ACCOUNT } from '#/services/demo/account.ts';
import { CREATORS } from '#/services/demo/creators.ts';
import { usePoll, useSignal, useStore } from '#/services/lib/index.ts';
import { markDialogueRead } from '#/services/state/localDialogueStore.ts';
import { navigation, noteOpenChat, type Recipient } from '#/services/state/navigation.ts';
import { startScroll } from '#/services/state/pageScroll.ts';
import { inboxUpdated } from '#/services/state/unreadCounts.ts';
import { CreatorChatScreen, FanChatScreen } from './conversation/ConversationScreen.tsx';
import { conversationList, refreshConversations } from './inbox/conversationList.ts';
import { CreatorInbox, FanInbox } from './inbox/Inbox.tsx';

const RELOAD_MS = 15_000;

/** The messages tab: the inbox or one open chat. It starts afresh for each account and each recipient. */
export default function MessagesSection() {
  // Deferred like the recipient, whose chat would otherwise open again for the next account.
  const identity = useDeferredValue(useIdentityKey());
  const recipient = useRecipient();
  return identity ? <Messages key={`${identity} ${recipient?.id}`} recipient={recipient} /> : null;
}

/** The person whom the user chose to message elsewhere in the app. */
function useRecipient(): Recipient | null {
  // Deferred like the tab itself, so that leaving the chat does not show the inbox in between.
  const recipient = useDeferredValue(useStore(navigation, (state) => state.recipient));
  return recipient?.id === DEMO_ACCOUNT.id ? null : recipient;
}

function chatWith({
  id,
  conversationId,
  name,
  username,
  avatar,
  videoAvatarUrl,
  isVerified,
  followers,
  location,
}: Recipient): ChatDialogue {
  const isRealAccount = currentUserId() && !Object.hasOwn(CREATORS, id);
  return {
    id: `viewer_${id}`,
    backendConversationId: conversationId,
    backendRecipientId: isRealAccount ? id : undefined,
    videoAvatarUrl: videoAvatarUrl ?? undefined,
    name,
    username,
    avatar,
    isVerified,
    followers,
    location,
  };
}

/** The chat with the partner's latest name and picture. */
function useLatestPartner(chat: ChatDialogue | null): ChatDialogue | null {
  const partner = useStore(conversationList, ({ dialogues }) => {
    const row = dialogues.find(({ backendRecipientId }) => backendRecipientId === chat?.backendRecipientId);
    return row && { name: row.name, username: row.username, avatar: row.avatar, videoAvatarUrl: row.videoAvatarUrl };
  });
  return chat && { ...chat, ...partner };
}

function Messages({ recipient }: { recipient: Recipient | null }) {
  const recipientChat = recipient && chatWith(recipient);
  const [openChat, setOpenChat] = useState(() => navigation.get().openChat ?? recipientChat);
  const [searchQuery, setSearchQuery] = useState('');
  const inboxScrollTop = useRef(0);
  const chat = useLatestPartner(openChat);
  const chatId = chat?.id;
  const isFan = recipient !== null && !recipient.conversationId;
  const side = isFan ? 'viewer' : 'creator';

  usePoll(refreshConversations, RELOAD_MS, { whenVisible: true });
  useSignal(inboxUpdated, refreshConversations);
  useEffect(() => {
    if (chatId) markDialogueRead(chatId, side);
  }, [chatId, side]);
  useLayoutEffect(() => {
    noteOpenChat(openChat);
    if (!openChat && inboxScrollTop.current) startScroll(inboxScrollTop.current);
    return () => noteOpenChat(null);
  }, [openChat]);

  const openFromInbox = (opened: ChatDialogue) => {
    inboxScrollTop.current = window.scrollY;
    setOpenChat(opened);
  };
  const onBack = () => {
    setOpenChat(null);
    // The inbox socket does not announce the user's own messages.
    refreshConversations();
  };
  // The recipient's chat was opened on another screen, to which Back returns without passing the inbox.
  useBackGesture(openChat !== null && openChat.id !== recipientChat?.id, onBack);

  const [Inbox, ChatScreen] = isFan ? [FanInbox, FanChatScreen] : [CreatorInbox, CreatorChatScreen];
  if (chat) return <ChatScreen key={chat.id} chat={chat} onBack={onBack} />;
  return <Inbox searchQuery={searchQuery} setSearchQuery={setSearchQuery} onOpenChat={openFromInbox} />;
}
