// Loads the wallet summary at every sign-in, before any screen needs the balance.
import '#/services/state/wallet.ts';
import { expandedLightVideo } from '#/client/feed/index.ts';
import { resumeUnsentMessages } from '#/client/messages/index.ts';
import { isFundingReturn } from '#/client/wallet/index.ts';
import { currentUserId, onAccountChange } from '#/services/accountScope.ts';
import { reportEndedSession } from '#/services/auth/authSession.ts';
import { initAuth } from '#/services/auth/index.ts';
import { openLinkedPost, openLinkedProfile } from '#/services/state/appLinks.ts';
import { watchCurrentUser } from '#/services/state/currentUserCard.ts';
import { onFirstLikeBanner } from '#/services/state/firstLikeBanner.ts';
import { requestFirstPage } from '#/services/state/homeFeed.ts';
import { openTab, setLightVideoOpen } from '#/services/state/navigation.ts';
import { showFirstLike } from '#/services/state/onboarding.ts';
import { type InstallPrompt, keepInstallPrompt } from '#/services/state/overlays.ts';
import { watchOnboarding } from './banners/onboardingTriggers.ts';
import { watchGreeting } from './greeting.ts';
import { captureGrowthReferral } from './growthReferral.ts';
import { preloadFirstPicture } from './home/firstPicture.ts';
import { watchProfileUpdates } from './home/profileUpdates.ts';
import { preloadForOffline } from './lazyScreens.ts';
import { keepOneVideoAudible } from './oneAudibleVideo.ts';
import { isFirstStart, splashEnd } from './Splash.tsx';

/** Installs the listeners that last as long as the page, then restores the session. */
export async function startShell(): Promise<void> {
  requestFirstPage({ hasTime: isFirstStart }).then(preloadFirstPicture, () => {});
  // The feed's order changes with every load, so a restored position would land on another post.
  history.scrollRestoration = 'manual';
  keepOneVideoAudible();
  expandedLightVideo.listen((isOpen) => setLightVideoOpen(Boolean(isOpen)));
  onFirstLikeBanner(() => showFirstLike(true));
  window.addEventListener('beforeinstallprompt', (event) => {
    event.preventDefault();
    keepInstallPrompt(event as InstallPrompt);
  });
  watchCurrentUser();
  watchGreeting();
  watchOnboarding();
  watchProfileUpdates();
  resumeUnsentMessages();

  const { user, endedHandle } = await initAuth();
  if (endedHandle && !user) splashEnd.then(reportEndedSession);
  // Only after auth has settled: the referral needs the account, and a sign-in empties the lists that hold the linked post.
  captureGrowthReferral();
  onAccountChange(captureGrowthReferral);
  openLinkedPost();
  openLinkedProfile();
  if (currentUserId() && isFundingReturn()) openTab('wallet');
  navigator.serviceWorker?.ready.then(preloadForOffline);
}
