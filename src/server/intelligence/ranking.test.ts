/*
 * Checks ranking at two levels: `scoreItem` alone with hand-made maps, and `rankContentForUser` on
 * a test database. The database tests insert raw events, from which hidden items and creator
 * affinities are read back. They share one user and run in order, so events of earlier tests still
 * exist in later ones.
 */
import { describe, expect, test } from 'vitest';
import { createTestApp } from '../../worker/testing/api.ts';
import { getCreatorAffinities } from './behaviorEvents.ts';
import { type RankableItem, rankContentForUser, scoreItem } from './ranking.ts';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

const item = (columns: Partial<RankableItem> & { hours?: number } = {}): RankableItem => ({
  id: 'post_1',
  author_id: 'usr_1',
  created_at: Date.now() - (columns.hours ?? 0) * HOUR,
  views_count: 0,
  likes_count: 0,
  comments_count: 0,
  shares_count: 0,
  category_primary: 'General',
  categories_json: '[]',
  ...columns,
});

// A fresh post gets 0.18 * 2.2 for freshness, 0.12 * 2.8 for having no views and 0.07 * 1.5 for
// its first day, in sum 0.837. An interest of 1 adds 0.62 * 1.7 = 1.054 only once, as category
// names are lowercased into a set. An affinity of 10 adds 0.62 * 1.4 * 10 = 8.68.
test.each<[string, RankableItem, number]>([
  ['fresh', item(), 0.837],
  ['a week old with many views', item({ hours: 168, views_count: 10_000, likes_count: 100 }), 0.4556],
  ['a day old', item({ hours: 24, views_count: 100, likes_count: 10, comments_count: 2, shares_count: 1 }), 0.9353],
  ['in a category that is listed twice', item({ category_primary: 'Science', categories_json: '["science", "Military"]' }), 0.837 + 1.054],
  ['by a creator with high affinity', item({ author_id: 'usr_favorite', categories_json: 'broken' }), 0.837 + 8.68],
])('the score of a post that is %s', (_, post, score) => {
  // Position 0 adds no exploration bonus.
  expect(scoreItem(post, 0, new Map([['science', 1]]), new Map([['usr_favorite', 10]]))).toBeCloseTo(score, 3);
});

describe('ranking for one user', async () => {
  const { db, person } = createTestApp();
  const { id: userId } = await person('ada');
  // Inserts directly, because `recordBehaviorEvent` stamps the current time and computes the value
  // itself.
  const event = (columns: { type: string; days: number; entity?: string; creator?: string; value?: number }) =>
    db.change(
      'INSERT INTO behavior_events (id, user_id, event_type, entity_id, creator_id, value, created_at) VALUES (?, ?, ?, ?, ?, ?, ?)',
      crypto.randomUUID(),
      userId,
      columns.type,
      columns.entity ?? null,
      columns.creator ?? null,
      columns.value ?? -2,
      Date.now() - columns.days * DAY,
    );
  const order = async (items: RankableItem[], reader = userId) => (await rankContentForUser(db.db, reader, items)).map(({ id }) => id);

  test('hidden posts are excluded for 30 days', async () => {
    await event({ type: 'reel_hide', days: 29, entity: 'reel_hidden' });
    await event({ type: 'feed_not_interested', days: 31, entity: 'post_hidden_long_ago' });
    const items = [item({ id: 'reel_hidden' }), item({ id: 'post_hidden_long_ago' })];
    expect(await order(items)).toEqual(['post_hidden_long_ago']);
    // Without a user ID the list comes back as given.
    expect(await order(items, '')).toEqual(['reel_hidden', 'post_hidden_long_ago']);
  });

  test('no author appears three times in a row while another author remains', async () => {
    const by = (author_id: string, ids: string[], likes_count: number) => ids.map((id) => item({ id, author_id, likes_count }));
    // The x posts differ only by the exploration bonus, which grows with the position, so x4
    // leads. After two of them, y is pulled forward.
    expect(await order([...by('usr_y', ['y'], 0), ...by('usr_x', ['x1', 'x2', 'x3', 'x4'], 9)])).toEqual(['x4', 'x3', 'y', 'x2', 'x1']);
  });

  test('affinities are the clamped sum of the last 90 days', async () => {
    for (const days of [1, 2, 89, 91]) await event({ type: 'tip', days, creator: 'usr_favorite', value: 9 });
    await event({ type: 'tip', days: 91, creator: 'usr_past', value: 9 });
    // The three events within 90 days already sum to 27, which is cut to 20.
    expect([...(await getCreatorAffinities(db.db, userId))]).toEqual([['usr_favorite', 20]]);
  });

  test('a favourite creator ranks first, unless 100 others rank higher', async () => {
    const items = [item({ id: 'liked', author_id: 'usr_liked' }), item({ id: 'other' })];
    await event({ type: 'like', days: 1, creator: 'usr_liked', value: 1 });
    expect(await order(items)).toEqual(['liked', 'other']);
    for (let index = 0; index < 100; index += 1) await event({ type: 'tip', days: 1, creator: `usr_top${index}`, value: 2 });
    // Now 101 creators exceed the total of 1 for `usr_liked`, and the query keeps 100. Without
    // that affinity, the later position wins by 0.0001.
    expect(await order(items)).toEqual(['other', 'liked']);
  });
});
