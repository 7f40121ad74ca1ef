import type { DatabaseBinding } from '../bindings.ts';
import { parseJson } from '../values.ts';
import { getCreatorAffinities, getHiddenIds, getUserInterestScores } from './behaviorEvents.ts';

const HOUR = 3_600_000;

/** The post columns that ranking needs. */
export interface RankableItem {
  id: string;
  author_id: string;
  created_at: number | null;
  views_count: number | null;
  likes_count: number | null;
  comments_count: number | null;
  shares_count: number | null;
  category_primary: string | null;
  categories_json: string | null;
}

function parseCategories(item: RankableItem): Set<string> {
  const names = new Set<string>();
  if (item.category_primary) names.add(item.category_primary.toLowerCase());
  const listed = parseJson<unknown>(item.categories_json, []);
  if (Array.isArray(listed)) for (const name of listed) names.add(String(name).toLowerCase());
  return names;
}

/** How much each part of a post's score counts. */
const SCORE = { learned: 0.62, appeal: 0.18, opportunity: 0.12, breakout: 0.07 };

/** How much each signal counts within its part. */
const LEARNED = { interest: 1.7, affinity: 1.4 };
const QUALITY = { views: 0.25, likes: 2, comments: 3, shares: 4 };
const ENGAGEMENT = { likes: 1, comments: 1.5, shares: 2.5 };

/** No amount of engagement counts for more. */
const ENGAGEMENT_LIMIT = 2.5;

export function scoreItem(item: RankableItem, position: number, interests: Map<string, number>, affinities: Map<string, number>): number {
  const now = Date.now();
  const age = Math.max(0, (now - (item.created_at || now)) / HOUR);
  const [views, likes, comments, shares] = [item.views_count, item.likes_count, item.comments_count, item.shares_count].map((count) =>
    Math.max(0, count ?? 0),
  ) as [number, number, number, number];

  const interest = [...parseCategories(item)].reduce((sum, category) => sum + (interests.get(category) ?? 0), 0);
  const learned = LEARNED.interest * interest + LEARNED.affinity * (affinities.get(item.author_id) ?? 0);

  const weighted = 1 + QUALITY.views * views + QUALITY.likes * likes + QUALITY.comments * comments + QUALITY.shares * shares;
  const quality = Math.min(ENGAGEMENT_LIMIT, Math.log10(weighted));
  // Reaches 0 after 6.6 days.
  const freshness = Math.max(0, 2.2 - age / 72);

  // Favours posts that few people have seen.
  const opportunity = Math.max(0, 2.8 - 0.72 * Math.log10(1 + views));

  // Favours posts that do well for their views, above all on their first day.
  const engagement = ENGAGEMENT.likes * likes + ENGAGEMENT.comments * comments + ENGAGEMENT.shares * shares;
  const engagementRate = Math.min(ENGAGEMENT_LIMIT, (engagement / Math.max(views, 25)) * 10);
  const breakout = Math.min(ENGAGEMENT_LIMIT, 0.8 * engagementRate + Math.max(0, 1.5 - age / 24));

  const exploration = (position % 11) * 0.0001;
  return (
    SCORE.learned * learned +
    SCORE.appeal * (freshness + quality) +
    SCORE.opportunity * opportunity +
    SCORE.breakout * breakout +
    exploration
  );
}

/** Keeps the order, but allows at most two consecutive items by one author while another author remains. */
function spreadAuthors<Item extends RankableItem>(bestFirst: Item[]): Item[] {
  const pool = [...bestFirst];
  const order: Item[] = [];
  while (pool.length > 0) {
    const last = order.at(-1)?.author_id;
    const hasStreak = last && order.at(-2)?.author_id === last;
    const next = hasStreak ? pool.findIndex((item) => item.author_id !== last) : 0;
    order.push(...pool.splice(Math.max(0, next), 1));
  }
  return order;
}

/**
 * Orders the "For You" lists of both Home and Reels, which share every rule and weight. All other lists are chronological. Drops the
 * items that the viewer hid.
 */
export async function rankContentForUser<Item extends RankableItem>(db: DatabaseBinding, userId: string, items: Item[]): Promise<Item[]> {
  const ids = items.map((item) => item.id).filter(Boolean);
  if (!userId || ids.length === 0) return items;
  const hidden = await getHiddenIds(db, userId, ids);
  const visible = items.filter((item) => !hidden.has(item.id));
  if (visible.length < 2) return visible;

  const [interests, affinities] = await Promise.all([getUserInterestScores(db, userId), getCreatorAffinities(db, userId)]);
  const scored = visible.map((item, position) => ({ item, score: scoreItem(item, position, interests, affinities) }));
  return spreadAuthors(scored.sort((a, b) => b.score - a.score).map(({ item }) => item));
}
