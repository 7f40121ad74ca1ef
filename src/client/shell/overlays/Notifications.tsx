import { LazyOverlay, useLast } from '#/client/kit/index.ts';
import { useAuthState } from '#/services/auth/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeNotifications, navigation } from '#/services/state/navigation.ts';
import { NotificationsOverlay } from '../lazyScreens.ts';

export function Notifications() {
  const { isAuthenticated } = useAuthState();
  const isOpen = useStore(navigation, (state) => state.areNotificationsOpen) && isAuthenticated;
  if (!useLast(isOpen)) return null;
  return (
    <LazyOverlay isOpen={isOpen} onCancel={closeNotifications}>
      {(isLoaded) => <NotificationsOverlay isOpen={isLoaded && isOpen} onClose={closeNotifications} />}
    </LazyOverlay>
  );
}
