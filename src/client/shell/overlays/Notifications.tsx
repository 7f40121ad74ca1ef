import { useAuth } from '#/client/accounts/index.ts';
import { notify, useStore } from '#/client/kit/index.ts';
import { actingCreator } from '#/client/shared/actingCreator.ts';
import { NotificationsOverlay } from '../lazyScreens.ts';
import { closeNotifications, navigation, openProfile, openReels, openTab } from '../stores/navigation.ts';
import { Opening } from './Opening.tsx';
import { openPostById } from './openPostById.ts';
import { useLast } from './useLast.ts';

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
