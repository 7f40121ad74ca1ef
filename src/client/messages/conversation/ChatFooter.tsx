import { Ban } from 'lucide-react';
import { useStore } from '#/services/lib/index.ts';
import { submitEdit } from '../thread/actions.ts';
import { sendDraft, sendMedia, sendPicture, sendQuickReply, sendViewOnce, sendVoiceNote } from '../thread/sending.ts';
import { signalTyping } from '../thread/sync.ts';
import { findMessage, openTool, type Thread } from '../thread/thread.ts';
import { MessageComposer } from '../tools/index.ts';

/** The quick replies and the composer, or the reason why nothing can be sent. */
export function ChatFooter({ thread, partnerName }: { thread: Thread; partnerName: string }) {
  const { store, variant, isPersistent } = thread;
  const draft = useStore(thread.draft, ({ text }) => text);
  const { editText, refusal, isEditing, replyTarget } = useStore(store, (state) => ({
    editText: state.editText,
    refusal: state.refusal,
    isEditing: state.editingKey !== null,
    replyTarget: findMessage(state, state.replyKey),
  }));

  if (refusal) {
    return (
      <p
        role="status"
        className="flex shrink-0 items-center justify-center gap-2 border-t border-hairline bg-ground px-4 pt-5 pb-[calc(env(safe-area-inset-bottom)+20px)] text-sm font-semibold text-soft"
      >
        <Ban aria-hidden size={16} className="shrink-0 text-muted" />
        {refusal}
      </p>
    );
  }
  return (
    <>
      <div className="scroll-row shrink-0 gap-2 px-3 py-1.5">
        {variant.quickReplies.map((text) => (
          <button
            key={text}
            type="button"
            onClick={() => sendQuickReply(thread, text)}
            className="touch-target h-8 shrink-0 rounded-full bg-card px-3 text-xs font-semibold text-soft ring-1 ring-hairline transition ring-inset hover:bg-raised active:scale-95"
          >
            {text}
          </button>
        ))}
      </div>
      <MessageComposer
        chat={thread.chat}
        inputText={isEditing ? editText : draft}
        setInputText={(text) => (isEditing ? store.set({ editText: text }) : thread.draft.set({ text }))}
        onSendMessage={() => (isEditing ? submitEdit(thread) : sendDraft(thread))}
        onTyping={(isTyping) => signalTyping(thread, isTyping)}
        onSendVoiceNote={(note) => sendVoiceNote(thread, note)}
        onSendMedia={(item) => sendMedia(thread, item)}
        onSendDisappearingMedia={isPersistent ? undefined : (item) => sendViewOnce(thread, item)}
        onSendGif={(url) => sendPicture(thread, 'gif', url)}
        onSendSticker={(url) => sendPicture(thread, 'sticker', url)}
        replyingToMessage={replyTarget}
        onCancelReply={() => store.set({ replyKey: null })}
        isEditing={isEditing}
        activePartnerName={partnerName}
        onOpenTool={(tool) => openTool(thread, tool)}
      />
    </>
  );
}
