// Wire types for notifications.

export const NOTIFICATION_TYPES = ['follow', 'like', 'comment', 'message', 'tip'] as const;
export type NotificationType = (typeof NOTIFICATION_TYPES)[number];

export const NOTIFICATION_TARGETS = ['profile', 'post', 'reel', 'comment', 'conversation'] as const;
export type NotificationTarget = (typeof NOTIFICATION_TARGETS)[number];

export interface NotificationActor {
  id: string;
  username: string;
  name: string;
  avatar: string;
  isVerified: boolean;
}

export interface NotificationRecord {
  id: string;
  type: NotificationType;
  text: string;
  targetType: NotificationTarget;
  targetId: string;
  /** The comment to show, when the notification is about one. */
  commentId: string | null;
  mediaThumbnail: string | null;
  isRead: boolean;
  createdAt: number;
  /** Null when the account no longer exists. */
  actor: NotificationActor | null;
  /** The post to open: the target itself, or the post that the comment belongs to. */
  postId: string | null;
  /** Whether that post is a reel. */
  isReel: boolean;
}
