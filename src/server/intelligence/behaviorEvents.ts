import type { DatabaseBinding } from '../bindings.ts';
import { newId } from '../ids.ts';
import { ensureBehaviorTables } from './behaviorTables.ts';

/** How much each event type raises or lowers the user's interest in its category and creator. */
export const WEIGHTS: Record<string, number> = {
  feed_view: 0.18,
  feed_dwell: 0.45,
  feed_not_interested: -2,
  reel_view: 0.15,
  reel_complete: 1.2,
  reel_replay: 1.5,
  reel_skip: -0.9,
  reel_hide: -2.5,
  profile_view: 0.45,
  follow: 2.2,
  unfollow: -2.2,
  like: 0.9,
  unlike: -0.9,
  comment_create: 1.1,
  share: 1.8,
  save: 1.4,
  tip: 2.5,
  game_play: 0.7,
};
const UNKNOWN_EVENT_WEIGHT = 0.2;

export interface BehaviorEventInput {
  userId: string;
  eventType: string;
  /** The item acted on. */
  entityId?: string | null;
  /** Events without a creator do not affect creator affinities. */
  creatorId?: string | null;
  category?: string | null;
  durationMs?: number;
  /** Multiplies the event's weight. Defaults to 1. */
  value?: number;
  metadata?: Record<string, unknown>;
}

export const clamp = (value: number, low: number, high: number): number => Math.max(low, Math.min(high, value));

const interestKey = (category: string): string => category.trim().replace(/\s+/g, ' ').toLowerCase().slice(0, 120);

/** Stores the event and, if it has a category, updates the user's interest in that category. */
export async function recordBehaviorEvent(db: DatabaseBinding, event: BehaviorEventInput): Promise<void> {
  await ensureBehaviorTables(db);
  const type = event.eventType.trim();
  if (!event.userId || !type) return;

  const base = Object.hasOwn(WEIGHTS, type) ? (WEIGHTS[type] ?? 0) : UNKNOWN_EVENT_WEIGHT;
  const duration = event.durationMs || 0;
  const durationFactor = duration ? Math.min(Math.log10(Math.max(duration, 1000)) / 3, 1.5) : 1;
  const weight = clamp(base * durationFactor * clamp(event.value ?? 1, 0.1, 60), -10, 10);
  const category = event.category?.trim() || null;
  const now = Date.now();

  const statements = [
    db
      .prepare(
        `INSERT INTO behavior_events (id, user_id, event_type, entity_id, creator_id, category, duration_ms, value, metadata_json, created_at)
         VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      )
      .bind(
        newId('beh'),
        event.userId,
        type,
        event.entityId || null,
        event.creatorId || null,
        category,
        Math.max(0, Math.trunc(duration)),
        weight,
        event.metadata ? JSON.stringify(event.metadata) : null,
        now,
      ),
  ];
  if (category)
    // Decay and addition happen in SQL, so that concurrent events do not overwrite each other.
    statements.push(
      db
        .prepare(
          `INSERT INTO user_interest_profiles (user_id, dimension, score, confidence, updated_at) VALUES (?, ?, ?, ?, ?)
           ON CONFLICT (user_id, dimension) DO UPDATE SET
             score = max(-20, min(20, score * 0.96 + excluded.score)),
             confidence = max(0, min(1, confidence * 0.94 + excluded.confidence)),
             updated_at = excluded.updated_at`,
        )
        .bind(event.userId, interestKey(category), weight, Math.min(Math.abs(weight) * 0.08, 0.15), now),
    );
  await db.batch(statements);
}

/** The user's top 100 interest scores by category, each weighted by its confidence. */
export async function getUserInterestScores(db: DatabaseBinding, userId: string): Promise<Map<string, number>> {
  await ensureBehaviorTables(db);
  const { results } = await db
    .prepare(
      `SELECT LOWER(TRIM(dimension)) AS category, SUM(score) AS total, MAX(confidence) AS confidence
       FROM user_interest_profiles WHERE user_id = ? GROUP BY LOWER(TRIM(dimension)) ORDER BY total DESC, category LIMIT 100`,
    )
    .bind(userId)
    .all<{ category: string; total: number; confidence: number }>();
  return new Map(results.map((row) => [row.category.toLowerCase(), row.total * clamp(row.confidence, 0.2, 1)]));
}
