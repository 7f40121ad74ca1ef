import { authService } from '#/client/accounts/index.ts';
import { expandedLightVideo } from '#/client/feed/index.ts';
import { onAccountChange } from '#/services/accountScope.ts';
import { onFirstLikeBanner } from '#/services/firstLikeBanner.ts';
import { watchOnboarding } from './banners/onboardingTriggers.ts';
import { watchCurrentUser } from './currentUserCard.ts';
import { watchGreeting } from './greeting.ts';
import { captureGrowthReferral } from './growthReferral.ts';
import { watchProfileUpdates } from './home/profileUpdates.ts';
import { keepOneVideoAudible } from './oneAudibleVideo.ts';
import { openLinkedPost } from './overlays/openPostById.ts';
import { requestFirstPage } from './stores/homeFeed.ts';
import { setLightVideoOpen } from './stores/navigation.ts';
import { showFirstLike } from './stores/onboarding.ts';
import { type InstallPrompt, keepInstallPrompt } from './stores/overlays.ts';

/** Begins what lives as long as the page, and finds out who is here. */
export async function startShell(): Promise<void> {
  requestFirstPage();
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

  await authService.init();
  // Not before: whoever is signed in takes the code, and their lists are emptied when they come.
  captureGrowthReferral();
  onAccountChange(captureGrowthReferral);
  openLinkedPost();
}
