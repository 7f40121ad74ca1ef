import { WumbleWelcomeBanner } from '#/client/accounts/index.ts';
import { OverlaySlot } from '#/client/kit/index.ts';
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
  return (
    <OnboardingBoundary isOpen={mode !== false}>
      {/* Kept, so that closing the sheet does not lose an unfinished flow. */}
      <OverlaySlot keep open={mode} onClose={closeOnboarding}>
        {(isOpen, initialMode) => <WumbleWelcomeBanner isOpen={isOpen} initialMode={initialMode} onClose={closeOnboarding} />}
      </OverlaySlot>
    </OnboardingBoundary>
  );
}
