import { Opening, useLast } from '#/client/kit/index.ts';
import { useAuth } from '#/services/auth/index.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import { actingCreator } from '#/services/state/actingCreator.ts';
import { closeNotifications, navigation, openProfile, openReels, openTab } from '#/services/state/navigation.ts';
import { openPostById } from '#/services/state/openPostById.ts';
import { NotificationsOverlay } from '../lazyScreens.ts';

/** The list behind the header's bell. */
export function Notifications() {
  const { isAuthenticated } = useAuth();
  const isOpen = useStore(navigation, (state) => state.areNotificationsOpen) && isAuthenticated;
  if (!useLast(isOpen)) return null;
  return (
    <Opening isOpen={isOpen} onGiveUp={closeNotifications}>
      {(isHere) => (
        <NotificationsOverlay
          isOpen={isHere && isOpen}
          onClose={closeNotifications}
          currentUser={actingCreator()}
          onOpenProfile={openProfile}
          onOpenPost={(postId, comments, commentId) => (postId ? openPostById(postId, { comments, commentId }) : openTab('home'))}
          onOpenReel={(reelId) => (reelId ? openPostById(reelId) : openReels())}
          onOpenConversation={() => openTab('messages')}
          onOpenWallet={() => openTab('wallet')}
          onAddToast={notify}
        />
      )}
    </Opening>
  );
}
