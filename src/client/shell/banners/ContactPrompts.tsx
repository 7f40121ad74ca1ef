import { useEffect } from 'react';
import { ProgressiveContactBanners } from '#/client/accounts/index.ts';
import { Opening, useLast } from '#/client/kit/index.ts';
import { ProgressiveContactManager, useAuth } from '#/services/auth/index.ts';
import { usePoll, useStore } from '#/services/lib/index.ts';
import { onboarding, showContactPrompt } from '#/services/state/onboarding.ts';

const CHECK_MS = 1000;

/** Asks new people for the e-mail address and the phone number that they left out, each once and in its time. */
export function ContactPrompts() {
  const { user, pendingProviderOnboarding, pendingNativeOnboarding } = useAuth();
  const prompt = useStore(onboarding, (state) => state.contactPrompt);
  const userId = user?.id;

  useEffect(() => {
    if (!userId) return;
    const onReturn = () => {
      if (!document.hidden) ProgressiveContactManager.recordVisibilityReturn(userId);
    };
    document.addEventListener('visibilitychange', onReturn);
    return () => document.removeEventListener('visibilitychange', onReturn);
  }, [userId]);

  usePoll(
    () => {
      const { isSheetOpen, contactPrompt } = onboarding.get();
      if (!user || isSheetOpen || contactPrompt || pendingProviderOnboarding || pendingNativeOnboarding) return;
      const now = Date.now();
      const isDue = (time: number | null) => time !== null && time <= now;
      if (isDue(ProgressiveContactManager.getEmailBannerEligibleAt(user.id, Boolean(user.hasEmail || user.email)))) {
        ProgressiveContactManager.markEmailBannerShown(user.id, now);
        showContactPrompt('email');
      } else if (isDue(ProgressiveContactManager.getPhoneBannerEligibleAt(user.id, Boolean(user.hasPhone || user.phoneNumber)))) {
        ProgressiveContactManager.markPhoneBannerShown(user.id, now);
        showContactPrompt('phone');
      }
    },
    CHECK_MS,
    { whenVisible: true },
  );

  if (!useLast(prompt)) return null;
  const close = (completed: boolean) => {
    if (userId && prompt === 'email') ProgressiveContactManager.markEmailBannerClosed(userId, completed);
    if (userId && prompt === 'phone') ProgressiveContactManager.markPhoneBannerClosed(userId, completed);
    showContactPrompt(null);
  };
  return (
    <Opening quiet onGiveUp={() => close(false)}>
      {(isHere) => <ProgressiveContactBanners activeType={isHere ? prompt : null} onClose={close} />}
    </Opening>
  );
}
