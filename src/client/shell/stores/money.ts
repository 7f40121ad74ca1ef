/*
 * Holds the wallet figures, the tip flow, the support offer and the item to promote in one store.
 * An account change resets it and loads the wallet and an offer again; a tab change refreshes the
 * offer too. Spending lowers the balance at once and then reloads it from the server. A tip runs
 * from openTip through tipSucceeded to closeTip, which releases the celebration. Two latestOnly
 * guards keep answers of outdated requests out of the store.
 */
import { createStore, failureText, latestOnly } from '#/client/kit/state.ts';
import { CREATORS } from '#/client/shared/demo/creators.ts';
import { currentUserId, onAccountChange, StaleAnswer, whileCurrent } from '#/services/accountScope.ts';
import type { CreatorProfile, FeedPost, ReelItem } from '#/services/records.ts';
import { type SupportEvent, type SupportOpportunity, supportService } from '#/services/supportService.ts';
import { walletService } from '#/services/walletService.ts';
import { patchPost } from './homeFeed.ts';
import { navigation, openProfile, openTab } from './navigation.ts';
import type { OpenedPost } from './overlays.ts';
import { toWalletTransaction, type WalletTransaction } from './walletTransaction.ts';

export interface TipTarget {
  creator: CreatorProfile;
  post?: OpenedPost | null;
  /** The tip goes to the writer of this comment. */
  commentId?: string;
}

export interface Celebration {
  /** Naira. */
  amount: number;
  creatorName: string;
}

/** What the Promote screen opens with. */
export interface QuickPromoteItem {
  type: 'post' | 'reel';
  id: string;
  title: string;
  creatorName: string;
  mediaUrl: string;
  suggestedGoal?: string;
}

interface MoneyState {
  /** This and the next in naira. */
  balance: number;
  pendingBalance: number;
  transactions: WalletTransaction[];
  /**
   * Starts as true, so that the initial zero balance does not pass for a loaded one.
   */
  isLoading: boolean;
  error: string | null;
  tipTarget: TipTarget | null;
  /** Waits until the tip sheet has closed. */
  pendingCelebration: Celebration | null;
  celebration: Celebration | null;
  /** A creator whom the reader may like to support, offered on Home and Reels. */
  supportOpportunity: SupportOpportunity | null;
  quickPromoteItem: QuickPromoteItem | null;
}

export const money = createStore<MoneyState>({
  balance: 0,
  pendingBalance: 0,
  transactions: [],
  isLoading: true,
  error: null,
  tipTarget: null,
  pendingCelebration: null,
  celebration: null,
  supportOpportunity: null,
  quickPromoteItem: null,
});

const loads = latestOnly();

onAccountChange(() => {
  // Outdates a load still running for the previous account, also when nobody is signed in now and
  // no new load follows.
  loads.start();
  money.reset();
  if (currentUserId()) loadWallet();
  else money.set({ isLoading: false });
  refreshSupportOpportunity();
});

/**
 * Never rejects, so callers need not await it. The earlier figures stay in place while it runs and
 * when it fails.
 */
export async function loadWallet(): Promise<void> {
  const isLatest = loads.start();
  money.set({ isLoading: true, error: null });
  try {
    const { availableNaira, lockedKobo, recentTransactions } = await whileCurrent(walletService.getWalletMe());
    // An answer without a numeric balance is dropped and leaves the figures as they were.
    if (!isLatest() || typeof availableNaira !== 'number') return;
    // A naira is 100 kobo: 250000 locked kobo become a pending balance of 2500.
    money.set({
      balance: availableNaira,
      pendingBalance: (lockedKobo || 0) / 100,
      transactions: Array.isArray(recentTransactions) ? recentTransactions.map((row) => toWalletTransaction(row)) : [],
    });
  } catch (error) {
    if (error instanceof StaleAnswer || !isLatest()) return;
    console.warn('[KELUMI] Authoritative wallet fetch error:', error);
    money.set({ error: failureText(error, 'Could not retrieve authoritative wallet balance.') });
  } finally {
    // An outdated load leaves the flag alone, because the newer one is still loading.
    if (isLatest()) money.set({ isLoading: false });
  }
}

/** Shows money as gone that the server has taken or is about to take, and asks it for the truth. */
function spend(amount: number): void {
  // tipSucceeded comes here without checking the balance, so the result is held at zero: 500 from
  // 300 gives 0, not -200.
  money.set(({ balance }) => ({ balance: Math.max(0, balance - amount) }));
  loadWallet();
}

/** False when the wallet does not hold that much. */
export function deductWallet(amount: number): boolean {
  // An equal amount passes: 500 from a balance of 500 leaves 0.
  if (money.get().balance < amount) return false;
  spend(amount);
  return true;
}

export const openTip = (creator: CreatorProfile, post: OpenedPost | null = null, commentId?: string): void =>
  money.set({ tipTarget: { creator, post, commentId } });

/** The server has taken the tip. */
export function tipSucceeded(amount: number, creatorId: string, postId?: string | null): void {
  // Must run before closeTip, because the creator's name may have to come from the tip target and
  // the celebration has to be waiting by then.
  spend(amount);
  if (postId) patchPost(postId, ({ tippedAmount }) => ({ tippedAmount: tippedAmount + amount }));
  const demo = CREATORS[creatorId];
  // Changes the shared demo record in place. A tip of 1000 adds 900.
  if (demo) demo.totalTipped += Math.round(amount * 0.9);
  const creatorName = demo?.name ?? money.get().tipTarget?.creator.name ?? creatorId;
  money.set({ pendingCelebration: { amount, creatorName } });
}

/**
 * Closes the sheet and moves a waiting celebration into view in one update. Without one, a
 * celebration already showing stays.
 */
export const closeTip = (): void =>
  money.set(({ pendingCelebration, celebration }) => ({
    tipTarget: null,
    celebration: pendingCelebration ?? celebration,
    pendingCelebration: null,
  }));

export const endCelebration = (): void => money.set({ celebration: null });

// The store also reports other navigation changes, so only a different tab leads to a refresh.
navigation.subscribe((now, before) => {
  if (now.tab !== before.tab) refreshSupportOpportunity();
});

const SNOOZE_MS = 7 * 24 * 60 * 60 * 1000;
/**
 * Epoch milliseconds; zero means that no snooze is running.
 */
let snoozedUntil = 0;
const offers = latestOnly();

/** Looks for somebody to support, as often as Home or Reels comes into view. */
async function refreshSupportOpportunity(): Promise<void> {
  // Started before the early returns, so that leaving Home or Reels also outdates a request under
  // way. Its answer would otherwise bring the offer back on another tab.
  const isLatest = offers.start();
  const { tab } = navigation.get();
  if (!currentUserId() || (tab !== 'home' && tab !== 'reels')) {
    money.set({ supportOpportunity: null });
    return;
  }
  if (Date.now() < snoozedUntil) return;
  try {
    const [opportunity] = await whileCurrent(supportService.getOpportunities(1));
    // The snooze is checked again, because the user may have dismissed an offer while the request
    // ran.
    if (!opportunity || !isLatest() || Date.now() < snoozedUntil) return;
    money.set({ supportOpportunity: opportunity });
    report('shown', opportunity, 'Support shown event unavailable');
  } catch (error) {
    if (!(error instanceof StaleAnswer)) console.warn('[KELUMI] Support opportunities unavailable:', error);
  }
}

/**
 * Not awaited: a lost event is only logged and never holds up the user's action.
 */
function report(type: SupportEvent['type'], { creatorId, score }: SupportOpportunity, failure: string): void {
  supportService.recordEvent({ type, creatorId, score }).catch((error: unknown) => console.warn(`[KELUMI] ${failure}:`, error));
}

export function dismissSupportOpportunity(): void {
  // Read before the store is cleared, since the report needs the creator and score.
  const { supportOpportunity } = money.get();
  snoozedUntil = Date.now() + SNOOZE_MS;
  money.set({ supportOpportunity: null });
  if (supportOpportunity) report('dismissed', supportOpportunity, 'Support dismissal event unavailable');
}

export function actOnSupportOpportunity(): void {
  const { supportOpportunity } = money.get();
  if (!supportOpportunity) return;
  const { id, displayName, username, avatarUrl, isVerified } = supportOpportunity.creator;
  // The tip sheet and the profile need a full CreatorProfile, so fields not taken from the offer
  // get empty or zero values.
  const creator: CreatorProfile = {
    id,
    name: displayName || username,
    username,
    avatar: avatarUrl || '/kelumi-logo.png',
    isVerified,
    location: '',
    bio: '',
    followers: '0',
    totalTipped: 0,
  };
  report('actioned', supportOpportunity, 'Support action event unavailable');
  money.set({ supportOpportunity: null });
  // Any suggestion other than a tip leads to the profile.
  if (supportOpportunity.suggestedSupport === 'tip') openTip(creator);
  else openProfile(creator);
}

const TITLE_LENGTH = 40;

function promote(item: QuickPromoteItem): void {
  // Set before the tab opens, so that the screen finds its item on the first render.
  money.set({ quickPromoteItem: item });
  openTab('ads');
}

/**
 * The title is the first 40 characters of the caption; a missing or empty caption gives the fixed
 * title. Without media the address is an empty string.
 */
export const promotePost = ({ id, caption, creator, mediaUrls }: FeedPost, suggestedGoal?: string): void =>
  promote({
    type: 'post',
    id,
    title: caption?.slice(0, TITLE_LENGTH) || 'Visual Post Boost',
    creatorName: creator?.name || 'Kelumi Creator',
    mediaUrl: mediaUrls?.[0] ?? '',
    suggestedGoal,
  });

export const promoteReel = ({ id, caption, creator, posterUrl }: ReelItem): void =>
  promote({
    type: 'reel',
    id,
    title: caption?.slice(0, TITLE_LENGTH) || 'Video Reel Boost',
    creatorName: creator?.name || 'Kelumi Creator',
    mediaUrl: posterUrl ?? '',
  });

export const closeQuickPromote = (): void => money.set({ quickPromoteItem: null });
