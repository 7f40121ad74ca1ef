import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { notAvailable, notify } from '#/services/lib/index.ts';
import { messagingService } from '#/services/messagingService.ts';
import { socialService } from '#/services/socialService.ts';
import { relationshipStore } from '#/services/state/relationshipStore.ts';
import { type ChatMessage, isOwn } from '../../chatMessage.ts';

const REPORT = { reason: 'other', details: 'Blocked and reported from a conversation.' } as const;

/** Reports the partner's latest message, or the account if there is none, and blocks it. Resolves to whether it is now blocked. */
export async function blockAndReport(
  { backendRecipientId: userId, name }: ChatDialogue,
  messages: readonly ChatMessage[],
): Promise<boolean> {
  if (!userId) {
    notAvailable();
    return false;
  }
  const messageId = messages.findLast((message) => !isOwn(message) && !message.deletedAt)?.serverMessageId;
  const report = messageId
    ? messagingService.reportMessage(messageId, REPORT)
    : socialService.reportContent({ contentId: userId, ...REPORT });
  const isReported = await report.then(
    () => true,
    () => false,
  );
  // The store shows its own toast when the block fails.
  if (!(await relationshipStore.block(userId, name))) return false;
  if (isReported) notify(`Blocked & reported ${name}`);
  else notify(`Blocked ${name}, but the report could not be sent. Please try again.`, 'error');
  return true;
}
