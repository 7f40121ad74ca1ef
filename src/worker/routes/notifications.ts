import { wholeNumber } from '../../server/values.ts';
import { LOGO_URL } from '../../shared/logo.ts';
import type { NotificationRecord } from '../../shared/wire/notifications.ts';
import { getFeedAvatarUrl } from '../avatarUrl.ts';
import { currentMediaUrl } from '../media/ownMediaUrl.ts';
import { defineMemberRoutes, type MemberCall } from '../memberRoutes.ts';
import { successResponse } from '../utils.ts';

async function listNotifications({ url, db, userId, origin }: MemberCall): Promise<Response> {
  const records = await db.getNotifications(userId, wholeNumber(url.searchParams.get('limit'), 50, 1, 100));
  const withAvatars = records.map(
    (record): NotificationRecord => ({
      ...record,
      mediaThumbnail: currentMediaUrl(record.mediaThumbnail, origin) || null,
      actor: record.actor && {
        ...record.actor,
        avatar: getFeedAvatarUrl(record.actor.avatar, record.actor.id, origin, LOGO_URL),
      },
    }),
  );
  return successResponse(withAvatars);
}

const countUnread = async ({ db, userId }: MemberCall) => successResponse({ count: await db.getUnreadNotificationCount(userId) });

/** Wraps an idempotent write, which reports success even if no row changed. */
const alwaysSucceeds = (work: (call: MemberCall) => Promise<void>) => async (call: MemberCall) => {
  await work(call);
  return successResponse({ success: true });
};

export const handleNotificationRoutes = defineMemberRoutes(
  '/api/notifications',
  [
    ['GET', '', listNotifications],
    ['GET', '/unread-count', countUnread],
    ['POST', '/read-all', alwaysSucceeds(({ db, userId }) => db.markAllNotificationsRead(userId))],
    ['POST', '/:id/read', alwaysSucceeds(({ db, userId, params }) => db.markNotificationRead(userId, params.id ?? ''))],
    ['DELETE', '', alwaysSucceeds(({ db, userId }) => db.clearNotifications(userId))],
  ],
  { notFound: () => 'Notification route not found.' },
);
