import { LOGO_URL } from '#/shared/logo.ts';
import type { NotificationRecord } from '#/shared/wire/notifications.ts';
import { onAccountChange } from '../accountScope.ts';
import { blankCreator } from '../blankCreator.ts';
import { formatAge, latestOnly, optimistic } from '../lib/index.ts';
import { publicHandle } from '../normalizePost.ts';
import { CLEAR_FAILED, notificationService } from '../notificationService.ts';
import { getNotificationList, LIST_LIMIT, type NotificationItem, notifications, notificationsChanged } from './notifications.ts';

const FEATURED_MS = 2 * 24 * 60 * 60 * 1000;

export function toNotificationItem(record: NotificationRecord, now = Date.now()): NotificationItem {
  const { actor } = record;
  const avatar = actor?.avatar || LOGO_URL;
  return {
    id: record.id,
    type: record.type,
    actorId: actor?.id ?? '',
    actorName: actor?.name || 'Kelumi',
    actorUsername: actor ? publicHandle(actor.username, actor.id) : 'kelumi',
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
    creatorObj: actor ? blankCreator({ ...actor, avatar, isVerified: Boolean(actor.isVerified) }) : undefined,
  };
}

/** Drops responses that were requested before the list was marked as read or cleared, or by another account. */
const lists = latestOnly();
/** While the request to clear is in flight, a refresh may still return the old list. */
let isClearing = false;

onAccountChange(() => {
  lists.start();
  isClearing = false;
});

function setItems(items: NotificationItem[]): void {
  notifications.set({ items });
  notificationsChanged.send();
}

/** Reloads the list. On failure, keeps the current list and returns false. */
export async function refreshNotificationList(): Promise<boolean> {
  const isLatest = lists.join();
  try {
    const records = await notificationService.list(LIST_LIMIT);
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
  // If this fails, the next refresh restores the unread state.
  await notificationService.markAllRead().catch(() => undefined);
  if (!isLatest()) return;
  lists.start();
  setItems(getNotificationList().map((item) => ({ ...item, read: true })));
}

/** Clears the list optimistically and restores it if the request fails. Returns true on success. */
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
