/*
 * Ties a `Thread` to the lifetime of the component that shows it. The thread is created once per
 * mount; one effect then chooses where its messages come from, and a second records whether the
 * screen is open.
 */
import { useEffect, useState } from 'react';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { useStore } from '#/services/lib/index.ts';
import { messagesChanged } from '#/services/state/localDialogueLists.ts';
import { loadChatThread } from '#/services/state/localDialogueStore.ts';
import type { ChatVariant } from '../variants.ts';
import { showUnsent } from './sending.ts';
import { connect, startSync } from './sync.ts';
import { createThread, type Thread } from './thread.ts';

/** Calls `listener` when this tab or another one changes the local chats. Returns the unsubscribe function. */
export function onLocalChatsChange(listener: () => void): () => void {
  const unsubscribe = messagesChanged.listen(listener);
  // Browsers fire `storage` only in the other tabs, so a change made in this tab arrives through
  // the first subscription.
  window.addEventListener('storage', listener);
  return () => {
    unsubscribe();
    window.removeEventListener('storage', listener);
  };
}

function followStoredThread({ chat, store, objectUrls }: Thread): () => void {
  const unsubscribe = onLocalChatsChange(() => store.set(({ messages }) => ({ messages: loadChatThread(chat.id, messages) })));
  return () => {
    unsubscribe();
    for (const url of objectUrls) URL.revokeObjectURL(url);
  };
}

function trackClosing(thread: Thread): () => void {
  // Set here as well as in `createThread`, because React's Strict Mode runs effects twice on the
  // same thread, and the first cleanup has already set it to true.
  thread.isClosed = false;
  showUnsent(thread);
  return () => {
    thread.isClosed = true;
  };
}

/** The thread of a chat, kept up to date while mounted. The caller must be keyed by the chat. */
export function useThread(chat: ChatDialogue, variant: ChatVariant): Thread {
  const [thread] = useState(() => createThread(chat, variant));
  const conversationId = useStore(thread.store, (state) => state.conversationId);
  useEffect(() => {
    if (!thread.isPersistent) return followStoredThread(thread);
    // A persistent thread without an id goes to `connect`. Once the store holds an id, the effect
    // runs again and reaches this line.
    if (conversationId) return startSync(thread, conversationId);
    connect(thread);
  }, [thread, conversationId]);
  useEffect(() => trackClosing(thread), [thread]);
  return thread;
}
