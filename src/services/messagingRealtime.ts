import type { RealtimeTicket } from '#/shared/wire/messages.ts';
import { apiClient } from './api/apiClient.ts';
import { readData } from './api/readData.ts';
import { keepConnected, type OnConnection, type OnEvent } from './api/realtimeConnection.ts';

async function getTicket(path: string, body: unknown, failure: string): Promise<string> {
  const options = { method: 'POST', body: JSON.stringify(body), timeoutMs: 10_000 };
  return readData(await apiClient.request<RealtimeTicket>(`/api/messages/${path}`, options), failure).ticket;
}

/** Subscribes to the events of one conversation. Returns the unsubscribe function. */
export function connectRealtime(conversationId: string, onEvent: OnEvent, onConnection?: OnConnection): () => void {
  const ticket = () => getTicket('realtime-ticket', { conversationId }, 'Could not start real-time messaging.');
  return keepConnected({ getTicket: ticket, onEvent, onConnection });
}

/** Subscribes to new and read messages in all conversations, while a user is signed in. Returns the unsubscribe function. */
export function connectInboxRealtime(onEvent: OnEvent, onConnection?: OnConnection): () => void {
  const ticket = () => getTicket('realtime-inbox-ticket', {}, 'Could not start inbox real-time updates.');
  return keepConnected({ getTicket: ticket, onEvent, onConnection, mayConnect: () => apiClient.getToken() !== '', pausesQuietly: true });
}
