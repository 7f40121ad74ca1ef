import { Opening } from '#/client/kit/lazy/Opening.tsx';
import { useLast } from '#/client/kit/lazy/useLast.ts';
import { useAuth } from '#/services/auth/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { onboarding, showFirstLike } from '#/services/state/onboarding.ts';
import { CountryPhoneCelebration, LikeMascotBanner } from '../lazyScreens.ts';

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
