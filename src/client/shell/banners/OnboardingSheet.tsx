import { authService } from '#/client/accounts/index.ts';
import { notify, useStore } from '#/client/kit/index.ts';
import { OnboardingBoundary } from '#/client/startup/boundaries.tsx';
import { currentUserId, useIdentityKey } from '#/services/accountScope.ts';
import { applyPendingLikeAfterSignUp } from '../engagement/likes.ts';
import { WumbleWelcomeBanner } from '../lazyScreens.ts';
import { Opening } from '../overlays/Opening.tsx';
import { useLast } from '../overlays/useLast.ts';
import { navigation } from '../stores/navigation.ts';
import { closeOnboarding, onboarding } from '../stores/onboarding.ts';

function close(): void {
  // A like that a guest gave before is still waiting when somebody signed in and then closed the sheet.
  if (closeOnboarding() && authService.isAuthenticated()) applyPendingLikeAfterSignUp();
}

/** Where people sign up, sign in and introduce themselves. Guests also find it on the profile tab. */
export function OnboardingSheet() {
  const isGuest = useIdentityKey() !== '' && !currentUserId();
  const isAsked = useStore(onboarding, (state) => state.isSheetOpen);
  const isOwnProfile = useStore(navigation, ({ tab, profileTarget }) => tab === 'profile' && !profileTarget);
  const mode = isAsked ? 'default' : isGuest && isOwnProfile && 'guest_profile';
  // Kept, because the sheet itself knows when somebody is still in the middle of it.
  const lastMode = useLast(mode, { keep: true });
  if (!lastMode) return null;
  const isOpen = mode !== false;
  return (
    <OnboardingBoundary isOpen={isOpen}>
      <Opening isOpen={isOpen} onGiveUp={closeOnboarding}>
        {(isHere) => (
          <WumbleWelcomeBanner
            isOpen={isHere && isOpen}
            initialMode={lastMode}
            onClose={close}
            onAccountCreated={applyPendingLikeAfterSignUp}
            onAddToast={notify}
          />
        )}
      </Opening>
    </OnboardingBoundary>
  );
}
