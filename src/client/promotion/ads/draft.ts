/*
 * Keeps all that the user picks, types and sees on the Promote screen in one store, together with
 * the functions that change it. Components read the slices they need and write plain fields with
 * set, which leaves the other fields as they are. Changes that need trimming, a duplicate check or
 * several fields at once go through the functions here, which take the draft as their first
 * argument. The coach's reply is the one change that arrives later, by a timer.
 */
import { createStore, formatTime, notify, type Store, truncate } from '#/services/lib/index.ts';
import type { QuickPromoteItem } from '#/services/state/promotion.ts';
import type { Audience } from './create/audience.ts';
import type { GoalCategory } from './create/goals.ts';
import {
  type Advertiser,
  creativeFromItem,
  creativeFromTitle,
  initialCreative,
  mergePosts,
  type PromoteCreative,
  sampleCreatives,
} from './creatives.ts';
import type { Plan } from './pricing.ts';
import { type CoachMessage, coachReply, welcomeMessage } from './tabs/coach.ts';
import type { AdvertTransaction, AdvertWallet, PromoteCampaign } from './tabs/records.ts';

export type PromoteTab = 'promote' | 'campaigns' | 'wallet' | 'coach' | 'rewards';
export type PaymentMethod = 'advert_wallet' | 'main_wallet' | 'card';
export type FundingSource = 'main_wallet' | 'card' | 'bank';

/**
 * The fields of Plan and Audience lie flat beside the others, so the whole state can be passed
 * wherever a Plan is expected, as in priceOf.
 */
interface DraftState extends Plan, Audience {
  tab: PromoteTab;
  /** The open dialog or sheet. */
  overlay: 'guide' | 'creatives' | 'preview' | 'terms' | 'deposit' | null;

  /**
   * New and promoted creatives go to the front, so the order is part of the state.
   */
  creatives: PromoteCreative[];
  /**
   * Refers to an entry of creatives by id. If no entry has it, selectedCreative falls back to the
   * first one.
   */
  creativeId: string;
  newTitle: string;
  category: string;
  goal: string;
  newInterest: string;
  payment: PaymentMethod;
  hasAgreed: boolean;

  campaigns: PromoteCampaign[];
  advertWallet: AdvertWallet;
  transactions: AdvertTransaction[];
  fundingSource: FundingSource;
  depositAmount: string;
  voucher: string;

  messages: CoachMessage[];
  question: string;
}

export type Draft = Store<DraftState>;

/** The state of one visit to the Promote screen. Nothing of it is stored. */
export function createDraft(advertiser: Advertiser, item: QuickPromoteItem | null): Draft {
  // Without an item the selection starts at 'creative_1', which therefore has to be the id of a
  // sample. With an item, its creative goes ahead of the samples and its own id is selected.
  const samples = sampleCreatives(advertiser);
  return createStore<DraftState>({
    tab: 'promote',
    overlay: null,

    creatives: item ? [initialCreative(item, advertiser), ...samples] : samples,
    creativeId: item?.id ?? 'creative_1',
    newTitle: '',
    category: 'boost_account',
    goal: 'more_likes',
    mode: 'pack',
    packId: 'pack_2',
    dailyBudget: 790,
    days: 30,
    audienceMode: 'default',
    location: 'Lagos & Abuja, Nigeria',
    age: '18-35',
    interests: ['Art & Design', 'Music', 'Creator Culture'],
    newInterest: '',
    payment: 'advert_wallet',
    hasAgreed: true,

    campaigns: [],
    advertWallet: { available: 0, locked: 0, refunds: 0, credits: 0, lifetimeSpend: 0, lifetimeRevenueEst: 0 },
    transactions: [],
    fundingSource: 'main_wallet',
    depositAmount: '5000',
    voucher: '',

    messages: [welcomeMessage(advertiser.name)],
    question: '',
  });
}

/** The samples are always in the list, so there is a first one. */
export const selectedCreative = ({ creatives, creativeId }: DraftState): PromoteCreative =>
  creatives.find(({ id }) => id === creativeId) ?? (creatives[0] as PromoteCreative);

/** Selects the item that a promote button has handed over, adding it if necessary. */
export const promoteItem = (draft: Draft, item: QuickPromoteItem): void =>
  draft.set(({ creatives }) => ({
    tab: 'promote',
    creativeId: item.id,
    creatives: creatives.some(({ id }) => id === item.id) ? creatives : [creativeFromItem(item), ...creatives],
  }));

/**
 * Leaves creativeId alone, so the selection holds as long as the merged list still has that id.
 * The updater form merges into the list as it is when the posts arrive.
 */
export const addPosts = (draft: Draft, posts: PromoteCreative[]): void =>
  draft.set(({ creatives }) => ({ creatives: mergePosts(creatives, posts) }));

const NOTICE_TITLE_LENGTH = 30;

/**
 * Stores only the id, not the creative that was passed in, so a later replacement in the list, as
 * by addPosts, shows up in the selection too.
 */
export function selectCreative(draft: Draft, { id, title }: PromoteCreative): void {
  draft.set({ creativeId: id, overlay: null });
  notify(`Creative selected: ${truncate(title, NOTICE_TITLE_LENGTH)}...`);
}

/** Adds a creative with the typed title. */
export function addCreative(draft: Draft, advertiser: Advertiser): void {
  const title = draft.get().newTitle.trim();
  if (!title) return;
  const creative = creativeFromTitle(title, advertiser);
  // List and selection change in one update, so no reader sees a selected id whose creative is not
  // in the list yet.
  draft.set(({ creatives }) => ({ creatives: [creative, ...creatives], creativeId: creative.id, newTitle: '', overlay: null }));
  notify('Creative added and selected.');
}

/**
 * A goal belongs to its category, so a new category also resets the goal to its first one. This
 * needs goals to have at least one entry.
 */
export const selectCategory = (draft: Draft, { value, goals }: GoalCategory): void => draft.set({ category: value, goal: goals[0].value });

/** Adds the typed interest. A duplicate stays in the field. */
export function addInterest(draft: Draft): void {
  // The comparison is exact after trimming: ' Music ' is a duplicate of 'Music', but 'music' is
  // not.
  const { interests, newInterest } = draft.get();
  const interest = newInterest.trim();
  if (interest && !interests.includes(interest)) draft.set({ interests: [...interests, interest], newInterest: '' });
}

/**
 * Matches by text. As addInterest lets no duplicate in, at most one entry goes.
 */
export const removeInterest = (draft: Draft, interest: string): void =>
  draft.set(({ interests }) => ({ interests: interests.filter((other) => other !== interest) }));

/**
 * The new status follows from the campaign passed in, so the stored change and the notice below
 * agree.
 */
export function toggleCampaign(draft: Draft, { id, status }: PromoteCampaign): void {
  const isPaused = status === 'Active';
  const next = isPaused ? 'Paused' : 'Active';
  draft.set(({ campaigns }) => ({
    campaigns: campaigns.map((campaign) => (campaign.id === id ? { ...campaign, status: next } : campaign)),
  }));
  notify(isPaused ? 'Campaign paused.' : 'Campaign resumed.');
}

const REPLY_DELAY_MS = 600;

/**
 * The updater form reads the list at the moment of adding, so a reply that lands 600 ms later
 * keeps the messages sent in between.
 */
function addMessage(draft: Draft, sender: CoachMessage['sender'], text: string): void {
  draft.set(({ messages }) => ({ messages: [...messages, { sender, text, timestamp: formatTime() }] }));
}

/** Sends the typed question. */
export function askCoach(draft: Draft): void {
  const question = draft.get().question.trim();
  if (!question) return;
  draft.set({ question: '' });
  addMessage(draft, 'user', question);
  // The reply is based on the captured text, because the field is already cleared and may hold the
  // next question by now. Each question has its own timer with the same delay, so replies come in
  // the order of the questions.
  setTimeout(() => addMessage(draft, 'coach', coachReply(question)), REPLY_DELAY_MS);
}
