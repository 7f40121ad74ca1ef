// Reads the stored lists of local conversations: the part of localDialogueStore.ts that the unread badge needs.
import { keepPerAccount } from '../accountStorage.ts';
import { type ChatDialogue, unreadOf } from '../chatDialogue.ts';
import { storedText, windowSignal } from '../lib/index.ts';

/** Which inbox list: the one that the user sees as a creator or as a fan. */
export type DialogueSide = 'creator' | 'viewer';

export const LIST_KEYS: Record<DialogueSide, string> = {
  creator: 'kelumi_creator_dialogues_v1',
  viewer: 'kelumi_viewer_dialogues_v1',
};
export const THREAD_KEY = 'kelumi_chat_thread_';

/** Ids of former demo rows, which stored lists may still contain. */
const RETIRED_IDS: readonly string[] = [
  ...['zainab', 'kwame', 'nneka', 'tobi', 'lindiwe'].map((name) => `creator_${name}`),
  ...['kelumi_creator', 'tobi', 'kwame', 'store'].map((name) => `viewer_${name}`),
];

export const MESSAGES_STATE_EVENT = 'kelumi_messages_state_changed';
export const messagesChanged = windowSignal(MESSAGES_STATE_EVENT);

keepPerAccount([LIST_KEYS.creator, LIST_KEYS.viewer, THREAD_KEY], () => messagesChanged.send());

export function readList<Entry>(text: string): Entry[] {
  try {
    const list = JSON.parse(text);
    return Array.isArray(list) ? list.filter(Boolean) : [];
  } catch {
    return [];
  }
}

export function loadDialogues(side: DialogueSide): ChatDialogue[] {
  const stored = storedText(LIST_KEYS[side]);
  const text = stored.read();
  if (!text) stored.write('[]');
  return readList<ChatDialogue>(text).filter(({ id }) => !RETIRED_IDS.includes(id));
}

export const getLocalUnreadTotal = (side: DialogueSide = 'creator'): number =>
  loadDialogues(side).reduce((total, row) => total + unreadOf(row), 0);
