import { currentUserId, identityKey, onAccountChange } from '../accountScope.ts';
import type { ChatDialogue } from '../chatDialogue.ts';
import { createStore } from '../lib/index.ts';
import type { CreatorProfile } from '../records.ts';
import { type CardPlace, rememberPlace, resetPlace, restorePlace, scrollToCard } from './feedScroll.ts';
import { openOnboarding } from './onboarding.ts';
import { clearSearchText } from './search.ts';

export type ShellTab = 'home' | 'reels' | 'messages' | 'profile' | 'store' | 'wallet' | 'growth' | 'ads' | 'games';

const MEMBERS_ONLY: ReadonlySet<ShellTab> = new Set(['wallet', 'games', 'messages', 'store']);

export type ProfileSection = 'posts' | 'sounds' | 'saved' | 'comments' | 'requotes' | 'likes' | 'about';

/** The person whom the user chose to message. */
export interface Recipient extends CreatorProfile {
  /** Set if the user opened a message from them. */
  conversationId?: string;
}

interface ReelPlace {
  id: string;
  /** The category that the user has chosen. Without it, the reel opens in its own. */
  category?: string;
}

/** What the user can go back to. */
interface Place {
  tab: ShellTab;
  /** The profile that is open. Null means the user's own. */
  profileTarget: CreatorProfile | null;
  /** The section of the profile that the user has chosen. */
  profileSection: ProfileSection | null;
  /** Whose conversation was opened from outside the inbox. Null means the inbox. */
  recipient: Recipient | null;
  /** The chat that is open on the messages tab. */
  openChat: ChatDialogue | null;
  /** The creator whose products the store shows. */
  storeCreator: CreatorProfile | null;
  areNotificationsOpen: boolean;
  /** The reel at which the Reels tab opens. */
  initialReel: ReelPlace | null;
  /** What the user saw on Home. */
  cards: CardPlace[];
  /** How far another screen was scrolled when the user left it, in pixels. */
  scrollTop: number;
}

interface NavigationState extends Place {
  /** The places below the current one, the latest last. The first is Home. */
  places: Place[];
  /** A full-screen video is open, which hides the bottom bar. */
  isLightVideoOpen: boolean;
  isViewingStories: boolean;
}

const HOME: Place = {
  tab: 'home',
  profileTarget: null,
  profileSection: null,
  recipient: null,
  openChat: null,
  storeCreator: null,
  areNotificationsOpen: false,
  initialReel: null,
  cards: [],
  scrollTop: 0,
};

export const navigation = createStore<NavigationState>({
  ...HOME,
  places: [],
  isLightVideoOpen: false,
  isViewingStories: false,
});

onAccountChange(() => {
  navigation.set(({ tab, areNotificationsOpen }) => {
    const places = tab === 'home' ? [] : [HOME];
    return { ...HOME, tab, areNotificationsOpen, places };
  });
  redirectGuests();
});

const TABS_WITH_HEADER: ReadonlySet<ShellTab> = new Set(['home', 'store', 'wallet', 'growth', 'games']);

export const isHeaderShown = ({ tab, isViewingStories }: Pick<NavigationState, 'tab' | 'isViewingStories'>): boolean =>
  TABS_WITH_HEADER.has(tab) && !isViewingStories;

export const isBottomBarShown = ({ tab, isViewingStories, isLightVideoOpen, openChat }: NavigationState): boolean =>
  !isViewingStories && !isLightVideoOpen && !(tab === 'messages' && openChat);

/** Opens a tab at its start, such as the user's own profile or the inbox. Guests get Home and the sign-up sheet instead of a members-only tab. */
export function openTab(tab: ShellTab): void {
  navigation.set((state) => ({ ...HOME, tab, places: placesBelow(tab, state) }));
  redirectGuests();
}

/** Like `openTab`, but Back leads to Home instead of the current place. */
export function openTabAfresh(tab: ShellTab): void {
  navigation.set((state) => ({ ...HOME, tab, places: tab === 'home' ? [] : [lastHome(state)] }));
  redirectGuests();
}

/** The places that led to a tab, without those visited since it was last open. Nothing lies below Home. */
function placesBelow(tab: ShellTab, state: NavigationState): Place[] {
  if (tab === 'home') return [];
  if (tab === state.tab) return state.places;
  const places = withCurrentPlace(state);
  const last = places.findIndex((place) => place.tab === tab);
  return last < 0 ? places : places.slice(0, last);
}

let findReel = (): ReelPlace | null => null;

/** Lets the Reels tab tell which reel is on screen. */
export function setReelFinder(find: typeof findReel): void {
  findReel = find;
}

function withCurrentPlace(state: NavigationState, isFromCard?: boolean): Place[] {
  const { places, isLightVideoOpen, isViewingStories, ...place } = state;
  const [cards, scrollTop] = place.tab === 'home' ? [rememberPlace(isFromCard), 0] : [[], window.scrollY];
  return [...places, { ...place, initialReel: findReel(), cards, scrollTop }];
}

const lastHome = (state: NavigationState): Place => withCurrentPlace(state).findLast(({ tab }) => tab === 'home') ?? HOME;

/** Sends guests from members-only screens to sign-up. Waits for the identity: on a slow network, members can click before it is known. */
function redirectGuests(): void {
  const { tab, areNotificationsOpen } = navigation.get();
  const isForMembers = MEMBERS_ONLY.has(tab);
  if (!identityKey() || currentUserId() || !(isForMembers || areNotificationsOpen)) return;
  navigation.set({ areNotificationsOpen: false });
  if (isForMembers) openTab('home');
  openOnboarding();
}

/** Opens a place on top of the current one, even if its tab is already below. */
function openPlace(place: Partial<Place>, isFromCard?: boolean): void {
  navigation.set((state) => ({ ...HOME, ...place, places: withCurrentPlace(state, isFromCard) }));
  redirectGuests();
}

/** Shows a post on Home. From the top of Home there is nothing to return to, unless a card there leads to the post. */
export function openHomeForPost(isFromCard = window.scrollY > 0): void {
  const { tab, areNotificationsOpen } = navigation.get();
  if (tab !== 'home' || areNotificationsOpen || isFromCard) openPlace({ tab: 'home' }, isFromCard);
}

/** Ignores the second of two taps, which can come before the screen has opened. */
function openOnce(place: Partial<Place>): void {
  const state = navigation.get();
  const isOpen = Object.entries({ areNotificationsOpen: false, ...place }).every(([key, value]) => state[key as keyof Place] === value);
  if (!isOpen) openPlace(place);
}

export const openProfile = (profileTarget: CreatorProfile): void => openOnce({ tab: 'profile', profileTarget });
export const openCreatorStore = (storeCreator: CreatorProfile): void => openOnce({ tab: 'store', storeCreator });
/** Opens the conversation with `recipient`. */
export const openMessages = (recipient: Recipient): void => openOnce({ tab: 'messages', recipient });

/** Call when a post's card moves on Home. Back then finds the earlier places by the cards around it. */
export function forgetCard(id: string): void {
  const without = (place: Place) => ({ ...place, cards: place.cards.filter(({ postId }) => postId !== id) });
  navigation.set(({ places }) => ({ places: places.map(without) }));
}

/** Returns to where the current place was opened from. */
export function goBack(): void {
  const { tab, places } = navigation.get();
  const place = places.at(-1) ?? HOME;
  navigation.set({ ...place, places: places.slice(0, -1) });
  if (place.tab === 'home') restorePlace(place.cards, tab === 'home');
  redirectGuests();
}

/** The name that profile pages use. */
export const closeProfile = goBack;

/** Opens the Reels tab at the given reel, or moves there if it is open. */
export function openReels(id: string): void {
  navigation.set((state) => {
    const places = state.tab === 'reels' ? state.places : withCurrentPlace(state);
    return { ...HOME, tab: 'reels', initialReel: { id }, places };
  });
}

/** Opens Home and scrolls to a post that is already in the feed. */
export function goToPost(postId: string): void {
  clearSearchText();
  openHomeForPost();
  resetPlace(postId);
  scrollToCard(postId, (isFound) => {
    if (!isFound) window.scrollTo({ top: 0, behavior: 'smooth' });
  });
}

export function toggleNotifications(): void {
  navigation.set(({ areNotificationsOpen }) => ({ areNotificationsOpen: !areNotificationsOpen }));
  redirectGuests();
}

export function closeNotifications(): void {
  navigation.set({ areNotificationsOpen: false });
}

export const noteProfileSection = (profileSection: ProfileSection): void => navigation.set({ profileSection });
export const noteOpenChat = (openChat: ChatDialogue | null): void => navigation.set({ openChat });
export const setLightVideoOpen = (isLightVideoOpen: boolean): void => navigation.set({ isLightVideoOpen });
export const setViewingStories = (isViewingStories: boolean): void => navigation.set({ isViewingStories });
