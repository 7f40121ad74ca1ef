import { currentUserId, onAccountChange, StaleResponse, whileCurrent } from '#/services/accountScope.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { createStore, formatTime, singleFlight } from '#/services/lib/index.ts';
import { messagingService } from '#/services/messagingService.ts';
import { LOGO_URL } from '#/shared/logo.ts';
import type { ConversationRecord } from '#/shared/wire/messages.ts';

interface ConversationList {
  dialogues: ChatDialogue[];
  status: 'loading' | 'ready' | 'failed';
}

/** The signed-in user's conversations, most recent first. */
export const conversationList = createStore<ConversationList>({ dialogues: [], status: 'loading' });

onAccountChange(conversationList.reset);

const toDialogue = (row: ConversationRecord): ChatDialogue => ({
  id: row.id,
  backendConversationId: row.id,
  backendRecipientId: row.partner_id,
  name: row.partner_name || row.partner_username,
  username: row.partner_username,
  avatar: row.partner_avatar || LOGO_URL,
  videoAvatarUrl: row.partner_video_avatar ?? undefined,
  time: row.last_message_at ? formatTime(row.last_message_at) : '',
  previewText: row.last_message_text || 'Start a conversation',
  unreadCount: row.unread_count ?? 0,
  activeNow: false,
});

export const refreshConversations = singleFlight(async () => {
  if (!currentUserId() || document.hidden) return;
  try {
    const rows = await whileCurrent(messagingService.listConversations());
    conversationList.set({ dialogues: rows.map(toDialogue), status: 'ready' });
  } catch (error) {
    if (error instanceof StaleResponse) return;
    console.warn('Could not refresh persistent conversations:', error);
    if (conversationList.get().status === 'loading') conversationList.set({ status: 'failed' });
  }
});
