/*
 * Loads, marks as read and clears notifications through `apiClient`, passing each response to
 * `readData` with a message for failures.
 */
import type { NotificationRecord } from '#/shared/wire/notifications.ts';
import { apiClient } from './api/apiClient.ts';
import { readData } from './api/readData.ts';

const ROOT = '/api/notifications';
export const CLEAR_FAILED = 'Could not clear notifications.';

export const notificationService = {
  async list(limit = 50): Promise<NotificationRecord[]> {
    const records = readData(await apiClient.get<NotificationRecord[]>(`${ROOT}?limit=${limit}`), 'Could not load notifications.');
    // Data that is not an array becomes an empty list, so callers can iterate without checking.
    return Array.isArray(records) ? records : [];
  },
  async markAllRead(): Promise<void> {
    readData(await apiClient.post(`${ROOT}/read-all`), 'Could not mark notifications as read.');
  },
  async clearAll(): Promise<void> {
    readData(await apiClient.delete(ROOT), CLEAR_FAILED);
  },
};
