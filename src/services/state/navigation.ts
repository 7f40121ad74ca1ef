import { currentUserId, identityKey, onAccountChange } from '../accountScope.ts';
import { createStore } from '../lib/index.ts';
import type { CreatorProfile } from '../records.ts';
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
  /** Whose profile is open and whom the messages tab writes to; null means the reader's own. */
  profileTarget: CreatorProfile | null;
  profileStack: ProfileStackEntry[];
  /** The reel at which the Reels tab opens. */
  initialReelId: string | null;
  /** Whose shelf the store opens. */
  storeCreator: CreatorProfile | null;
  isChatOpen: boolean;
  /** A video fills the screen and wants the bottom bar away. */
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
  turnGuestsHome();
});

const WITH_HEADER: ReadonlySet<ShellTab> = new Set(['home', 'store', 'wallet', 'growth', 'games']);

export const isHeaderShown = ({ tab, isViewingStories }: Pick<NavigationState, 'tab' | 'isViewingStories'>): boolean =>
  WITH_HEADER.has(tab) && !isViewingStories;

export const isBottomBarShown = ({ tab, isViewingStories, isLightVideoOpen, isChatOpen }: NavigationState): boolean =>
  !isViewingStories && !isLightVideoOpen && !(tab === 'messages' && isChatOpen);

/** Shows a tab. Guests land on Home with the sign-up sheet where the tab is for members. */
export function openTab(tab: ShellTab): void {
  navigation.set({ tab });
  turnGuestsHome();
}

/** Not before it is known who is here: on a slow network members press buttons earlier than that. */
function turnGuestsHome(): void {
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

/** Back to where the profile was opened from. */
export function closeProfile(): void {
  const { profileStack } = navigation.get();
  const last = profileStack.at(-1);
  navigation.set({ profileStack: profileStack.slice(0, -1), profileTarget: last?.creator ?? null });
  openTab(last?.tab ?? 'home');
}

/** What the bottom bar's buttons begin with: there is no way back from a main tab. */
export function forgetProfiles(): void {
  navigation.set({ profileStack: [] });
}

export function openOwnProfile(): void {
  navigation.set({ profileTarget: null });
  openTab('profile');
}

/** The Reels tab, at the given reel or from its beginning. */
export function openReels(reelId: string | null = null): void {
  navigation.set({ initialReelId: reelId });
  openTab('reels');
}

/** The conversations, or the one with the given person. */
export function openMessages(recipient: CreatorProfile | null = null): void {
  navigation.set({ profileTarget: recipient });
  openTab('messages');
}

export function openCreatorStore(creator: CreatorProfile): void {
  navigation.set({ storeCreator: creator });
  openTab('store');
}

/** Home, at the card of a post that is already there. */
export function goToPost(postId: string): void {
  clearSearchText();
  openTab('home');
  setTimeout(() => {
    const card = document.getElementById(`post-card-${postId}`);
    if (card) card.scrollIntoView({ behavior: 'smooth', block: 'center' });
    else window.scrollTo({ top: 0, behavior: 'smooth' });
  }, 120);
}

export function toggleNotifications(): void {
  navigation.set(({ areNotificationsOpen }) => ({ areNotificationsOpen: !areNotificationsOpen }));
  turnGuestsHome();
}

export function closeNotifications(): void {
  navigation.set({ areNotificationsOpen: false });
}

export const setChatOpen = (isChatOpen: boolean): void => navigation.set({ isChatOpen });
export const setLightVideoOpen = (isLightVideoOpen: boolean): void => navigation.set({ isLightVideoOpen });
export const setViewingStories = (isViewingStories: boolean): void => navigation.set({ isViewingStories });
