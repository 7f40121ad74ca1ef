export interface PromotionPack {
  id: string;
  stars: number;
  /** The expected results. */
  formattedRange: string;
  /** Naira, without VAT. */
  subtotal: number;
  isRecommended?: boolean;
}

const RECOMMENDED_PACK: PromotionPack = { id: 'pack_2', stars: 2, formattedRange: '3K - 5.5K', subtotal: 4357, isRecommended: true };

export const PACKS: readonly PromotionPack[] = [
  { id: 'pack_1', stars: 1, formattedRange: '543 - 996', subtotal: 790 },
  RECOMMENDED_PACK,
  { id: 'pack_3', stars: 3, formattedRange: '5.24K - 9.62K', subtotal: 7625 },
];

const PACK_LABELS = new Map([
  ['more_views', 'Video views in 12 hours'],
  ['more_followers', 'Followers in 12 hours'],
  ['profile_views', 'Profile views in 12 hours'],
]);
export const packLabel = (goal: string): string => PACK_LABELS.get(goal) ?? 'Likes and comments in 12 hours';

const REACH_LABELS = new Map([
  ['more_views', 'Estimated video views'],
  ['more_followers', 'Estimated follower reach'],
]);
export const reachLabel = (goal: string): string => REACH_LABELS.get(goal) ?? 'Estimated audience impressions';

export const MIN_DAILY_BUDGET = 500;
export const MAX_DAYS = 30;

/** What the creator pays for: a pack, or a daily budget over a number of days. */
export interface Plan {
  mode: 'pack' | 'custom';
  packId: string;
  /** Naira. */
  dailyBudget: number;
  days: number;
}

const VAT_RATE = 0.075;

export interface Price {
  subtotal: number;
  tax: number;
  total: number;
}

/** The price in naira. */
export function priceOf({ mode, packId, dailyBudget, days }: Plan): Price {
  const pack = PACKS.find(({ id }) => id === packId) ?? RECOMMENDED_PACK;
  const subtotal = mode === 'pack' ? pack.subtotal : dailyBudget * days;
  // Keep the order of the factors: in another one, floating point rounds some taxes to a different kobo.
  const tax = Math.round(subtotal * VAT_RATE * 100) / 100;
  return { subtotal, tax, total: Math.round((subtotal + tax) * 100) / 100 };
}

/** The expected reach of ₦790 a day for 30 days. Other plans are scaled from it. */
const REFERENCE = { dailyBudget: 790, days: 30, low: 70_569, high: 185_535 };

export function estimateReach({ dailyBudget, days }: Pick<Plan, 'dailyBudget' | 'days'>): { low: number; high: number } {
  const scale = (dailyBudget / REFERENCE.dailyBudget) * (days / REFERENCE.days);
  return { low: Math.round(scale * REFERENCE.low), high: Math.round(scale * REFERENCE.high) };
}

/** Reads the typed daily budget. Anything below the minimum, or not a number, becomes the minimum. */
export const parseBudget = (text: string): number => Math.max(MIN_DAILY_BUDGET, Number.parseInt(text, 10) || 0);
