import { storedJson, storedKeys } from '#/services/lib/index.ts';
import type { NewMessage } from '#/shared/wire/messages.ts';

/** A message that the server has neither confirmed nor refused. */
export interface UnsentMessage {
  /** The `Idempotency-Key` of every attempt, because one may have arrived although no response said so. */
  key: string;
  partnerId: string;
  partnerName: string;
  timestamp: number;
  /** `replyToId` is the original's key while that is unsent, too. */
  content: NewMessage & Required<Pick<NewMessage, 'type'>>;
  /** The toast and the console line for a failure. */
  failure: [toast: string, log: string];
}

const isMessage = (value: unknown): value is UnsentMessage => value instanceof Object && 'key' in value && 'content' in value;

/**
 * A user's unsent messages. All tabs share them, and they outlive the app. Each has an entry of its own, because tabs that write to one
 * list at the same time would undo each other's changes.
 */
export function unsentMessages(userId: string) {
  const prefix = `kelumi_unsent_message:${userId}:`;
  const entry = (key: string) => storedJson<UnsentMessage | undefined>(prefix + key, isMessage, undefined);
  return {
    entry,
    /** Oldest first. */
    list: (): UnsentMessage[] =>
      storedKeys()
        .filter((key) => key.startsWith(prefix))
        .flatMap((key) => entry(key.slice(prefix.length)).read() ?? [])
        .sort((a, b) => a.timestamp - b.timestamp),
  };
}
