import { getAuthState, subscribeToAuth } from '#/services/auth/index.ts';
import { isRegisterRoute, leaveRegisterUrl, nudgeToOnboarding } from '#/services/state/onboarding.ts';

/** The auth state last handled, so that a closed sheet does not reopen on every profile update. */
let lastHandled = '';
/** A provider sign-in failed. The sheet opens to show the error. */
let hasProviderError = false;

function onAuthChange(): void {
  const { status, user, pendingProviderOnboarding, pendingNativeOnboarding, pendingProviderRegistrationCode } = getAuthState();
  if (status === 'idle' || status === 'loading') return;
  const stateKey = [user?.id, pendingProviderOnboarding, pendingNativeOnboarding, pendingProviderRegistrationCode].join();
  if (stateKey === lastHandled) return;
  lastHandled = stateKey;

  const isUnfinished = user
    ? pendingProviderOnboarding || pendingNativeOnboarding
    : pendingProviderRegistrationCode || hasProviderError || isRegisterRoute();
  hasProviderError = false;
  if (isUnfinished) nudgeToOnboarding();
  else if (user) leaveRegisterUrl();
}

/** Opens the sign-up sheet for guests who came to register and for users with unfinished onboarding. */
export function watchOnboarding(): void {
  // Read now, because `initAuth` removes it from the URL.
  hasProviderError = /[?&#]oauth_error=/.test(window.location.href);
  onAuthChange();
  subscribeToAuth(onAuthChange);
}
