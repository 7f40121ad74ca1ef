import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import { markViewed, toggleReaction } from '../thread/actions.ts';
import { dropOffer, replyToMedia, sendMedia, sendViewOnce } from '../thread/sending.ts';
import { connect, loadEarlier } from '../thread/sync.ts';
import { findMessage, type Thread } from '../thread/thread.ts';
import { ChatTools } from '../tools/index.ts';
import { openSearch, viewProfile } from './chatMenu.ts';

/** Connects the sheets, viewers and dialogs to the thread. */
export function ToolHost({ thread, chat }: { thread: Thread; chat: ChatDialogue }) {
  const { store, isPersistent } = thread;
  const { tool, messages, hasEarlier, disappearing } = useStore(store, ({ tool, messages, hasEarlier, disappearing }) => ({
    tool,
    messages,
    hasEarlier,
    disappearing,
  }));
  return (
    <ChatTools
      tool={tool}
      onClose={() => store.set({ tool: null })}
      chat={chat}
      messages={messages}
      loadEarlier={hasEarlier ? () => loadEarlier(thread) : undefined}
      isPersistent={isPersistent}
      onSendMedia={(item) => sendMedia(thread, item)}
      onSendDisappearingMedia={isPersistent ? undefined : (item) => sendViewOnce(thread, item)}
      onDropOffer={(offer) => dropOffer(thread, offer)}
      onViewOnceComplete={(message) => {
        markViewed(thread, message);
        notify('View-once media closed', 'gold');
      }}
      onSendReply={(text, messageId) => replyToMedia(thread, text, messageId)}
      onSendReaction={async (emoji, messageId) => {
        const message = findMessage(store.get(), messageId);
        return message ? toggleReaction(thread, message, emoji) : false;
      }}
      onViewProfile={() => viewProfile(chat)}
      onOpenSearch={() => openSearch(thread)}
      // The server now refuses the conversation, which stops the sync and replaces the composer with its explanation.
      onBlocked={() => isPersistent && connect(thread)}
      disappearingMessages={disappearing}
      setDisappearingMessages={(timer) => store.set({ disappearing: timer })}
    />
  );
}
