import { authService } from '#/services/auth/index.ts';
import { isRegisterRoute, leaveRegisterAddress, nudgeToOnboarding } from '#/services/state/onboarding.ts';

/** What was last reacted to, so that a closed sheet does not come back with every change of the profile. */
let seen = '';
/** A provider sent somebody back without a session, and the sheet says why. */
let wasRefused = false;

function react(): void {
  const { status, user, pendingProviderOnboarding, pendingNativeOnboarding, pendingProviderRegistrationCode } = authService.getAuthState();
  if (status === 'idle' || status === 'loading') return;
  const situation = [user?.id, pendingProviderOnboarding, pendingNativeOnboarding, pendingProviderRegistrationCode].join();
  if (situation === seen) return;
  seen = situation;

  const isUnfinished = user
    ? pendingProviderOnboarding || pendingNativeOnboarding
    : pendingProviderRegistrationCode || wasRefused || isRegisterRoute();
  wasRefused = false;
  if (isUnfinished) nudgeToOnboarding();
  else if (user) leaveRegisterAddress();
}

/** Opens the sign-up sheet for whoever came to sign up or has not finished it. */
export function watchOnboarding(): void {
  // The start takes it out of the address.
  wasRefused = /[?&#]oauth_error=/.test(window.location.href);
  react();
  authService.subscribe(react);
}
