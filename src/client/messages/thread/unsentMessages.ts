import { storedJson } from '#/services/lib/index.ts';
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

const isList = (value: unknown): value is UnsentMessage[] => Array.isArray(value);

/** A user's unsent messages, oldest first. All tabs share them, and they outlive the app. */
export const unsentMessages = (userId: string) => storedJson(`kelumi_unsent_messages:${userId}`, isList, []);
