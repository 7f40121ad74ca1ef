import { expect, test } from 'vitest';
import { createTestApp } from '../../worker/testing/api.ts';
import { badgeSql, hasActiveCreatorBadge } from './badge.ts';

const HOUR = 3_600_000;
const PAID = 'kelumi_product_subscriptions';

test.each([
  [true, PAID, {}],
  [true, PAID, { plan_id: 'creator_elite', starts_at: null }],
  [false, PAID, { is_test: 1 }],
  [false, PAID, { starts_at: Date.now() + HOUR }],
  [false, PAID, { expires_at: Date.now() - HOUR }],
  [false, PAID, { status: 'expired' }],
  [false, PAID, { product_type: 'comment_creator', plan_id: 'comment_creator_pro' }],
  [false, 'kelumi_test_entitlements', { plan_id: 'creator_pro' }],
])('the function and the SQL badge check both return %s for a row in %s with %o', async (expected, table, changes) => {
  const { db, person } = createTestApp();
  const { id } = await person('ada');
  const row = {
    user_id: id,
    product_type: 'creator_tools',
    plan_id: 'creator_badge',
    starts_at: 0,
    expires_at: Date.now() + 2 * HOUR,
    updated_at: 0,
    ...changes,
  };
  const names = Object.keys(row);
  await db.change(`INSERT INTO ${table} (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')})`, ...Object.values(row));

  expect(await hasActiveCreatorBadge(db, id)).toBe(expected);
  expect(await db.first(`SELECT ${badgeSql('u')} AS badge FROM users u WHERE u.id = ?`, id)).toEqual({ badge: Number(expected) });
});
