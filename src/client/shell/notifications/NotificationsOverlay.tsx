import { Bell, CloudOff } from 'lucide-react';
import { useRef } from 'react';
import { Button, EmptyState, FullScreen, Skeleton } from '#/client/kit/index.ts';
import { type NoticeKind, usePoll } from '#/services/lib/index.ts';
import {
  clearNotificationList,
  markNotificationListRead,
  refreshNotificationList,
  useNotifications,
} from '#/services/notificationService.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { NotificationSections } from './NotificationSections.tsx';
import type { NotificationRoute } from './routeNotification.ts';

const RELOAD_MS = 5000;

interface NotificationsOverlayProps {
  isOpen: boolean;
  onClose(): void;
  /** Whose activity the card between new and old leads to. */
  currentUser?: CreatorProfile;
  onOpenProfile?(creator: CreatorProfile): void;
  /** Without an id: Home. */
  onOpenPost?(postId?: string, comments?: boolean, commentId?: string): void;
  onOpenReel?(reelId: string): void;
  onOpenConversation?(conversationId?: string): void;
  onOpenWallet?(): void;
  onAddToast?(text: string, kind?: NoticeKind): void;
}

/** What others did that concerns the signed-in user. */
export default function NotificationsOverlay({ isOpen, onClose, currentUser, onAddToast, ...ways }: NotificationsOverlayProps) {
  const { items, status } = useNotifications();

  const clear = async () => {
    if (await clearNotificationList()) onAddToast?.('Notifications cleared', 'info');
  };
  const go = (route: NotificationRoute) => {
    if (route.to === 'profile') ways.onOpenProfile?.(route.creator);
    else if (route.to === 'post') ways.onOpenPost?.(route.id, route.comments, route.commentId);
    else if (route.to === 'reel') ways.onOpenReel?.(route.id);
    else if (route.to === 'conversation') ways.onOpenConversation?.(route.id);
    else if (route.to === 'wallet') ways.onOpenWallet?.();
    else ways.onOpenPost?.();
    onClose();
  };

  const clearButton = items.length > 0 && (
    <Button size="small" variant="quiet" onClick={clear} className="px-3!">
      Clear all
    </Button>
  );
  return (
    <FullScreen open={isOpen} onClose={onClose} title="Notifications" back action={clearButton}>
      <Reloading />
      <NotificationSections
        items={items}
        whenEmpty={<Nothing status={status} />}
        currentUser={currentUser}
        onGo={go}
        onAddToast={onAddToast}
      />
    </FullScreen>
  );
}

/** Keeps the list fresh while it is open. What was there at the opening counts as read from then on. */
function Reloading() {
  const isMarked = useRef(false);
  usePoll(
    async () => {
      const isLoaded = await refreshNotificationList();
      if (!isLoaded || isMarked.current) return;
      isMarked.current = true;
      await markNotificationListRead();
    },
    RELOAD_MS,
    { whenVisible: true },
  );
  return null;
}

const LOADING_ROWS = ['w-3/5', 'w-4/5', 'w-1/2', 'w-2/3', 'w-3/4'];

function Nothing({ status }: Pick<ReturnType<typeof useNotifications>, 'status'>) {
  if (status === 'loading') {
    return (
      <div role="status" aria-label="Loading notifications" className="flex flex-col gap-5 pt-4">
        {LOADING_ROWS.map((width) => (
          <div key={width} className="flex items-center gap-3">
            <Skeleton className="size-11 shrink-0 rounded-full" />
            <Skeleton className={`h-4 rounded-full ${width}`} />
          </div>
        ))}
      </div>
    );
  }
  if (status === 'failed') {
    const again = <Button onClick={() => refreshNotificationList()}>Try again</Button>;
    return <EmptyState icon={CloudOff} title="Could not load notifications." action={again} />;
  }
  return (
    <EmptyState icon={Bell} title="No notifications yet">
      When you get likes, comments, tips, or follow requests, they will show up here.
    </EmptyState>
  );
}
