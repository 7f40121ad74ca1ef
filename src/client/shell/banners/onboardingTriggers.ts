import { getAuthState, needsSignIn, subscribeToAuth } from '#/services/auth/index.ts';
import { signUpMark } from '#/services/auth/providerRedirect.ts';
import { applyPendingLikeAfterSignUp } from '#/services/state/engagement/likes.ts';
import { isRegisterRoute, leaveRegisterUrl, nudgeToOnboarding } from '#/services/state/onboarding.ts';

/** The auth state last handled, so that a closed sheet does not reopen on every profile update. */
let lastHandled = '';
/** Set on return from a provider. If that signed nobody in, the sheet opens to say why, on the form that the user needs next. */
let providerResult: string | undefined;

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
  } else if (pendingProviderRegistrationCode) {
    nudgeToOnboarding();
  } else if (providerResult) {
    const wasSignUp = signUpMark.read() !== '' || providerResult === 'ACCOUNT_NOT_FOUND';
    nudgeToOnboarding(!wasSignUp || providerResult === 'ACCOUNT_ALREADY_EXISTS');
  } else if (needsSignIn(state) || isRegisterRoute()) nudgeToOnboarding();
  providerResult = undefined;
}

/** Opens the sign-up sheet for guests who came to register, and for users with unfinished onboarding or whose session ends. */
export function watchOnboarding(): void {
  // Read now, because `initAuth` removes it from the URL.
  providerResult = /[?&#]oauth_(?:error|handoff|registration)=([\w-]*)/.exec(window.location.href)?.[1];
  onAuthChange();
  subscribeToAuth(onAuthChange);
}
