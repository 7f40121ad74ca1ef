import { currentUserId, onAccountChange, StaleResponse, whileCurrent } from '#/services/accountScope.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { createStore, formatTime, singleFlight } from '#/services/lib/index.ts';
import { messagingService } from '#/services/messagingService.ts';
import type { UnsentMessage } from '#/services/unsentMessages.ts';
import { LOGO_URL } from '#/shared/logo.ts';
import { CONVERSATION_PAGE, type ConversationRecord, PLACEHOLDER_TEXTS } from '#/shared/wire/messages.ts';
import { unconfirmedOf } from '../thread/outbox.ts';

interface ConversationList {
  dialogues: ChatDialogue[];
  status: 'loading' | 'ready' | 'failed';
  /** The time up to which all conversations are loaded. Null if there are no older ones. */
  cursor: number | null;
}

/** The signed-in user's conversations, most recent first. */
export const conversationList = createStore<ConversationList>({ dialogues: [], status: 'loading', cursor: null });

onAccountChange(conversationList.reset);

const activeAt = (row: ConversationRecord): number => row.last_message_at ?? row.created_at;

const toDialogue = (row: ConversationRecord): ChatDialogue => ({
  id: row.id,
  backendConversationId: row.id,
  backendRecipientId: row.partner_id,
  name: row.partner_name || row.partner_username,
  username: row.partner_username,
  avatar: row.partner_avatar || LOGO_URL,
  videoAvatarUrl: row.partner_video_avatar ?? undefined,
  isVerified: row.partner_is_verified === 1,
  time: row.last_message_at ? formatTime(row.last_message_at) : '',
  lastActiveAt: activeAt(row),
  previewText: row.last_message_text || 'Start a conversation',
  unreadCount: row.unread_count ?? 0,
  activeNow: false,
});

const toUnsentDialogue = ({ partnerId, partnerName, partnerUsername, timestamp, content }: UnsentMessage): ChatDialogue => ({
  id: `unsent_${partnerId}`,
  backendRecipientId: partnerId,
  name: partnerName,
  username: partnerUsername,
  avatar: LOGO_URL,
  time: formatTime(timestamp),
  previewText: content.text || PLACEHOLDER_TEXTS[content.type],
});

/** Lists each person whose first message from the user is still waiting to be sent, with that message. */
export function withUnsent(list: ConversationList): ConversationList {
  const unlisted = new Map(unconfirmedOf(currentUserId()).map((message) => [message.partnerId, toUnsentDialogue(message)]));
  const dialogues = list.dialogues.map((dialogue) => {
    const unsent = unlisted.get(dialogue.backendRecipientId ?? '');
    unlisted.delete(dialogue.backendRecipientId ?? '');
    // Opening a chat creates its conversation, which stays without a message until the first one has arrived.
    return unsent && !dialogue.time ? { ...dialogue, time: unsent.time, previewText: unsent.previewText } : dialogue;
  });
  return { ...list, dialogues: [...unlisted.values(), ...dialogues] };
}

/** The time up to which a page is complete, or null if it is the last one. Old conversations with unread messages can follow it. */
function endOf(rows: ConversationRecord[]): number | null {
  const last = rows[CONVERSATION_PAGE - 1];
  return last ? activeAt(last) : null;
}

function merge(rows: ConversationRecord[], others: ChatDialogue[]): ChatDialogue[] {
  const ids = new Set(rows.map(({ id }) => id));
  const merged = [...rows.map(toDialogue), ...others.filter(({ id }) => !ids.has(id))];
  return merged.sort((a, b) => (b.lastActiveAt ?? 0) - (a.lastActiveAt ?? 0));
}

/** Adds the next page of older conversations. Rejects if that fails. */
export async function loadOlderConversations(): Promise<void> {
  const { cursor } = conversationList.get();
  if (cursor === null) return;
  const rows = await whileCurrent(messagingService.listConversations(cursor));
  const end = endOf(rows);
  conversationList.set(({ dialogues }) => ({ dialogues: merge(rows, dialogues), cursor: end === cursor ? null : end }));
}

export const refreshConversations = singleFlight(async () => {
  if (!currentUserId() || document.hidden) return;
  try {
    const rows = await whileCurrent(messagingService.listConversations());
    const end = endOf(rows);
    conversationList.set(({ dialogues, status, cursor }) => {
      // The page has every unread conversation, so the older ones that it lacks are read.
      const older = dialogues.filter(({ lastActiveAt = 0 }) => end && lastActiveAt < end).map((row) => ({ ...row, unreadCount: 0 }));
      return { dialogues: merge(rows, older), status: 'ready', cursor: end && status === 'ready' ? cursor : end };
    });
  } catch (error) {
    if (error instanceof StaleResponse) return;
    console.warn('Could not refresh persistent conversations:', error);
    if (conversationList.get().status === 'loading') conversationList.set({ status: 'failed' });
  }
});
