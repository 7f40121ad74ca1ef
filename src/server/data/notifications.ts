import { LOGO_URL } from '../../shared/logo.ts';
import type { NotificationRecord, NotificationTarget, NotificationType } from '../../shared/wire/notifications.ts';
import type { PreparedStatement } from '../bindings.ts';
import { parseJson } from '../values.ts';
import { avatarSql } from './avatar.ts';
import { badgeSql } from './badge.ts';
import { Connection } from './connection.ts';

interface NotificationRow {
  id: string;
  type: NotificationType;
  text: string;
  target_type: NotificationTarget;
  target_id: string;
  comment_id: string | null;
  media_thumbnail: string | null;
  is_read: number;
  created_at: number;
  actor_id: string | null;
  username: string;
  display_name: string;
  avatar_url: string | null;
  is_verified: number;
  post_id: string | null;
  surface: string | null;
  poster_url: string | null;
  media_urls_json: string | null;
}

const NEWEST_FIRST = 'ORDER BY n.created_at DESC, n.id DESC';

/** Leaves out users whom the recipient has blocked. */
const newest = (isMessage: 0 | 1, limit: string): string =>
  `SELECT * FROM (SELECT * FROM notifications n WHERE n.recipient_id = ?1 AND (n.type = 'message') = ${isMessage}
     AND NOT EXISTS (SELECT 1 FROM user_blocks WHERE blocker_id = ?1 AND blocked_id = n.actor_id) ${NEWEST_FIRST} LIMIT ${limit})`;

const toRecord = (row: NotificationRow): NotificationRecord => ({
  id: row.id,
  type: row.type,
  text: row.text,
  targetType: row.target_type,
  targetId: row.target_id,
  commentId: row.comment_id || (row.target_type === 'comment' && row.target_id) || null,
  mediaThumbnail: row.media_thumbnail || row.poster_url || parseJson<string[]>(row.media_urls_json, [])[0] || null,
  isRead: row.is_read === 1,
  createdAt: Number(row.created_at),
  actor: row.actor_id
    ? {
        id: row.actor_id,
        username: row.username,
        name: row.display_name,
        avatar: row.avatar_url || LOGO_URL,
        isVerified: row.is_verified === 1,
      }
    : null,
  postId: row.post_id,
  isReel: row.surface === 'reel',
});

export class NotificationData extends Connection {
  /**
   * Newest first, at most 100. Messages take at most half of the list, because a few lively chats would push everything else out.
   * Notifications from users whom the recipient has blocked are hidden until the block ends.
   */
  async getNotifications(userId: string, limit = 50): Promise<NotificationRecord[]> {
    const size = Math.min(Math.max(limit, 1), 100);
    const rows = await this.list<NotificationRow>(
      `SELECT n.id, n.type, n.text, n.target_type, n.target_id, n.comment_id, n.media_thumbnail, n.is_read, n.created_at,
         u.id AS actor_id, u.username, u.display_name, ${avatarSql('u')} AS avatar_url, ${badgeSql('u')} AS is_verified,
         p.id AS post_id, p.surface, p.poster_url, p.media_urls_json
       FROM (${newest(1, '?3')} UNION ALL ${newest(0, '?2')}) n
       LEFT JOIN users u ON u.id = n.actor_id
       LEFT JOIN post_comments c ON n.target_type = 'comment' AND c.id = n.target_id
       LEFT JOIN posts p ON p.id = CASE WHEN n.target_type IN ('post', 'reel') THEN n.target_id ELSE c.post_id END
       ${NEWEST_FIRST} LIMIT ?2`,
      userId,
      size,
      Math.ceil(size / 2),
    );
    return rows.map(toRecord);
  }

  /** Subtracts the hidden ones: a user has far fewer blocks than a popular one has unread notifications. */
  async getUnreadNotificationCount(userId: string): Promise<number> {
    const row = await this.first(
      `SELECT (SELECT COUNT(*) FROM notifications WHERE recipient_id = ?1 AND is_read = 0) - (SELECT COUNT(*) FROM user_blocks b
         CROSS JOIN notifications n ON n.recipient_id = ?1 AND n.actor_id = b.blocked_id AND n.is_read = 0 WHERE b.blocker_id = ?1) AS n`,
      userId,
    );
    return Number(row?.n ?? 0);
  }

  async markNotificationRead(userId: string, notificationId: string): Promise<void> {
    await this.change('UPDATE notifications SET is_read = 1 WHERE id = ? AND recipient_id = ?', notificationId, userId);
  }

  /**
   * For the batch in which the user reads the conversation. The sender writes the notification after the message, so it must do so only
   * while the message is unread. Otherwise one that is read at once leaves an unread notification.
   */
  conversationReadStatement(userId: string, partnerId: string): PreparedStatement {
    return this.db
      .prepare("UPDATE notifications SET is_read = 1 WHERE recipient_id = ? AND actor_id = ? AND type = 'message' AND is_read = 0")
      .bind(userId, partnerId);
  }

  async markAllNotificationsRead(userId: string): Promise<void> {
    await this.change('UPDATE notifications SET is_read = 1 WHERE recipient_id = ? AND is_read = 0', userId);
  }

  async clearNotifications(userId: string): Promise<void> {
    await this.change('DELETE FROM notifications WHERE recipient_id = ?', userId);
  }
}
