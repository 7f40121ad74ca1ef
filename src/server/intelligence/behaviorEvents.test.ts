import { beforeEach, describe, expect, test } from 'vitest';
import { createTestApp } from '../../worker/testing/api.ts';
import { type BehaviorEventInput, getUserInterestScores, recordBehaviorEvent } from './behaviorEvents.ts';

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
});
