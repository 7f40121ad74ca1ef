import { currentUserId, identityKey, onAccountChange } from '../accountScope.ts';
import { getAuthState, needsSignIn } from '../auth/index.ts';
import { createStore, notify, removeQueryKeys } from '../lib/index.ts';
import { takePendingLike } from './engagement/likedIds.ts';

export type ContactPrompt = 'email' | 'phone';

interface OnboardingState {
  /** The sign-up, sign-in and onboarding sheet. */
  isSheetOpen: boolean;
  /** The sheet opens on the sign-in form instead of the sign-up form. */
  isForSignIn: boolean;
  /** Set once the sheet has opened automatically, so that scrolling does not open it again. */
  wasNudged: boolean;
  contactPrompt: ContactPrompt | null;
  isFirstLikeShown: boolean;
}

export const onboarding = createStore<OnboardingState>({
  isSheetOpen: false,
  isForSignIn: false,
  wasNudged: false,
  contactPrompt: null,
  isFirstLikeShown: false,
});

onAccountChange(() => onboarding.set({ contactPrompt: null }));

export const openOnboarding = (): void => onboarding.set({ isSheetOpen: true });
export const openSignIn = (): void => onboarding.set({ isSheetOpen: true, isForSignIn: true });

/** Guards an action that needs an account. A guest only reads the notice; a user whose session has ended gets the sign-in form. */
export function requireAccount(notice: string): boolean {
  if (needsSignIn(getAuthState())) openOnboarding();
  else if (currentUserId()) return true;
  // On a slow network a member can click before the session is restored; that click is ignored.
  else if (identityKey()) notify(notice, 'gold', { subject: 'sign-in' });
  return false;
}

/** Opens the sheet without the user having asked for it. */
export const nudgeToOnboarding = (isForSignIn = false): void => onboarding.set({ isSheetOpen: true, wasNudged: true, isForSignIn });

function isRegisterUrl(): boolean {
  const { pathname, search } = window.location;
  return pathname.replace(/\/+$/, '') === '/register' || new URLSearchParams(search).get('oauth_route') === 'register';
}

/** A guest is on the registration URL, where the sheet cannot be closed. */
export const isRegisterRoute = (): boolean => !currentUserId() && isRegisterUrl();

/** Removes the registration route from the URL, so that a reload after sign-in does not return to it. */
export function leaveRegisterUrl(): void {
  if (!isRegisterUrl()) return;
  removeQueryKeys(['oauth_route', 'oauth_onboarding'], '/');
}

/** Returns false if the sheet must stay open. */
export function closeOnboarding(): boolean {
  const { user, pendingProviderOnboarding, pendingNativeOnboarding } = getAuthState();
  // An account from a provider, whose user has reloaded the page.
  const lacksBirthDate = pendingNativeOnboarding && !user?.birthDate;
  if (pendingProviderOnboarding || lacksBirthDate || isRegisterRoute()) return false;
  leaveRegisterUrl();
  onboarding.set({ isSheetOpen: false, isForSignIn: false });
  // The next user of this device must not inherit the like.
  takePendingLike();
  return true;
}

export const showContactPrompt = (contactPrompt: ContactPrompt | null): void => onboarding.set({ contactPrompt });

export const showFirstLike = (isFirstLikeShown: boolean): void => onboarding.set({ isFirstLikeShown });
