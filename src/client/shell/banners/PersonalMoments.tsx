import { useAuth } from '#/client/accounts/index.ts';
import { useStore } from '#/client/kit/index.ts';
import { CountryPhoneCelebration, LikeMascotBanner } from '../lazyScreens.ts';
import { Opening } from '../overlays/Opening.tsx';
import { useLast } from '../overlays/useLast.ts';
import { onboarding, showFirstLike } from '../stores/onboarding.ts';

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
