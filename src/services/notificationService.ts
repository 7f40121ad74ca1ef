import type { NotificationRecord } from '#/shared/wire/notifications.ts';
import { onAccountChange } from './accountScope.ts';
import { apiClient } from './api/apiClient.ts';
import { readData } from './api/readData.ts';
import { createStore, formatAge, latestOnly, optimistic, useStore, windowSignal } from './lib/index.ts';
import { publicHandle } from './normalizePost.ts';
import type { CreatorProfile } from './records.ts';

const ROOT = '/api/notifications';
const CLEAR_FAILED = 'Could not clear notifications.';

export const notificationService = {
  async list(limit = 50): Promise<NotificationRecord[]> {
    const records = readData(await apiClient.get<NotificationRecord[]>(`${ROOT}?limit=${limit}`), 'Could not load notifications.');
    return Array.isArray(records) ? records : [];
  },
  async getUnreadCount(): Promise<number> {
    const answer = await apiClient.get<{ count?: number }>(`${ROOT}/unread-count`);
    return Number(readData(answer, 'Could not load notification count.').count) || 0;
  },
  async markAllRead(): Promise<void> {
    readData(await apiClient.post(`${ROOT}/read-all`), 'Could not mark notifications as read.');
  },
  async clearAll(): Promise<void> {
    readData(await apiClient.delete(ROOT), CLEAR_FAILED);
  },
};

/** A notification as the list shows it. */
export interface NotificationItem {
  id: string;
  type: string;
  /** Empty when the account is gone. */
  actorId: string;
  actorName: string;
  actorUsername: string;
  actorAvatar: string;
  text: string;
  /** How long ago. */
  time: string;
  read: boolean;
  targetType: string;
  targetId?: string;
  /** The post to open: the target itself, or the one under which the comment stands. */
  postId?: string;
  commentId?: string;
  mediaThumbnail?: string;
  isReel: boolean;
  section: 'featured' | 'earlier';
  creatorObj?: CreatorProfile;
}

const FEATURED_MS = 2 * 24 * 60 * 60 * 1000;
const LOGO = '/kelumi-logo.png';

export function toNotificationItem(record: NotificationRecord, now = Date.now()): NotificationItem {
  const { actor } = record;
  const avatar = actor?.avatar || LOGO;
  return {
    id: record.id,
    type: record.type,
    actorId: actor?.id ?? '',
    actorName: actor?.name || 'Kelumi',
    actorUsername: actor ? publicHandle(actor.username, actor.id).slice(1) : 'kelumi',
    actorAvatar: avatar,
    text: record.text,
    time: formatAge(record.createdAt, now),
    read: record.isRead,
    targetType: record.targetType || 'profile',
    targetId: record.targetId || undefined,
    postId: record.postId || undefined,
    commentId: record.commentId || undefined,
    mediaThumbnail: record.mediaThumbnail || undefined,
    isReel: record.isReel || record.targetType === 'reel' || Boolean(record.targetId?.startsWith('reel_')),
    section: now - record.createdAt < FEATURED_MS ? 'featured' : 'earlier',
    creatorObj: actor
      ? { ...actor, avatar, isVerified: Boolean(actor.isVerified), bio: '', location: '', followers: '0', totalTipped: 0 }
      : undefined,
  };
}

/** As many as the server gives at once. */
const LIST_LENGTH = 100;

interface NotificationsState {
  /** Newest first. */
  items: NotificationItem[];
  /** Whether the server has told what there is. */
  status: 'loading' | 'loaded' | 'failed';
}

const notifications = createStore<NotificationsState>({ items: [], status: 'loading' });
export const notificationsChanged = windowSignal('kelumi_notifications_state_changed');

/** Readings that began before the list was marked or cleared, or for another account, are outdated. */
const lists = latestOnly();
/** While the server is asked to clear, a reading may still bring the old list. */
let isClearing = false;

function setItems(items: NotificationItem[]): void {
  notifications.set({ items });
  notificationsChanged.send();
}

onAccountChange(() => {
  lists.start();
  isClearing = false;
  notifications.reset();
  notificationsChanged.send();
});

export const useNotifications = (): NotificationsState => useStore(notifications, (state) => state);
export const getNotificationList = (): NotificationItem[] => notifications.get().items;

export const getLocalUnreadNotificationCount = (): number => getNotificationList().filter(({ read }) => !read).length;

/** False while the server may hold older ones. */
export const isNotificationListWhole = (): boolean => getNotificationList().length < LIST_LENGTH;

/** Loads the list anew. After a failure it stays as it was, and the answer is false. */
export async function refreshNotificationList(): Promise<boolean> {
  const isLatest = lists.join();
  try {
    const records = await notificationService.list(LIST_LENGTH);
    if (!isLatest() || isClearing) return false;
    notifications.set({ status: 'loaded' });
    setItems(records.map((record) => toNotificationItem(record)));
    return true;
  } catch {
    if (isLatest() && notifications.get().status === 'loading') notifications.set({ status: 'failed' });
    return false;
  }
}

export async function markNotificationListRead(): Promise<void> {
  const isLatest = lists.start();
  // Should it fail, the next reading brings the truth.
  await notificationService.markAllRead().catch(() => undefined);
  if (!isLatest()) return;
  lists.start();
  setItems(getNotificationList().map((item) => ({ ...item, read: true })));
}

/** Empties the list at once, and fills it again when the server refuses. True when it did not. */
export async function clearNotificationList(): Promise<boolean> {
  const items = getNotificationList();
  const isLatest = lists.start();
  const replaceBy = (list: NotificationItem[]) => () => {
    if (!isLatest()) return;
    lists.start();
    isClearing = false;
    setItems(list);
  };
  isClearing = true;
  return optimistic({
    apply: () => setItems([]),
    send: notificationService.clearAll,
    adopt: replaceBy([]),
    undo: replaceBy(items),
    failure: CLEAR_FAILED,
  });
}
