/*
 * Fills the foot of a chat with the quick replies and the composer, or with a notice when the
 * thread has a refusal. The composer works on one of two texts: the draft, or the store's
 * `editText` while a message is being edited, and the same `isEditing` flag decides where typing
 * goes and what sending does. A refusal takes the composer away unless an edit is in progress. The
 * notice then keeps retrying, and a successful unblock reopens the thread.
 */
import { Ban } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Button } from '#/client/kit/index.ts';
import { usePoll, useStore } from '#/services/lib/index.ts';
import { refreshRelationship, useRelationships } from '#/services/state/relationshipStore.ts';
import { submitEdit } from '../thread/actions.ts';
import { sendDraft, sendMedia, sendPicture, sendQuickReply, sendViewOnce, sendVoiceNote } from '../thread/sending.ts';
import { reopen, retryRefused, signalTyping } from '../thread/sync.ts';
import { findMessage, openTool, type Thread } from '../thread/thread.ts';
import { MessageComposer } from '../tools/index.ts';

const DOUBLE_TAP_MS = 500;
const RETRY_MS = 15_000;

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

  // A ref, because remembering a tap needs no new render. Negative infinity plus 500 is still
  // negative infinity, so the first tap is never taken for a second one.
  const lastReply = useRef({ text: '', at: Number.NEGATIVE_INFINITY });
  const reply = (text: string, at: number) => {
    // With the same text tapped at 1000 ms and 1400 ms, the second tap is dropped because 1400 <
    // 1500. A dropped tap is recorded too, so another at 1800 ms is measured from 1400 and is
    // dropped as well. A different text goes out at once.
    const isSecondTap = text === lastReply.current.text && at < lastReply.current.at + DOUBLE_TAP_MS;
    lastReply.current = { text, at };
    if (!isSecondTap) sendQuickReply(thread, text);
  };

  // Earlier messages can still be edited.
  if (refusal && !isEditing) return <Refusal thread={thread} text={refusal} />;
  return (
    <>
      <div className="scroll-row shrink-0 gap-2 px-3 py-1.5">
        {variant.quickReplies.map((text) => (
          <button
            key={text}
            type="button"
            onClick={({ timeStamp }) => reply(text, timeStamp)}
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

/** Says why nothing can be sent, and lets the user undo their own block. */
function Refusal({ thread, text }: { thread: Thread; text: string }) {
  const { backendRecipientId: partnerId = '', name } = thread.chat;
  const { isBlocked, unblock } = useRelationships();
  // `void` turns the promise into undefined, since React would take any other return value for a
  // cleanup function.
  useEffect(() => void refreshRelationship(partnerId), [partnerId]);
  usePoll(() => retryRefused(thread), RETRY_MS, { whenVisible: true });
  const [isUnblocking, setUnblocking] = useState(false);
  const undo = async () => {
    setUnblocking(true);
    // The thread is reopened only when `unblock` resolves to something truthy. Otherwise the
    // notice stays, and the button stops loading so that the user can try again.
    if (await unblock(partnerId, name)) reopen(thread);
    setUnblocking(false);
  };
  // The button depends on `isBlocked`, so a refusal with any other cause shows its text alone.
  return (
    <div className="flex shrink-0 flex-col items-center gap-3 border-t border-hairline bg-ground px-4 pt-5 pb-[calc(env(safe-area-inset-bottom)+1.25rem)] *:last:mt-[var(--bottom-stack,0px)]">
      <p role="status" className="flex items-center gap-2 text-sm font-semibold text-soft">
        <Ban aria-hidden size={16} className="shrink-0 text-muted" />
        {text}
      </p>
      {isBlocked(partnerId) && (
        <Button size="small" loading={isUnblocking} onClick={undo} className="max-w-full">
          <span className="truncate">Unblock {name}</span>
        </Button>
      )}
    </div>
  );
}
