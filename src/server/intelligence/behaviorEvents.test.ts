import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { WEIGHTS } from '../../shared/behaviorEvents.ts';
import { createTestApp } from '../../worker/testing/api.ts';
import { KelumiDatabase } from '../db.ts';
import { LocalD1Database } from '../localD1.ts';
import { applyMigrations } from '../migrations.ts';
import { type BehaviorEventInput, getCreatorAffinities, getUserInterestScores, recordBehaviorEvent } from './behaviorEvents.ts';

const DAY = 24 * 3_600_000;

describe('behaviour events', () => {
  let app: ReturnType<typeof createTestApp>;
  let userId: string;
  beforeEach(async () => {
    app = createTestApp();
    userId = (await app.person('ada')).id;
  });
  type AnyEvent = Omit<BehaviorEventInput, 'userId' | 'eventType'> & { eventType: string };
  const record = (event: AnyEvent) => recordBehaviorEvent(app.db.db, { userId, ...event } as BehaviorEventInput);
  const profile = () => app.db.list('SELECT dimension, score, confidence FROM user_interest_profiles');

  test.each<[AnyEvent, number, number]>([
    [{ eventType: ' like ' }, 0.9, 0],
    [{ eventType: 'reel_complete', durationMs: -5 }, 1.2, 0],
    [{ eventType: 'reel_complete', durationMs: 500 }, 1.2, 500],
    [{ eventType: 'reel_complete', durationMs: 10_000.9 }, 1.6, 10_000],
    [{ eventType: 'reel_complete', durationMs: 60_000 }, 1.8, 60_000],
    [{ eventType: 'tip', value: 100 }, 10, 0],
    [{ eventType: 'tip', value: 0.01 }, 0.25, 0],
    [{ eventType: 'constructor' }, 0.2, 0],
  ])('%j has weight %d', async (event, value, duration) => {
    await record(event);
    const [row] = await app.db.list('SELECT event_type, value, duration_ms, category FROM behavior_events');
    expect(row).toMatchObject({ event_type: event.eventType.trim(), duration_ms: duration, category: null });
    expect(row?.value).toBeCloseTo(value, 3);
    expect(await profile()).toEqual([]);
  });

  test('concurrent events all update the interest score, which decays with each event', async () => {
    await Promise.all([
      record({ eventType: 'reel_complete', category: 'Science ' }),
      record({ eventType: 'reel_complete', category: 'science' }),
    ]);
    const [row] = await profile();
    expect(row?.dimension).toBe('science');
    expect(row?.score).toBeCloseTo(2.352);
    expect(row?.confidence).toBeCloseTo(0.18624);
    expect((await getUserInterestScores(app.db.db, userId)).get('science')).toBeCloseTo(2.352 * 0.2);

    for (let times = 0; times < 60; times += 1) await record({ eventType: 'reel_hide', category: `  Long \t ${'x'.repeat(200)}` });
    const long = (await profile()).find((entry) => entry.dimension !== 'science');
    expect(long).toMatchObject({ dimension: `long ${'x'.repeat(115)}`, score: -20, confidence: 1 });
  });

  test('ignores an event without a user or a type', async () => {
    await record({ eventType: '  ' });
    await recordBehaviorEvent(app.db.db, { userId: '', eventType: 'like' });
    expect(await app.db.list('SELECT 1 FROM behavior_events')).toEqual([]);
  });

  test('affinities follow the sum of the last 90 days, and older events are deleted', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const types = ['reel_view', 'like', 'reel_skip', 'tip', 'unfollow'] as const;
    const events: { at: number; creatorId: string; value: number }[] = [];
    for (let index = 0; index < 1500; index += 1) {
      vi.advanceTimersByTime((index % 7) * 0.05 * DAY);
      // Later events concern other creators, so that early favourites disappear.
      const creatorId = `usr_${((index * index) % 120) + Math.floor(index / 10)}`;
      const eventType = types[index % types.length] ?? 'like';
      await record({ eventType, creatorId });
      events.push({ at: Date.now(), creatorId, value: WEIGHTS[eventType] });
      if (index % 100 !== 99) continue;

      const sums = new Map<string, number>();
      const recent = events.filter(({ at }) => at >= Date.now() - 90 * DAY);
      for (const event of recent) sums.set(event.creatorId, (sums.get(event.creatorId) ?? 0) + event.value);
      const top = [...sums.values()].sort((a, b) => b - a).slice(0, 100);
      const affinities = await getCreatorAffinities(app.db.db, userId);
      expect([...affinities.values()].map((value) => value.toFixed(6))).toEqual(top.map((value) => Math.min(20, value).toFixed(6)));
      for (const [creator, affinity] of affinities) expect(affinity).toBeCloseTo(Math.min(20, sums.get(creator) ?? 0));
      expect(await app.db.first('SELECT COUNT(*) AS n FROM behavior_events')).toEqual({ n: recent.length });
    }
    expect(events[0]?.at).toBeLessThan(Date.now() - 180 * DAY);
  });
});

test('an upgrade sums the events of the last 90 days and deletes the others', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-events-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  cpSync(join(import.meta.dirname, '../../../migrations'), folder, { recursive: true, filter: (path) => !path.includes('0037_') });
  const database = new LocalD1Database();
  applyMigrations(database, folder);
  const db = new KelumiDatabase(database);
  await db.createUser({ id: 'ada', username: 'ada', display_name: 'Ada' });
  for (const [index, days] of [1, 89, 91].entries())
    await db.change(
      "INSERT INTO behavior_events (id, user_id, event_type, creator_id, value, created_at) VALUES (?, 'ada', 'tip', 'obi', 4, ?)",
      `beh_${index}`,
      Date.now() - days * DAY,
    );

  applyMigrations(database);
  expect([...(await getCreatorAffinities(database, 'ada'))]).toEqual([['obi', 8]]);
  expect(await db.list('SELECT id FROM behavior_events')).toHaveLength(2);
});
