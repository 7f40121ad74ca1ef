// Recordings exist nowhere else, so those that did not reach the server wait here, in memory, even after their chat is closed.
import { currentUserId } from '#/services/accountScope.ts';
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { createStore } from '#/services/lib/index.ts';
import type { IsSent, MediaItem, VoiceNote } from '../types.ts';

type Recording = MediaItem | (VoiceNote & { type: 'audio' });

export interface Unsent {
  id: number;
  chatKey: string;
  recording: Recording;
  isSending?: boolean;
}

export const unsentRecordings = createStore<{ list: Unsent[] }>({ list: [] });

/** Includes the account, so read it before anything is awaited. */
export const chatKeyOf = (chat: ChatDialogue): string => `${currentUserId()} ${chat.backendRecipientId ?? chat.id}`;

let lastId = 0;

export function keepUnsent(chatKey: string, recording: Recording): void {
  lastId += 1;
  unsentRecordings.set(({ list }) => ({ list: [...list, { id: lastId, chatKey, recording }] }));
}

export const removeUnsent = (id: number): void => unsentRecordings.set(({ list }) => ({ list: list.filter((one) => one.id !== id) }));

export async function resend(id: number, send: () => Promise<IsSent>): Promise<void> {
  const setSending = (isSending: boolean) =>
    unsentRecordings.set(({ list }) => ({ list: list.map((one) => (one.id === id ? { ...one, isSending } : one)) }));
  setSending(true);
  if ((await send()) === false) setSending(false);
  else removeUnsent(id);
}
