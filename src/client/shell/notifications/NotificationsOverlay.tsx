/*
 * Shows the notification list full screen and keeps it fresh by polling. The list and its status
 * come from a shared store: the poller, the clear button and the retry button act through store
 * actions, and the view follows what the store reports. Opening a notification is translated here
 * into calls to the app's navigation.
 */
import { Bell, CloudOff } from 'lucide-react';
import { useRef } from 'react';
import { Button, EmptyState, FullScreen, SkeletonRows } from '#/client/kit/index.ts';
import { notify, usePoll } from '#/services/lib/index.ts';
import { openMessages, openProfile, openTab } from '#/services/state/navigation.ts';
import { clearNotificationList, markNotificationListRead, refreshNotificationList } from '#/services/state/notificationActions.ts';
import { useNotifications } from '#/services/state/notifications.ts';
import { openPostById } from '#/services/state/openPostById.ts';
import { NotificationSections } from './NotificationSections.tsx';
import type { NotificationRoute } from './routeNotification.ts';

const RELOAD_MS = 5000;

interface NotificationsOverlayProps {
  isOpen: boolean;
  onClose(): void;
}

/**
 * Messages without a recipient, as from a deleted user, fall through to the last branch and open
 * the tab itself, as do routes such as `home` and `wallet`.
 */
function openRoute(route: NotificationRoute): void {
  if (route.to === 'profile') openProfile(route.creator);
  else if (route.to === 'post') openPostById(route.id, { comments: route.comments, commentId: route.commentId });
  else if (route.to === 'reel') openPostById(route.id);
  else if (route.to === 'messages' && route.recipient) openMessages(route.recipient);
  else openTab(route.to);
}

/** The signed-in user's notifications. */
export default function NotificationsOverlay({ isOpen, onClose }: NotificationsOverlayProps) {
  const { items, status } = useNotifications();

  // The toast waits for the result, so it is not shown when clearing reports failure.
  const clear = async () => {
    if (await clearNotificationList()) notify('Notifications cleared', 'info');
  };
  const onNavigate = (route: NotificationRoute) => {
    openRoute(route);
    // Comments open on top of the notifications, and other posts close them.
    if (route.to !== 'post') onClose();
  };

  const clearButton = items.length > 0 && (
    <Button size="small" variant="quiet" onClick={clear} className="px-3!">
      Clear all
    </Button>
  );
  return (
    <FullScreen open={isOpen} onClose={onClose} title="Notifications" back action={clearButton}>
      <PollNotifications />
      <NotificationSections items={items} emptyState={<EmptyList status={status} />} onNavigate={onNavigate} />
    </FullScreen>
  );
}

/** Polls the list while mounted, and marks it as read after the first successful load. */
function PollNotifications() {
  // A ref, since the flag has to outlast single polls but changes nothing on screen. It starts
  // afresh with each mount.
  const isMarked = useRef(false);
  usePoll(
    async () => {
      const isLoaded = await refreshNotificationList();
      // After a failed load nothing is marked, and the next poll gets another chance.
      if (!isLoaded || isMarked.current) return;
      // Set before the request is awaited, so a poll that starts meanwhile does not send a second
      // one.
      isMarked.current = true;
      await markNotificationListRead();
    },
    RELOAD_MS,
    { whenVisible: true },
  );
  return null;
}

/**
 * Rendered only while the list is empty, so a failed poll does not replace notifications that are
 * already shown.
 */
function EmptyList({ status }: Pick<ReturnType<typeof useNotifications>, 'status'>) {
  if (status === 'loading') return <SkeletonRows label="Loading notifications" />;
  if (status === 'failed') {
    const retryButton = <Button onClick={() => refreshNotificationList()}>Try again</Button>;
    return <EmptyState icon={CloudOff} title="Could not load notifications." action={retryButton} />;
  }
  return (
    <EmptyState icon={Bell} title="No notifications yet">
      When you get likes, comments, tips, or follow requests, they will show up here.
    </EmptyState>
  );
}
