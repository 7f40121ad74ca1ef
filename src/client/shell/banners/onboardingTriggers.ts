import { getAuthState, subscribeToAuth } from '#/services/auth/index.ts';
import { signUpMark } from '#/services/auth/providerRedirect.ts';
import { applyPendingLikeAfterSignUp } from '#/services/state/engagement/likes.ts';
import { isRegisterRoute, leaveRegisterUrl, nudgeToOnboarding } from '#/services/state/onboarding.ts';

/** The auth state last handled, so that a closed sheet does not reopen on every profile update. */
let lastHandled = '';
/** Set if a provider sign-in failed. The sheet opens to show the error, on the form that the user needs next. */
let providerError: string | undefined;

function onAuthChange(): void {
  const state = getAuthState();
  const { status, isAuthenticated, user, pendingProviderOnboarding, pendingNativeOnboarding, pendingProviderRegistrationCode } = state;
  if (status === 'idle' || status === 'loading') return;
  const stateKey = [isAuthenticated, user?.id, pendingProviderOnboarding, pendingNativeOnboarding, pendingProviderRegistrationCode].join();
  if (stateKey === lastHandled) return;
  lastHandled = stateKey;

  if (isAuthenticated) {
    applyPendingLikeAfterSignUp();
    if (pendingProviderOnboarding || pendingNativeOnboarding) nudgeToOnboarding();
    else leaveRegisterUrl();
  } else if (providerError) {
    const wasSignUp = signUpMark.read() !== '' || providerError === 'ACCOUNT_NOT_FOUND';
    nudgeToOnboarding(!wasSignUp || providerError === 'ACCOUNT_ALREADY_EXISTS');
  } else if (state.endedHandle || pendingProviderRegistrationCode || isRegisterRoute()) nudgeToOnboarding();
  providerError = undefined;
}

/** Opens the sign-up sheet for guests who came to register or whose session has ended, and for users with unfinished onboarding. */
export function watchOnboarding(): void {
  // Read now, because `initAuth` removes it from the URL.
  providerError = /[?&#]oauth_error=(\w*)/.exec(window.location.href)?.[1];
  onAuthChange();
  subscribeToAuth(onAuthChange);
}
