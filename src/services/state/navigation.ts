import { currentUserId, identityKey, onAccountChange } from '../accountScope.ts';
import type { ChatDialogue } from '../chatDialogue.ts';
import { createStore } from '../lib/index.ts';
import type { CreatorProfile } from '../records.ts';
import { resetPlace } from './feedScroll.ts';
import { openOnboarding } from './onboarding.ts';
import { clearSearchText } from './search.ts';

export type ShellTab = 'home' | 'reels' | 'messages' | 'profile' | 'store' | 'wallet' | 'growth' | 'ads' | 'games';

const MEMBERS_ONLY: ReadonlySet<ShellTab> = new Set(['wallet', 'games', 'messages', 'store']);

type ProfileStackEntry = Pick<NavigationState, 'tab' | 'profileTarget' | 'openChat' | 'storeCreator'>;

const HOME: ProfileStackEntry = { tab: 'home', profileTarget: null, openChat: null, storeCreator: null };

interface NavigationState {
  tab: ShellTab;
  /** The profile that is open, or the recipient on the messages tab. Null means the user's own profile or inbox. */
  profileTarget: CreatorProfile | null;
  profileStack: ProfileStackEntry[];
  /** The reel at which the Reels tab opens. */
  initialReelId: string | null;
  /** The creator whose products the store shows. */
  storeCreator: CreatorProfile | null;
  /** The chat that is open on the messages tab. */
  openChat: ChatDialogue | null;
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
  openChat: null,
  isLightVideoOpen: false,
  isViewingStories: false,
  areNotificationsOpen: false,
});

onAccountChange(() => {
  navigation.set({ profileTarget: null, profileStack: [], openChat: null, initialReelId: null });
  redirectGuests();
});

const TABS_WITH_HEADER: ReadonlySet<ShellTab> = new Set(['home', 'store', 'wallet', 'growth', 'games']);

export const isHeaderShown = ({ tab, isViewingStories }: Pick<NavigationState, 'tab' | 'isViewingStories'>): boolean =>
  TABS_WITH_HEADER.has(tab) && !isViewingStories;

export const isBottomBarShown = ({ tab, isViewingStories, isLightVideoOpen, openChat }: NavigationState): boolean =>
  !isViewingStories && !isLightVideoOpen && !(tab === 'messages' && openChat);

/** Switches tab. A guest who opens a members-only tab gets Home and the sign-up sheet instead. */
export function openTab(tab: ShellTab): void {
  navigation.set((state) => ({ tab, profileStack: stackFor(tab, state) }));
  redirectGuests();
}

/** What lies below a tab: the places that led to it, without those visited since it was last open. Nothing lies below Home. */
function stackFor(tab: ShellTab, state: NavigationState): ProfileStackEntry[] {
  if (tab === 'home') return [];
  if (tab === state.tab) return state.profileStack;
  const places = withCurrentPlace(state);
  const last = places.findIndex((place) => place.tab === tab);
  return last < 0 ? places : places.slice(0, last);
}

const withCurrentPlace = ({ profileStack, tab, profileTarget, openChat, storeCreator }: NavigationState): ProfileStackEntry[] => [
  ...profileStack,
  { tab, profileTarget, openChat, storeCreator },
];

/** How many times `closeProfile` can be called before it has no effect. */
export const stepsToHome = (state: NavigationState): number => withCurrentPlace(state).filter(({ tab }) => tab !== 'home').length;

/** Sends guests from members-only screens to sign-up. Waits for the identity: on a slow network, members can click before it is known. */
function redirectGuests(): void {
  const { tab, areNotificationsOpen } = navigation.get();
  const isForMembers = MEMBERS_ONLY.has(tab);
  if (!identityKey() || currentUserId() || !(isForMembers || areNotificationsOpen)) return;
  navigation.set({ areNotificationsOpen: false });
  if (isForMembers) openTab('home');
  openOnboarding();
}

export function openProfile(creator: CreatorProfile): void {
  navigation.set((state) => ({ profileStack: withCurrentPlace(state), profileTarget: creator, tab: 'profile' }));
}

/** Returns to where the profile, or another tab, was opened from. */
export function closeProfile(): void {
  navigation.set(({ profileStack }) => ({ ...(profileStack.at(-1) ?? HOME), profileStack: profileStack.slice(0, -1) }));
  redirectGuests();
}

/** Clears the back stack, so that Back leads to Home. The bottom bar calls this after it has switched tab. */
export function clearProfileStack(): void {
  navigation.set({ profileStack: [] });
}

export function openOwnProfile(): void {
  openTab('profile');
  navigation.set({ profileTarget: null });
}

/** Opens the Reels tab at the given reel, or at the first one. */
export function openReels(reelId: string | null = null): void {
  navigation.set({ initialReelId: reelId });
  openTab('reels');
}

/** Opens the inbox, or the conversation with `recipient`. */
export function openMessages(recipient: CreatorProfile | null = null): void {
  openTab('messages');
  navigation.set({ profileTarget: recipient });
}

export function openCreatorStore(creator: CreatorProfile): void {
  navigation.set((state) => ({ profileStack: withCurrentPlace(state), storeCreator: creator, tab: 'store' }));
  redirectGuests();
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

export const noteOpenChat = (openChat: ChatDialogue | null): void => navigation.set({ openChat });
export const setLightVideoOpen = (isLightVideoOpen: boolean): void => navigation.set({ isLightVideoOpen });
export const setViewingStories = (isViewingStories: boolean): void => navigation.set({ isViewingStories });
