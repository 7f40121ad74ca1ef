import { currentUserId, identityKey, onAccountChange } from '../accountScope.ts';
import { createStore } from '../lib/index.ts';
import type { CreatorProfile } from '../records.ts';
import { resetPlace } from './feedScroll.ts';
import { openOnboarding } from './onboarding.ts';
import { clearSearchText } from './search.ts';

export type ShellTab = 'home' | 'reels' | 'messages' | 'profile' | 'store' | 'wallet' | 'growth' | 'ads' | 'games';

const MEMBERS_ONLY: ReadonlySet<ShellTab> = new Set(['wallet', 'games', 'messages', 'store']);

interface ProfileStackEntry {
  tab: ShellTab;
  creator: CreatorProfile | null;
}

interface NavigationState {
  tab: ShellTab;
  /** The profile that is open, or the recipient on the messages tab. Null means the user's own profile or inbox. */
  profileTarget: CreatorProfile | null;
  profileStack: ProfileStackEntry[];
  /** The reel at which the Reels tab opens. */
  initialReelId: string | null;
  /** The creator whose products the store shows. */
  storeCreator: CreatorProfile | null;
  isChatOpen: boolean;
  /** A full-screen video is open, which hides the bottom bar. */
  isLightVideoOpen: boolean;
  isViewingStories: boolean;
  areNotificationsOpen: boolean;
}

export const navigation = createStore<NavigationState>({
  tab: 'home',
  profileTarget: null,
  profileStack: [],
  initialReelId: null,
  storeCreator: null,
  isChatOpen: false,
  isLightVideoOpen: false,
  isViewingStories: false,
  areNotificationsOpen: false,
});

onAccountChange(() => {
  navigation.set({ profileTarget: null, initialReelId: null });
  redirectGuests();
});

const TABS_WITH_HEADER: ReadonlySet<ShellTab> = new Set(['home', 'store', 'wallet', 'growth', 'games']);

export const isHeaderShown = ({ tab, isViewingStories }: Pick<NavigationState, 'tab' | 'isViewingStories'>): boolean =>
  TABS_WITH_HEADER.has(tab) && !isViewingStories;

export const isBottomBarShown = ({ tab, isViewingStories, isLightVideoOpen, isChatOpen }: NavigationState): boolean =>
  !isViewingStories && !isLightVideoOpen && !(tab === 'messages' && isChatOpen);

/** Switches tab. A guest who opens a members-only tab gets Home and the sign-up sheet instead. */
export function openTab(tab: ShellTab): void {
  navigation.set({ tab });
  redirectGuests();
}

/** Sends guests from members-only screens to sign-up. Waits for the identity: on a slow network, members can click before it is known. */
function redirectGuests(): void {
  const { tab, areNotificationsOpen } = navigation.get();
  const isForMembers = MEMBERS_ONLY.has(tab);
  if (!identityKey() || currentUserId() || !(isForMembers || areNotificationsOpen)) return;
  navigation.set({ tab: isForMembers ? 'home' : tab, areNotificationsOpen: false });
  openOnboarding();
}

export function openProfile(creator: CreatorProfile): void {
  navigation.set(({ tab, profileTarget, profileStack }) => ({
    profileStack: [...profileStack, { tab, creator: profileTarget }],
    profileTarget: creator,
    tab: 'profile',
  }));
}

/** Returns to where the profile was opened from. */
export function closeProfile(): void {
  const { profileStack } = navigation.get();
  const last = profileStack.at(-1);
  navigation.set({ profileStack: profileStack.slice(0, -1), profileTarget: last?.creator ?? null });
  openTab(last?.tab ?? 'home');
}

/** Clears the back stack. The bottom bar calls this, because main tabs have no back navigation. */
export function clearProfileStack(): void {
  navigation.set({ profileStack: [] });
}

export function openOwnProfile(): void {
  navigation.set({ profileTarget: null });
  openTab('profile');
}

/** Opens the Reels tab at the given reel, or at the first one. */
export function openReels(reelId: string | null = null): void {
  navigation.set({ initialReelId: reelId });
  openTab('reels');
}

/** Opens the inbox, or the conversation with `recipient`. */
export function openMessages(recipient: CreatorProfile | null = null): void {
  navigation.set({ profileTarget: recipient });
  openTab('messages');
}

export function openCreatorStore(creator: CreatorProfile): void {
  navigation.set({ storeCreator: creator });
  openTab('store');
}

/** Opens Home and scrolls to a post that is already in the feed. */
export function goToPost(postId: string): void {
  clearSearchText();
  resetPlace(postId);
  openTab('home');
  setTimeout(() => {
    const card = document.getElementById(`post-card-${postId}`);
    if (card) card.scrollIntoView({ behavior: 'smooth', block: 'center' });
    else window.scrollTo({ top: 0, behavior: 'smooth' });
  }, 120);
}

export function toggleNotifications(): void {
  navigation.set(({ areNotificationsOpen }) => ({ areNotificationsOpen: !areNotificationsOpen }));
  redirectGuests();
}

export function closeNotifications(): void {
  navigation.set({ areNotificationsOpen: false });
}

export const setChatOpen = (isChatOpen: boolean): void => navigation.set({ isChatOpen });
export const setLightVideoOpen = (isLightVideoOpen: boolean): void => navigation.set({ isLightVideoOpen });
export const setViewingStories = (isViewingStories: boolean): void => navigation.set({ isViewingStories });
