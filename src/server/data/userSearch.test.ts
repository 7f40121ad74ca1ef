/*
 * Tests user search against one shared database that is filled before the tests run. It holds
 * 10,501 filler users, whose display names sort first, and a few named ones that cover accents,
 * wildcards, quotes and index syntax. The tests compare whole result lists, so the order of the
 * matches counts as well.
 */
import { expect, test } from 'vitest';
import { createTestApp } from '../../worker/testing/api.ts';

const { db, person } = createTestApp();
const search = async (text: string, limit?: number) => (await db.searchUsers(text, '', limit)).map((user) => user.username);

// These sort before every name below, so a short scan in name order finds only them. There are more than a search will sort.
await db.change(
  `WITH RECURSIVE n(i) AS (VALUES (10000) UNION ALL SELECT i + 1 FROM n WHERE i < 20500)
   INSERT INTO users (id, username, display_name, created_at, updated_at) SELECT i, 'm' || (40000 - i), '0 ' || i, 1, 1 FROM n`,
);
// Display names decide the order within a group: "OLA" gives the exact handle ola, then ola_b
// (Bisi) before ola_a (Chi), and last bola, which only contains it.
for (const [username, display_name] of Object.entries({
  ola: 'Zed',
  olu_x: 'Ọlá "The King" OR Not',
  ola_b: 'Bisi',
  ola_a: 'Chi',
  bola: 'Ada Q',
  xm_k: 'Yaw',
}))
  await person(username, { display_name });

test.each([
  ['OLA', ['ola', 'ola_b', 'ola_a', 'bola']],
  ['ol', ['ola_b', 'ola_a', 'ola', 'olu_x', 'bola']],
  ['@q', ['bola']],
  ['ed', ['ola']],
  ['@Ọlá', ['ola', 'olu_x']],
  ['ỌL', ['olu_x']],
  ['_ola', ['bola']],
  ['o%x', ['olu_x']],
  ['m_k', ['xm_k']],
  ['ola_b', ['ola_b']],
  ['ola zed', []],
  ['"the king" or n', ['olu_x']],
  ['zed" OR "bisi', []],
  ['text:zed*', []],
  ['zed\0"', []],
  ['treasury', []],
])('searching for %j finds %j', async (text, usernames) => {
  expect(await search(text)).toEqual(usernames);
});

test('a text that most users match is still ordered by name', async () => {
  // The name "0 10000" sorts first and belongs to m30000, since 40000 - 10000 = 30000.
  expect(await search('@m', 2)).toEqual(['m30000', 'm29999']);
  expect(await search('m200', 2)).toEqual(['m20099', 'm20098']);
});

test('the index follows renames and status changes', async () => {
  const { id } = await person('before', { display_name: 'Old Name' });
  await db.updateUserProfile(id, { username: 'after', display_name: 'New Name' });
  expect([await search('efore'), await search('old n'), await search('new n')]).toEqual([[], [], ['after']]);
  // Suspending must take the user out of the index, and reactivating must put the user back.
  for (const [status, found] of Object.entries({ suspended: [], active: ['after'] })) {
    await db.change('UPDATE users SET status = ? WHERE id = ?', status, id);
    expect(await search('fter')).toEqual(found);
  }
});
