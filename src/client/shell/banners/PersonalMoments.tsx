import { CountryPhoneCelebration } from '#/client/accounts/index.ts';
import { LikeMascotBanner } from '#/client/feed/index.ts';
import { Opening, useLast } from '#/client/kit/index.ts';
import { useAuth } from '#/services/auth/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { onboarding, showFirstLike } from '#/services/state/onboarding.ts';

export function FirstLike() {
  const isShown = useStore(onboarding, (state) => state.isFirstLikeShown);
  if (!useLast(isShown)) return null;
  const close = () => showFirstLike(false);
  return (
    <Opening quiet onGiveUp={close}>
      {(isHere) => <LikeMascotBanner isOpen={isHere && isShown} onClose={close} />}
    </Opening>
  );
}

export function PhoneNumberCelebration() {
  const { pendingPhoneCelebration, dismissPhoneCelebration } = useAuth();
  if (!useLast(pendingPhoneCelebration)) return null;
  return (
    <Opening quiet onGiveUp={dismissPhoneCelebration}>
      {() => <CountryPhoneCelebration celebration={pendingPhoneCelebration} onComplete={dismissPhoneCelebration} />}
    </Opening>
  );
}
