import { currentUserId, onAccountChange } from '../accountScope.ts';
import { authService } from '../auth/index.ts';
import { createStore } from '../lib/index.ts';

export type ContactPrompt = 'email' | 'phone';

interface OnboardingState {
  /** The sign-up, sign-in and onboarding sheet. */
  isSheetOpen: boolean;
  /** Set once the sheet has opened unasked, so that scrolling does not open it again. */
  wasNudged: boolean;
  contactPrompt: ContactPrompt | null;
  isFirstLikeShown: boolean;
}

export const onboarding = createStore<OnboardingState>({
  isSheetOpen: false,
  wasNudged: false,
  contactPrompt: null,
  isFirstLikeShown: false,
});

onAccountChange(() => onboarding.set({ contactPrompt: null }));

export const openOnboarding = (): void => onboarding.set({ isSheetOpen: true });

/** Opens the sheet unasked. */
export const nudgeToOnboarding = (): void => onboarding.set({ isSheetOpen: true, wasNudged: true });

function isRegisterAddress(): boolean {
  const { pathname, search } = window.location;
  return pathname.replace(/\/+$/, '') === '/register' || new URLSearchParams(search).get('oauth_route') === 'register';
}

/** The page is for signing up, and nobody has yet: there the sheet does not close. */
export const isRegisterRoute = (): boolean => !currentUserId() && isRegisterAddress();

/** Whoever has signed in is done with signing up, also after a reload. */
export function leaveRegisterAddress(): void {
  if (!isRegisterAddress()) return;
  const { search, hash } = window.location;
  const query = new URLSearchParams(search);
  query.delete('oauth_route');
  query.delete('oauth_onboarding');
  window.history.replaceState(null, '', `/${query.size > 0 ? `?${query}` : ''}${hash}`);
}

/** False when the sheet has to stay. */
export function closeOnboarding(): boolean {
  if (authService.getAuthState().pendingProviderOnboarding || isRegisterRoute()) return false;
  leaveRegisterAddress();
  onboarding.set({ isSheetOpen: false });
  return true;
}

export const showContactPrompt = (contactPrompt: ContactPrompt | null): void => onboarding.set({ contactPrompt });

export const showFirstLike = (isFirstLikeShown: boolean): void => onboarding.set({ isFirstLikeShown });
