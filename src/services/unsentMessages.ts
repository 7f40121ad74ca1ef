// What users have written in their chats and not sent. It stays on the device until they send it or log out.
import type { NewMessage } from '#/shared/wire/messages.ts';
import { type Stored, storedJson, storedKeys, storedText, windowSignal } from './lib/index.ts';

/** A message that the server has neither confirmed nor refused. */
export interface UnsentMessage {
  /** The `Idempotency-Key` of every attempt, because one may have arrived although no response said so. */
  key: string;
  partnerId: string;
  partnerName: string;
  partnerUsername?: string;
  timestamp: number;
  /** `replyToId` is the original's key while that is unsent, too. */
  content: NewMessage & Required<Pick<NewMessage, 'type'>>;
  /** The toast and the console line for a failure. */
  failure: [toast: string, log: string];
}

const isMessage = (value: unknown): value is UnsentMessage => value instanceof Object && 'key' in value && 'content' in value;

const messagePrefix = (userId: string): string => `kelumi_unsent_message:${userId}:`;
const draftPrefix = (userId: string): string => `kelumi_chat_draft:${userId}:`;

/**
 * A user's unsent messages. All tabs share them, and they outlive the app. Each has an entry of its own, because tabs that write to one
 * list at the same time would undo each other's changes.
 */
export function unsentMessages(userId: string) {
  const prefix = messagePrefix(userId);
  const entry = (key: string) => storedJson<UnsentMessage | undefined>(prefix + key, isMessage, undefined);
  return {
    entry,
    list: (): UnsentMessage[] => storedKeys(prefix).flatMap((key) => entry(key.slice(prefix.length)).read() ?? []),
  };
}

/** The text in a chat's composer. It belongs to the browser tab. */
export const storedDraft = (userId: string, partnerId: string): Stored<string> => storedText(draftPrefix(userId) + partnerId, 'session');

/** The sender of each file that is being uploaded. Until then, its message exists only in this page. */
const uploads: string[] = [];
const confirmLeaving = (event: Event) => event.preventDefault();

/** Lets the browser ask before the page is left during an upload. */
export async function trackUpload<Result>(userId: string, upload: Promise<Result>): Promise<Result> {
  uploads.push(userId);
  window.addEventListener('beforeunload', confirmLeaving);
  try {
    return await upload;
  } finally {
    uploads.splice(uploads.indexOf(userId), 1);
    if (uploads.length === 0) window.removeEventListener('beforeunload', confirmLeaving);
  }
}

export const countUnsent = (userId: string): number =>
  unsentMessages(userId).list().length + uploads.filter((sender) => sender === userId).length;

/** Sent with the id of a user who logs out, in this tab or another, so that their texts are also removed from memory. */
export const unsentDiscarded = windowSignal<string>('kelumi:unsent-discarded');

function discardInTab(userId: string): void {
  for (const key of storedKeys(draftPrefix(userId), 'session')) storedText(key, 'session').remove();
  unsentDiscarded.send(userId);
}

/** Other tabs are told by a value that is stored only for a moment. */
const DISCARDED_KEY = 'kelumi_unsent_discarded';

export function discardUnsent(userId: string): void {
  for (const key of storedKeys(messagePrefix(userId))) storedText(key).remove();
  discardInTab(userId);
  const discarded = storedText(DISCARDED_KEY);
  discarded.write(userId);
  discarded.remove();
}

if (typeof window !== 'undefined') {
  window.addEventListener('storage', ({ key, newValue }) => {
    if (key === DISCARDED_KEY && newValue) discardInTab(newValue);
  });
}
