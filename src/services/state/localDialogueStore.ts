// Conversations that live on this device alone: what the user answered to stories. Those of the server never pass here.

import { keepPerAccount } from '../accountStorage.ts';
import { storedText, windowSignal } from '../lib/index.ts';

/** Whether the user sees a list as the creator or as the fan. */
export type DialogueSide = 'creator' | 'viewer';

/** A row of the inbox. */
export interface ChatDialogue {
  id: string;
  name: string;
  avatar: string;
  username?: string;
  videoAvatarUrl?: string;
  isVerified?: boolean;
  /** Ready to show. */
  time?: string;
  previewText?: string;
  /** An emoji before the preview. */
  prefixIcon?: string;
  unreadCount?: number;
  activeNow?: boolean;
  roleBadge?: string;
  /** Classes of the badge. */
  roleBadgeColor?: string;
  /** Set where the row stands for a conversation of the server. */
  backendConversationId?: string;
  backendRecipientId?: string;
  isRequest?: boolean;
  rejected?: boolean;
  isStore?: boolean;
  followers?: string;
  profession?: string;
  location?: string;
  rating?: string;
  responseTime?: string;
  note?: string;
}

export interface StatusReference {
  id: string;
  mediaUrl: string;
  caption?: string;
  creatorName?: string;
  creatorAvatar?: string;
  mediaType?: string;
}

/** A message of a thread on this device. */
export interface ChatMessage {
  id: number;
  sender: 'me';
  type: 'status_reaction' | 'status_reply';
  emoji?: string;
  text?: string;
  statusStory: StatusReference;
  time: string;
  status: 'sent';
}

const LIST_KEYS: Record<DialogueSide, string> = {
  creator: 'kelumi_creator_dialogues_v1',
  viewer: 'kelumi_viewer_dialogues_v1',
};
const THREAD_KEY = 'kelumi_chat_thread_';

/** Rows of made-up people that lists may still hold. */
const RETIRED: readonly string[] = [
  ...['zainab', 'kwame', 'nneka', 'tobi', 'lindiwe'].map((name) => `creator_${name}`),
  ...['kelumi_creator', 'tobi', 'kwame', 'store'].map((name) => `viewer_${name}`),
];

export const MESSAGES_STATE_EVENT = 'kelumi_messages_state_changed';
export const messagesChanged = windowSignal(MESSAGES_STATE_EVENT);

keepPerAccount([LIST_KEYS.creator, LIST_KEYS.viewer, THREAD_KEY], () => messagesChanged.send());

function readList<Entry>(text: string): Entry[] {
  try {
    const list = JSON.parse(text);
    return Array.isArray(list) ? list.filter(Boolean) : [];
  } catch {
    return [];
  }
}

function save(key: string, list: unknown[]): void {
  if (storedText(key).write(JSON.stringify(list))) messagesChanged.send();
}

function loadDialogues(side: DialogueSide): ChatDialogue[] {
  const stored = storedText(LIST_KEYS[side]);
  const text = stored.read();
  if (!text) stored.write('[]');
  return readList<ChatDialogue>(text).filter(({ id }) => !RETIRED.includes(id));
}

export const loadCreatorDialogues = (): ChatDialogue[] => loadDialogues('creator');
export const loadViewerDialogues = (): ChatDialogue[] => loadDialogues('viewer');
export const saveCreatorDialogues = (list: ChatDialogue[]): void => save(LIST_KEYS.creator, list);
export const saveViewerDialogues = (list: ChatDialogue[]): void => save(LIST_KEYS.viewer, list);

export function loadChatThread(peerId: string, fallback: ChatMessage[] = []): ChatMessage[] {
  const thread = peerId ? readList<ChatMessage>(storedText(THREAD_KEY + peerId).read()) : [];
  return thread.length > 0 ? thread : fallback;
}

export function saveChatThread(peerId: string, messages: ChatMessage[]): void {
  if (peerId) save(THREAD_KEY + peerId, messages);
}

const unreadOf = ({ unreadCount }: ChatDialogue): number => Math.max(0, unreadCount ?? 0);

export function markDialogueRead(peerId: string, side: DialogueSide = 'creator'): void {
  const list = loadDialogues(side);
  if (!list.some((row) => row.id === peerId && unreadOf(row) > 0)) return;
  save(
    LIST_KEYS[side],
    list.map((row) => (row.id === peerId ? { ...row, unreadCount: 0 } : row)),
  );
}

export const getLocalUnreadTotal = (side: DialogueSide = 'creator'): number =>
  loadDialogues(side).reduce((total, row) => total + unreadOf(row), 0);

interface StatusInteraction {
  creatorId: string;
  creatorName: string;
  creatorAvatar: string;
  emoji?: string;
  text?: string;
  story: StatusReference;
}

/** Keeps the user's reaction or reply to somebody's story as a conversation with them. */
export function recordStatusInteraction({ creatorId, creatorName, creatorAvatar, emoji, text, story }: StatusInteraction): void {
  const dialogueId = creatorId.startsWith('creator_') ? creatorId : `creator_${creatorId}`;
  const news = {
    time: 'Just now',
    prefixIcon: emoji || '💬',
    previewText: emoji ? `${emoji} Reacted to your status` : `Replied to status: "${text ?? ''}"`,
  };
  const isTheirs = ({ id, username }: ChatDialogue) =>
    id === dialogueId || id === creatorId || username?.toLowerCase() === creatorId.toLowerCase();

  const list = loadCreatorDialogues();
  if (list.some(isTheirs)) {
    saveCreatorDialogues(list.map((row) => (isTheirs(row) ? { ...row, ...news, unreadCount: (row.unreadCount ?? 0) + 1 } : row)));
  } else {
    const row: ChatDialogue = {
      id: dialogueId,
      name: creatorName || 'Creator',
      avatar: creatorAvatar || '/kelumi-logo.png',
      isVerified: false,
      roleBadge: 'Follower',
      roleBadgeColor: 'bg-orange/20 text-amber',
      unreadCount: 1,
      activeNow: true,
      ...news,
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
    time: new Date().toLocaleTimeString([], { hour: '2-digit', minute: '2-digit' }),
    status: 'sent',
  };
  const thread = [...loadChatThread(dialogueId), message];
  saveChatThread(dialogueId, thread);
  saveChatThread(creatorId, thread);
}
