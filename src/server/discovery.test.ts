import { expect, test } from 'vitest';
import { createTestApp } from '../worker/testing/api.ts';
import { buildInterestScore, getPeopleYouMayLove, parseInterestValues } from './discovery.ts';

test.each([
  ['[" Music ", "", 7]', ['music', '7']],
  ['Art, music ,,', ['art', 'music']],
  ['"music"', []],
  ['7', []],
  [['Dance'], ['dance']],
  [null, []],
])('parses the interests in %j', (value, names) => {
  expect(parseInterestValues(value)).toEqual(names);
});

test('an interest that the viewer lists twice counts twice, up to five', () => {
  expect(buildInterestScore(['music', 'art', 'music'], '["Music"]')).toBe(2);
  expect(buildInterestScore(Array(9).fill('art'), 'art')).toBe(5);
});

const EXCLUSIONS = {
  blocked: 'INSERT INTO user_blocks (blocker_id, blocked_id, created_at) VALUES (?1, ?2, 1)',
  blocker: 'INSERT INTO user_blocks (blocker_id, blocked_id, created_at) VALUES (?2, ?1, 1)',
  muted: 'INSERT INTO user_mutes (muter_id, muted_id, created_at) VALUES (?1, ?2, 1)',
  muter: 'INSERT INTO user_mutes (muter_id, muted_id, created_at) VALUES (?2, ?1, 1)',
  dismissed: 'INSERT INTO recommendation_dismissals (user_id, target_user_id, created_at) VALUES (?1, ?2, 1)',
  hidden: 'UPDATE users SET is_discoverable = 0 WHERE id = ?2 AND id <> ?1',
  inactive: "UPDATE users SET status = 'suspended' WHERE id = ?2 AND id <> ?1",
};

test('scores users by interests, mutual follows, badge and followers, and omits excluded users', async () => {
  const { person, db } = createTestApp();
  const ada = await person('ada', { interests: '["Music","Art"]' });
  const follow = (from: string, to: string) =>
    db.change('INSERT INTO follows (follower_id, following_id, created_at) VALUES (?, ?, 1)', from, to);

  const star = await person('star', { interests: 'art, music', display_name: 'Star' });
  await db.change(
    `INSERT INTO kelumi_product_subscriptions (user_id, product_type, plan_id, expires_at, updated_at) VALUES (?, 'creator_tools', 'creator_pro', ?, 1)`,
    star.id,
    Date.now() + 60_000,
  );
  for (let index = 0; index < 15; index++) {
    const fan = await person(`fan${index}`);
    await follow(fan.id, star.id);
    if (index < 7) await follow(ada.id, fan.id);
  }
  for (const [name, sql] of Object.entries(EXCLUSIONS)) await db.change(sql, ada.id, (await person(name)).id);

  const people = await getPeopleYouMayLove(db.db, ada.id);
  expect(people[0]).toMatchObject({ id: star.id, mutual_count: 7, follower_count: 15, interest_match_count: 2, discovery_score: 128 });
  expect(people.slice(1).map(({ display_name }) => display_name)).toEqual([
    'fan10',
    'fan11',
    'fan12',
    'fan13',
    'fan14',
    'fan7',
    'fan8',
    'fan9',
  ]);
  expect(await getPeopleYouMayLove(db.db, ada.id, 0)).toHaveLength(1);
});
