// Conversations stored only on this device: the user's reactions and replies to stories. Server conversations are not stored here.

import { LOGO_URL } from '../../shared/logo.ts';
import { type ChatDialogue, unreadOf } from '../chatDialogue.ts';
import type { ChatMessage, StatusReference } from '../chatMessageRecord.ts';
import { formatTime, storedText } from '../lib/index.ts';
import { type DialogueSide, LIST_KEYS, loadDialogues, messagesChanged, readList, THREAD_KEY } from './localDialogueLists.ts';

function save(key: string, list: unknown[]): void {
  if (storedText(key).write(JSON.stringify(list))) messagesChanged.send();
}

export const loadCreatorDialogues = (): ChatDialogue[] => loadDialogues('creator');
export const saveCreatorDialogues = (list: ChatDialogue[]): void => save(LIST_KEYS.creator, list);

export function loadChatThread(peerId: string, fallback: ChatMessage[] = []): ChatMessage[] {
  const thread = peerId ? readList<ChatMessage>(storedText(THREAD_KEY + peerId).read()) : [];
  return thread.length > 0 ? thread : fallback;
}

export function saveChatThread(peerId: string, messages: ChatMessage[]): void {
  if (peerId) save(THREAD_KEY + peerId, messages);
}

export function markDialogueRead(peerId: string, side: DialogueSide = 'creator'): void {
  const list = loadDialogues(side);
  if (!list.some((row) => row.id === peerId && unreadOf(row) > 0)) return;
  save(
    LIST_KEYS[side],
    list.map((row) => (row.id === peerId ? { ...row, unreadCount: 0 } : row)),
  );
}

interface StatusInteraction {
  creatorId: string;
  creatorName: string;
  creatorAvatar: string;
  emoji?: string;
  text?: string;
  story: StatusReference;
}

/** Stores the user's reaction or reply to a story as a conversation with its creator. */
export function recordStatusInteraction({ creatorId, creatorName, creatorAvatar, emoji, text, story }: StatusInteraction): void {
  const dialogueId = creatorId.startsWith('creator_') ? creatorId : `creator_${creatorId}`;
  const preview = {
    time: 'Just now',
    prefixIcon: emoji || '💬',
    previewText: emoji ? `${emoji} Reacted to your status` : `Replied to status: "${text ?? ''}"`,
  };
  const isCreatorRow = ({ id, username }: ChatDialogue) =>
    id === dialogueId || id === creatorId || username?.toLowerCase() === creatorId.toLowerCase();

  const list = loadCreatorDialogues();
  if (list.some(isCreatorRow)) {
    saveCreatorDialogues(list.map((row) => (isCreatorRow(row) ? { ...row, ...preview, unreadCount: (row.unreadCount ?? 0) + 1 } : row)));
  } else {
    const row: ChatDialogue = {
      id: dialogueId,
      name: creatorName || 'Creator',
      avatar: creatorAvatar || LOGO_URL,
      isVerified: false,
      roleBadge: 'Follower',
      roleBadgeColor: 'bg-orange/20 text-amber',
      unreadCount: 1,
      activeNow: true,
      ...preview,
    };
    saveCreatorDialogues([row, ...list]);
  }

  const message: ChatMessage = {
    id: Date.now(),
    sender: 'me',
    type: emoji ? 'status_reaction' : 'status_reply',
    ...(emoji && { emoji }),
    ...(text && { text }),
    statusStory: { ...story, creatorName: story.creatorName || creatorName, creatorAvatar: story.creatorAvatar || creatorAvatar },
    time: formatTime(),
    status: 'sent',
  };
  const thread = [...loadChatThread(dialogueId), message];
  saveChatThread(dialogueId, thread);
  saveChatThread(creatorId, thread);
}
