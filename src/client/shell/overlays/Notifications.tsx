/*
 * Shows the notifications overlay while the navigation store asks for it and somebody is signed
 * in.
 */
import { OverlaySlot } from '#/client/kit/index.ts';
import { useAuthState } from '#/services/auth/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeNotifications, navigation } from '#/services/state/navigation.ts';
import { NotificationsOverlay } from '../lazyScreens.ts';

export function Notifications() {
  const { isAuthenticated } = useAuthState();
  // The hook stands left of the && so that it runs on every render, whatever the sign-in state.
  const areOpen = useStore(navigation, (state) => state.areNotificationsOpen) && isAuthenticated;
  return (
    <OverlaySlot open={areOpen} onClose={closeNotifications}>
      {(isOpen) => <NotificationsOverlay isOpen={isOpen} onClose={closeNotifications} />}
    </OverlaySlot>
  );
}
