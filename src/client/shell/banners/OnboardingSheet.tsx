import { WumbleWelcomeBanner } from '#/client/accounts/index.ts';
import { LazyOverlay, useLast } from '#/client/kit/index.ts';
import { currentUserId, useIdentityKey } from '#/services/accountScope.ts';
import { useStore } from '#/services/lib/index.ts';
import { navigation } from '#/services/state/navigation.ts';
import { closeOnboarding, onboarding } from '#/services/state/onboarding.ts';
import { OnboardingBoundary } from '../startup/boundaries.tsx';

/** The sign-up, sign-in and onboarding sheet. It also opens for guests on the profile tab. */
export function OnboardingSheet() {
  const isGuest = useIdentityKey() !== '' && !currentUserId();
  const isRequested = useStore(onboarding, (state) => state.isSheetOpen);
  const isOwnProfile = useStore(navigation, ({ tab, profileTarget }) => tab === 'profile' && !profileTarget);
  const mode = isRequested ? 'default' : isGuest && isOwnProfile && 'guest_profile';
  // Stays mounted while closed, so that an unfinished flow keeps its state.
  const lastMode = useLast(mode, { keep: true });
  if (!lastMode) return null;
  const isOpen = mode !== false;
  return (
    <OnboardingBoundary isOpen={isOpen}>
      <LazyOverlay isOpen={isOpen} onCancel={closeOnboarding}>
        {(isLoaded) => <WumbleWelcomeBanner isOpen={isLoaded && isOpen} initialMode={lastMode} onClose={closeOnboarding} />}
      </LazyOverlay>
    </OnboardingBoundary>
  );
}
