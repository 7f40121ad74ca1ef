import { CountryPhoneCelebration } from '#/client/accounts/index.ts';
import { LikeMascotBanner } from '#/client/feed/index.ts';
import { OverlaySlot } from '#/client/kit/index.ts';
import { dismissPhoneCelebration, useAuthState } from '#/services/auth/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { onboarding, showFirstLike } from '#/services/state/onboarding.ts';

function FirstLike() {
  const isShown = useStore(onboarding, (state) => state.isFirstLikeShown);
  const close = () => showFirstLike(false);
  return (
    <OverlaySlot silent open={isShown} onClose={close}>
      {(isOpen) => <LikeMascotBanner isOpen={isOpen} onClose={close} />}
    </OverlaySlot>
  );
}

function PhoneNumberCelebration() {
  const { pendingPhoneCelebration } = useAuthState();
  return (
    <OverlaySlot silent open={pendingPhoneCelebration} onClose={dismissPhoneCelebration}>
      {(isShown, celebration) => (
        <CountryPhoneCelebration celebration={isShown ? celebration : null} onComplete={dismissPhoneCelebration} />
      )}
    </OverlaySlot>
  );
}

export default function PersonalMoments() {
  return (
    <>
      <FirstLike />
      <PhoneNumberCelebration />
    </>
  );
}
