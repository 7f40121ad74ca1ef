import type { DatabaseBinding } from '../bindings.ts';
import { parseJson } from '../values.ts';
import { clamp, getUserInterestScores } from './behaviorEvents.ts';
import { ensureBehaviorTables } from './behaviorTables.ts';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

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

/** `?1` is the viewer and `?2` the start of the period. */
const TOP_CREATORS_SQL = `SELECT creator_id, SUM(value) AS total FROM behavior_events
  WHERE user_id = ?1 AND creator_id IS NOT NULL AND created_at >= ?2 GROUP BY creator_id ORDER BY total DESC, creator_id LIMIT 100`;

/** The same rows, for the creators in the JSON list `?3` only. If none of them has events, the viewer's history is not summed at all. */
const TOP_CREATORS_AMONG_SQL = `SELECT creator_id, total FROM (${TOP_CREATORS_SQL})
  WHERE creator_id IN (SELECT value FROM json_each(?3))
  LIMIT iif(EXISTS (SELECT 1 FROM json_each(?3) j CROSS JOIN behavior_events e
    WHERE e.user_id = ?1 AND e.creator_id = j.value AND e.created_at >= ?2), 100, 0)`;

/**
 * The viewer's affinity for their top 100 creators of the last 90 days, from -20 to 20.
 * With `creatorIds`, other creators are left out.
 */
export async function getCreatorAffinities(db: DatabaseBinding, userId: string, creatorIds?: string[]): Promise<Map<string, number>> {
  await ensureBehaviorTables(db);
  const since = Date.now() - 90 * DAY;
  const statement = creatorIds
    ? db.prepare(TOP_CREATORS_AMONG_SQL).bind(userId, since, JSON.stringify(creatorIds))
    : db.prepare(TOP_CREATORS_SQL).bind(userId, since);
  const { results } = await statement.all<{ creator_id: string; total: number }>();
  return new Map(results.map((row) => [row.creator_id, clamp(row.total, -20, 20)]));
}

function parseCategories(item: RankableItem): Set<string> {
  const names = new Set<string>();
  if (item.category_primary) names.add(item.category_primary.toLowerCase());
  const listed = parseJson<unknown>(item.categories_json, []);
  if (Array.isArray(listed)) for (const name of listed) names.add(String(name).toLowerCase());
  return names;
}

/** Which of these items the viewer hid in the last 30 days. */
async function readHiddenIds(db: DatabaseBinding, userId: string, ids: string[]): Promise<Set<string>> {
  // The event types must be written exactly as in the partial index `idx_behavior_hidden`, or SQLite will not use it.
  const { results } = await db
    .prepare(
      `SELECT j.value AS id FROM json_each(?) j WHERE (SELECT 1 FROM behavior_events e
       WHERE e.entity_id = j.value AND e.user_id = ? AND e.event_type IN ('feed_not_interested', 'reel_hide') AND e.created_at >= ?)`,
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

/** Drops the items that the viewer hid and orders the rest by the viewer's interests and affinities. */
export async function rankContentForUser<Item extends RankableItem>(db: DatabaseBinding, userId: string, items: Item[]): Promise<Item[]> {
  const ids = items.map((item) => item.id).filter(Boolean);
  if (!userId || ids.length === 0) return items;
  await ensureBehaviorTables(db);
  const hidden = await readHiddenIds(db, userId, ids);
  const visible = items.filter((item) => !hidden.has(item.id));
  if (visible.length < 2) return visible;

  const authors = visible.map((item) => item.author_id);
  const [interests, affinities] = await Promise.all([getUserInterestScores(db, userId), getCreatorAffinities(db, userId, authors)]);
  const scored = visible.map((item, position) => ({ item, score: scoreItem(item, position, interests, affinities) }));
  return spreadAuthors(scored.sort((a, b) => b.score - a.score).map(({ item }) => item));
}

export const rankReelsForUser = rankContentForUser;
