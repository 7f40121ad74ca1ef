import { useEffect } from 'react';
import { ProgressiveContactBanners } from '#/client/accounts/index.ts';
import { isFree } from '#/client/common/isBrowsing.ts';
import { OverlaySlot } from '#/client/kit/index.ts';
import { ProgressiveContactManager, useAuthState } from '#/services/auth/index.ts';
import { notify, usePoll, useStore } from '#/services/lib/index.ts';
import { navigation } from '#/services/state/navigation.ts';
import { onboarding, showContactPrompt } from '#/services/state/onboarding.ts';

const CHECK_MS = 1000;

/** Asks new users once for a missing e-mail address, and later once for a missing phone number. */
export default function ContactPrompts() {
  const { user, pendingProviderOnboarding, pendingNativeOnboarding } = useAuthState();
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
      if (!isFree() || navigation.get().tab === 'games') return;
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

  const close = (completed: boolean) => {
    if (userId && prompt === 'email') ProgressiveContactManager.markEmailBannerClosed(userId, completed);
    if (userId && prompt === 'phone') ProgressiveContactManager.markPhoneBannerClosed(userId, completed);
    if (completed && prompt === 'email') {
      notify('Saved. Before it can reset your password, confirm it under Edit profile, Contact & Security.', 'info');
    }
    showContactPrompt(null);
  };
  return (
    <OverlaySlot silent open={prompt} onClose={() => close(false)}>
      {(isOpen) => <ProgressiveContactBanners activeType={isOpen ? prompt : null} onClose={close} />}
    </OverlaySlot>
  );
}
