import { type BehaviorEventType, isBehaviorEventType, WEIGHTS } from '../../shared/behaviorEvents.ts';
import type { DatabaseBinding, PreparedStatement } from '../bindings.ts';
import { newId } from '../ids.ts';

const DAY = 24 * 3_600_000;
/** Older events do not count, and each new event deletes a few of them. */
const KEPT_FOR = 90 * DAY;
/** For a type that `WEIGHTS` lacks, which only an unchecked caller can pass. */
const UNKNOWN_EVENT_WEIGHT = 0.2;

export interface BehaviorEventInput {
  userId: string;
  eventType: BehaviorEventType;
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

/**
 * The writes that store the event and, if it has a category, update the user's interest in that category. Triggers update the
 * affinity for its creator.
 */
function eventStatements(db: DatabaseBinding, event: BehaviorEventInput): PreparedStatement[] {
  const type = event.eventType.trim();
  if (!event.userId || !type) return [];

  const base = isBehaviorEventType(type) ? WEIGHTS[type] : UNKNOWN_EVENT_WEIGHT;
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
    db
      .prepare(
        `DELETE FROM behavior_events WHERE rowid IN
         (SELECT rowid FROM behavior_events WHERE created_at < ? ORDER BY created_at LIMIT 10)`,
      )
      .bind(now - KEPT_FOR),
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
  return statements;
}

export async function recordBehaviorEvent(db: DatabaseBinding, event: BehaviorEventInput): Promise<void> {
  const statements = eventStatements(db, event);
  if (statements.length > 0) await db.batch(statements, { waitForDisk: false });
}

/** The user's top 100 interest scores by category, each weighted by its confidence. */
export async function getUserInterestScores(db: DatabaseBinding, userId: string): Promise<Map<string, number>> {
  const { results } = await db
    .prepare(
      `SELECT LOWER(TRIM(dimension)) AS category, SUM(score) AS total, MAX(confidence) AS confidence
       FROM user_interest_profiles WHERE user_id = ? GROUP BY LOWER(TRIM(dimension)) ORDER BY total DESC, category LIMIT 100`,
    )
    .bind(userId)
    .all<{ category: string; total: number; confidence: number }>();
  return new Map(results.map((row) => [row.category.toLowerCase(), row.total * clamp(row.confidence, 0.2, 1)]));
}

/** The viewer's affinity for their top 100 creators of the last 90 days, from -20 to 20. */
export async function getCreatorAffinities(db: DatabaseBinding, userId: string): Promise<Map<string, number>> {
  const { results } = await db
    .prepare(
      `SELECT creator_id, total FROM creator_affinities WHERE user_id = ? AND last_event_at >= ?
       ORDER BY total DESC, creator_id LIMIT 100`,
    )
    .bind(userId, Date.now() - KEPT_FOR)
    .all<{ creator_id: string; total: number }>();
  return new Map(results.map((row) => [row.creator_id, clamp(row.total, -20, 20)]));
}

/** Which of these items the viewer hid in the last 30 days. */
export async function getHiddenIds(db: DatabaseBinding, userId: string, ids: string[]): Promise<Set<string>> {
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
