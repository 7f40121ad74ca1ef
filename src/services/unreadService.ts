// The badge counts. Separate from the messaging and notification services so that those stay off the first screen.
import { apiClient } from './api/apiClient.ts';
import { readData } from './api/readData.ts';

async function getCount(path: string, failure: string): Promise<number> {
  const { count } = readData(await apiClient.request<{ count?: number }>(path, { timeoutMs: 10_000 }), failure);
  return Math.max(0, Number(count) || 0);
}

export const getUnreadMessageCount = () => getCount('/api/messages/unread-count', 'Could not load unread message count.');

export const getUnreadNotificationCount = () => getCount('/api/notifications/unread-count', 'Could not load notification count.');
