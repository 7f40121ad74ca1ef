/*
 * Checks what the event route stores, and that refused events leave no row. The single report that
 * succeeds carries bad values on purpose: a foreign user id, a numeric entity id, an overlong
 * creator id and a huge duration.
 */
import { expect, test } from 'vitest';
import { createTestApp } from '../testing/api.ts';

test('records known events for the caller only, and ignores tips', async () => {
  const { api, person, db } = createTestApp();
  const ada = await person('ada');
  const report = async (body: unknown) => (await api('POST /api/retention/event', { ...ada, body })).data;
  const long = 'x'.repeat(300);

  expect((await api('POST /api/retention/event', { body: { event: 'like' } })).error?.code).toBe('UNAUTHORIZED');
  expect(
    await report({ event: 'feed_dwell', userId: 'usr_x', entityId: 7, creatorId: long, category: ' Science', durationMs: 9e9, value: 60 }),
  ).toEqual({
    recorded: true,
  });
  for (const body of [{ event: 'tip', entityId: 'x' }, { event: 'unheard_of' }, { event: ['like'] }, [], 'no JSON'])
    expect(await report(body)).toEqual({ recorded: false });

  const [event, ...others] = await db.list('SELECT * FROM behavior_events');
  expect(others).toEqual([]);
  expect(event).toMatchObject({
    user_id: ada.id,
    entity_id: '7',
    creator_id: long.slice(0, 200),
    category: 'Science',
    duration_ms: 3_600_000,
    metadata_json: null,
  });
  // The 60 in the body is ignored, because the route does not pass on a `value`.
  expect(event?.value).toBeCloseTo(0.675);
});
