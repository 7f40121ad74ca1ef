import { WumbleWelcomeBanner } from '#/client/accounts/index.ts';
import { Opening, useLast } from '#/client/kit/index.ts';
import { currentUserId, useIdentityKey } from '#/services/accountScope.ts';
import { authService } from '#/services/auth/index.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import { applyPendingLikeAfterSignUp } from '#/services/state/engagement/likes.ts';
import { navigation } from '#/services/state/navigation.ts';
import { closeOnboarding, onboarding } from '#/services/state/onboarding.ts';
import { OnboardingBoundary } from '../startup/boundaries.tsx';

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
