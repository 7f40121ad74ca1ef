// The notification list. Its requests are in notificationActions.ts, which stays off the first screen.
import type { NotificationTarget, NotificationType } from '#/shared/wire/notifications.ts';
import { onAccountChange } from '../accountScope.ts';
import { createStore, useStore, windowSignal } from '../lib/index.ts';
import type { CreatorProfile } from '../records.ts';

/** A notification as the list shows it. */
export interface NotificationItem {
  id: string;
  type: NotificationType;
  /** Empty if the account no longer exists. */
  actorId: string;
  actorName: string;
  actorUsername: string;
  actorAvatar: string;
  text: string;
  /** The age, formatted for display. */
  time: string;
  read: boolean;
  targetType: NotificationTarget;
  targetId?: string;
  /** The post to open: the target itself, or the post that the comment belongs to. */
  postId?: string;
  commentId?: string;
  mediaThumbnail?: string;
  isReel: boolean;
  section: 'featured' | 'earlier';
  creatorObj?: CreatorProfile;
}

/** The server's maximum page size. */
export const LIST_LIMIT = 100;

interface NotificationsState {
  /** Newest first. */
  items: NotificationItem[];
  status: 'loading' | 'loaded' | 'failed';
}

export const notifications = createStore<NotificationsState>({ items: [], status: 'loading' });
export const notificationsChanged = windowSignal('kelumi_notifications_state_changed');

onAccountChange(() => {
  notifications.reset();
  notificationsChanged.send();
});

export const useNotifications = (): NotificationsState => useStore(notifications, (state) => state);
export const getNotificationList = (): NotificationItem[] => notifications.get().items;

export const getLocalUnreadNotificationCount = (): number => getNotificationList().filter(({ read }) => !read).length;

/** False if the server may have older notifications than those in the list. */
export const isNotificationListComplete = (): boolean => getNotificationList().length < LIST_LIMIT;
