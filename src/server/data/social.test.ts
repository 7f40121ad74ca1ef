/*
 * Checks that the tables derived from users and follows (counts, mutual follows and the search
 * index) agree with their sources. After each change, expectDerivedTablesInSync recomputes the
 * expected content from the source tables and compares it. The three tests reach that state by
 * different routes: live writes that race each other, migrations run over existing rows, and the
 * loading of a snapshot.
 */
import { copyFileSync, mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { configureLocalD1Persistence } from '../../host/snapshot.ts';
import { createTestApp } from '../../worker/testing/api.ts';
import { KelumiDatabase } from '../db.ts';
import { LocalD1Database } from '../localD1.ts';
import { applyMigrations } from '../migrations.ts';
import { TREASURY_USER_ID } from './wallet.ts';

/** Compares everything that triggers maintain with what `users` and `follows` say. */
async function expectDerivedTablesInSync(db: KelumiDatabase) {
  const users = await db.list<{ id: string; username: string; followers: number; following: number }>(
    `SELECT id, username, (SELECT COUNT(*) FROM follows WHERE following_id = users.id) AS followers,
       (SELECT COUNT(*) FROM follows WHERE follower_id = users.id) AS following FROM users ORDER BY id`,
  );
  // Both lists are sorted by id, so a missing, extra or duplicate stats row fails the comparison.
  expect(await db.list('SELECT user_id AS id FROM user_stats ORDER BY id')).toEqual(users.map(({ id }) => ({ id })));
  for (const { id, username, followers, following } of users) {
    expect(await db.getRelationshipCounts(id)).toEqual({ followers, following });
    // Dropping the first letter ("ada" becomes "da") makes the search find the user by a substring
    // instead of a handle prefix. The treasury user is left out of search results by design, so
    // nothing is expected for it.
    const found = id === TREASURY_USER_ID ? [] : [{ id }];
    expect(await db.searchUsers(username.slice(1), '')).toMatchObject(found);
  }
  // INTERSECT keeps the pairs that exist in both directions, so ada and obi following each other
  // give two rows, one from each side.
  expect(await db.list('SELECT user_id, other_id FROM mutual_follows ORDER BY 1, 2')).toEqual(
    await db.list(
      `SELECT follower_id AS user_id, following_id AS other_id FROM follows
       INTERSECT SELECT following_id, follower_id FROM follows ORDER BY 1, 2`,
    ),
  );
}

const [ada, obi, zik] = ['ada', 'obi', 'zik'] as const;
const USERS = [ada, obi, zik].map((id) => ({ id, username: id, display_name: id, created_at: 1, updated_at: 1 }));
/**
 * ada and obi follow each other and zik follows ada, which gives ada two followers and one
 * followed user.
 */
const FOLLOWS: [string, string][] = [
  [ada, obi],
  [obi, ada],
  [zik, ada],
];

test('stored counts stay correct through concurrent follows, unfollows, blocks and a deleted user', async () => {
  const { db } = createTestApp();
  for (const user of USERS) await db.createUser(user);
  // Every follow is sent twice at once, so three of the six calls must report that they created
  // nothing.
  const results = await Promise.all([...FOLLOWS, ...FOLLOWS].map((pair) => db.followUser(...pair)));
  expect(results.filter(({ created }) => created)).toHaveLength(3);
  expect(await db.getRelationshipCounts(ada)).toEqual({ followers: 2, following: 1 });
  await expectDerivedTablesInSync(db);

  // In the second step the order of the calls does not matter: a follow that lands before the
  // block is deleted by it, and a later one is refused. Once zik is deleted too, ada has no
  // relations left.
  for (const step of [
    () => Promise.all([db.unfollowUser(obi, ada), db.unfollowUser(obi, ada)]),
    () => Promise.all([db.followUser(obi, ada), db.blockUser(ada, obi), db.followUser(obi, ada)]),
    () => db.followUser(ada, zik),
    () => db.db.exec("DELETE FROM wallets WHERE user_id = 'zik'; DELETE FROM users WHERE id = 'zik'"),
  ]) {
    await step();
    await expectDerivedTablesInSync(db);
  }
  expect(await db.getRelationshipCounts(ada)).toEqual({ followers: 0, following: 0 });
});

test('the migrations backfill the derived tables of an existing database', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-migrations-'));
  // The names are compared as strings: a file starting with "0027" sorts before "0028", while
  // "0028" followed by more characters sorts after it and is left out.
  for (const name of readdirSync('migrations').filter((file) => file < '0028')) copyFileSync(join('migrations', name), join(folder, name));
  const database = new LocalD1Database();
  applyMigrations(database, folder);
  rmSync(folder, { recursive: true });
  const db = new KelumiDatabase(database);
  for (const user of USERS) await db.createUser(user);
  for (const pair of FOLLOWS) await db.followUser(...pair);

  // The users and follows exist before the remaining migrations run, so triggers alone cannot have
  // filled the derived tables.
  applyMigrations(database);
  await expectDerivedTablesInSync(db);
});

test('a snapshot omits the derived tables, and loading one rebuilds them whatever its table order', async () => {
  const follows = FOLLOWS.map(([follower_id, following_id]) => ({ follower_id, following_id, created_at: 1 }));
  // Lists follows before users, so the loader meets follows whose users come later.
  let snapshot: object = { follows, users: USERS };
  // The first pass loads the handwritten snapshot, the second the one that the first pass saved.
  for (const bio of ['first start', 'second start']) {
    const { db, database } = createTestApp();
    configureLocalD1Persistence(database, snapshot, (tables) => {
      // The JSON round trip takes a detached copy, so later changes to the live tables cannot
      // alter it.
      snapshot = JSON.parse(JSON.stringify(tables));
    });
    await db.updateUserProfile(ada, { bio });
    expect(await db.getRelationshipCounts(ada)).toEqual({ followers: 2, following: 1 });
    await expectDerivedTablesInSync(db);
    expect(snapshot).toMatchObject({ users: expect.arrayContaining([expect.objectContaining({ id: ada, bio })]) });
    expect(Object.keys(snapshot).filter((table) => /stats|mutual|search/.test(table))).toEqual([]);
  }
});
