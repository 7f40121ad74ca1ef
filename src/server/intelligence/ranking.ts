import type { DatabaseBinding } from '../bindings.ts';
import { parseJson } from '../values.ts';
import { clamp, getUserInterestScores } from './behaviorEvents.ts';
import { ensureBehaviorTables } from './behaviorTables.ts';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/** A post as the ranking reads it. */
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

/** What the viewer's last 90 days say for or against each creator; the hundred strongest. */
export async function getCreatorAffinities(db: DatabaseBinding, userId: string): Promise<Map<string, number>> {
  await ensureBehaviorTables(db);
  const { results } = await db
    .prepare(
      `SELECT creator_id, SUM(value) AS total FROM behavior_events
       WHERE user_id = ? AND creator_id IS NOT NULL AND created_at >= ? GROUP BY creator_id ORDER BY total DESC, creator_id LIMIT 100`,
    )
    .bind(userId, Date.now() - 90 * DAY)
    .all<{ creator_id: string; total: number }>();
  return new Map(results.map((row) => [row.creator_id, clamp(row.total, -20, 20)]));
}

export function parseCategories(item: RankableItem): Set<string> {
  const listed = parseJson<unknown>(item.categories_json, []);
  const names = [item.category_primary || [], Array.isArray(listed) ? listed : []].flat();
  return new Set(names.map((name) => String(name).toLowerCase()));
}

/** The items among these that the viewer asked not to see again. */
async function readHiddenIds(db: DatabaseBinding, userId: string, ids: string[]): Promise<Set<string>> {
  // The list of types stands exactly as in the index that serves this.
  const { results } = await db
    .prepare(
      `SELECT DISTINCT e.entity_id AS id FROM json_each(?) j CROSS JOIN behavior_events e ON e.entity_id = j.value
       WHERE e.user_id = ? AND e.event_type IN ('feed_not_interested', 'reel_hide') AND e.created_at >= ?`,
    )
    .bind(JSON.stringify(ids), userId, Date.now() - 30 * DAY)
    .all<{ id: string }>();
  return new Set(results.map((row) => row.id));
}

export function scoreItem(item: RankableItem, position: number, interests: Map<string, number>, affinities: Map<string, number>): number {
  const now = Date.now();
  const age = Math.max(0, (now - (item.created_at || now)) / HOUR);
  const [views, likes, comments, shares] = [item.views_count, item.likes_count, item.comments_count, item.shares_count].map((count) =>
    Math.max(0, count ?? 0),
  ) as [number, number, number, number];

  const interest = [...parseCategories(item)].reduce((sum, category) => sum + (interests.get(category) ?? 0), 0);
  const learned = 1.7 * interest + 1.4 * (affinities.get(item.author_id) ?? 0);
  const freshness = Math.max(0, 2.2 - age / 72);
  const quality = Math.min(2.5, Math.log10(1 + 0.25 * views + 2 * likes + 3 * comments + 4 * shares));
  const engagementRate = Math.min(2.5, ((likes + 1.5 * comments + 2.5 * shares) / Math.max(views, 25)) * 10);
  const opportunity = Math.max(0, 2.8 - 0.72 * Math.log10(1 + views));
  const breakout = Math.min(2.5, 0.8 * engagementRate + Math.max(0, 1.5 - age / 24));
  const exploration = (position % 11) * 0.0001;
  return 0.62 * learned + 0.18 * (freshness + quality) + 0.12 * opportunity + 0.07 * breakout + exploration;
}

/** Best first, but never more than two of one author in a row while another author is left. */
function spreadAuthors<Item extends RankableItem>(bestFirst: Item[]): Item[] {
  const pool = [...bestFirst];
  const order: Item[] = [];
  while (pool.length > 0) {
    const last = order.at(-1)?.author_id;
    const tired = last && order.at(-2)?.author_id === last;
    const next = tired ? pool.findIndex((item) => item.author_id !== last) : 0;
    order.push(...pool.splice(Math.max(0, next), 1));
  }
  return order;
}

/** The same items without those that the viewer hid, in the order that suits the viewer. */
export async function rankContentForUser<Item extends RankableItem>(db: DatabaseBinding, userId: string, items: Item[]): Promise<Item[]> {
  const ids = items.map((item) => item.id).filter(Boolean);
  if (!userId || ids.length === 0) return items;
  await ensureBehaviorTables(db);
  const hidden = await readHiddenIds(db, userId, ids);
  const left = items.filter((item) => !hidden.has(item.id));
  if (left.length < 2) return left;

  const [interests, affinities] = await Promise.all([getUserInterestScores(db, userId), getCreatorAffinities(db, userId)]);
  const scored = left.map((item, position) => ({ item, score: scoreItem(item, position, interests, affinities) }));
  return spreadAuthors(scored.sort((one, other) => other.score - one.score).map(({ item }) => item));
}

export const rankReelsForUser = rankContentForUser;
