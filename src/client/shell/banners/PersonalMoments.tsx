import { CountryPhoneCelebration } from '#/client/accounts/index.ts';
import { LikeMascotBanner } from '#/client/feed/index.ts';
import { LazyOverlay, useLast } from '#/client/kit/index.ts';
import { dismissPhoneCelebration, useAuthState } from '#/services/auth/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { onboarding, showFirstLike } from '#/services/state/onboarding.ts';

export function FirstLike() {
  const isShown = useStore(onboarding, (state) => state.isFirstLikeShown);
  if (!useLast(isShown)) return null;
  const close = () => showFirstLike(false);
  return (
    <LazyOverlay silent onCancel={close}>
      {(isLoaded) => <LikeMascotBanner isOpen={isLoaded && isShown} onClose={close} />}
    </LazyOverlay>
  );
}

export function PhoneNumberCelebration() {
  const { pendingPhoneCelebration } = useAuthState();
  if (!useLast(pendingPhoneCelebration)) return null;
  return (
    <LazyOverlay silent onCancel={dismissPhoneCelebration}>
      <CountryPhoneCelebration celebration={pendingPhoneCelebration} onComplete={dismissPhoneCelebration} />
    </LazyOverlay>
  );
}
