// The keys of messages that the user deleted while they were waiting. They may have arrived, and are then deleted on the server, too.
import { storedKeys, storedText } from '#/services/lib/index.ts';
import { messagingService } from '#/services/messagingService.ts';

const PREFIX = 'kelumi_deleted_message:';
const KEPT_MS = 24 * 3_600_000;

for (const name of storedKeys(PREFIX)) {
  const deletedAt = storedText(name);
  if (Date.now() - Number(deletedAt.read()) > KEPT_MS) deletedAt.remove();
}

const deletionOf = (key: string) => storedText(PREFIX + key);

export const rememberDeleted = (key: string): void => void deletionOf(key).write(String(Date.now()));

const deleting = new Set<string>();

/**
 * Deletes a message that has arrived if the user had deleted it before, and resolves to whether they had. If that fails, the thread
 * tries again when it next lists the message.
 */
export async function deleteIfRemembered(key: string, conversationId: string, id: string): Promise<boolean> {
  if (!deletionOf(key).read()) return false;
  if (!deleting.has(key)) {
    deleting.add(key);
    await messagingService.deleteMessage(conversationId, id).then(deletionOf(key).remove, () => undefined);
    deleting.delete(key);
  }
  return true;
}
