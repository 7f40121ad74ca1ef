import { chmodSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { KelumiDatabase } from '../server/db.ts';
import { LocalD1Database } from '../server/localD1.ts';
import { applyMigrations } from '../server/migrations.ts';
import { insertPost } from '../worker/testing/posts.ts';
import { keepInSnapshot } from './snapshot.ts';

describe('the snapshot', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-snapshot-'));
  const path = join(folder, 'tables.json');
  afterAll(() => rmSync(folder, { recursive: true }));
  beforeEach(() => rmSync(path, { force: true }));

  /** A fresh process with an empty database in memory. */
  const start = () => {
    const database = new LocalD1Database();
    applyMigrations(database);
    keepInSnapshot(database, path);
    return new KelumiDatabase(database);
  };
  const stored = () => JSON.parse(readFileSync(path, 'utf8'));

  test('restores every committed change from a file that only its owner can read', async () => {
    const db = start();
    const treasury = await db.list('SELECT * FROM wallets');
    await db.createUser({ id: 'usr_ada', username: 'ada', display_name: 'Ada', email: 'ada@kelumi.test' });
    await db.change('UPDATE wallets SET balance_kobo = ? WHERE user_id = ?', 250_000, 'usr_ada');
    await insertPost(db, 'usr_ada');
    expect(statSync(path).mode & 0o777).toBe(0o600);

    chmodSync(path, 0o644);
    const next = start();
    expect(await next.findUserByEmail('ada@kelumi.test')).toMatchObject({ id: 'usr_ada', status: 'active' });
    expect(await next.list("SELECT typeof(balance_kobo) AS type, balance_kobo FROM wallets WHERE user_id = 'usr_ada'")).toEqual([
      { type: 'integer', balance_kobo: 250_000 },
    ]);
    expect(await next.list("SELECT * FROM wallets WHERE user_id <> 'usr_ada'")).toEqual(treasury);
    expect(await next.list('SELECT author_id, surface FROM posts')).toEqual([{ author_id: 'usr_ada', surface: 'home' }]);
    await next.change("UPDATE users SET bio = 'Hi' WHERE id = 'usr_ada'");
    expect([statSync(path).mode & 0o777, readdirSync(folder)]).toEqual([0o600, ['tables.json']]);
  });

  test('keeps rows, columns and tables that do not fit the schema, and writes them back', async () => {
    const user = { username: 'ada', display_name: 'Ada', created_at: 1, updated_at: 1 };
    const given = {
      users: [{ ...user, id: 'a' }, { ...user, id: 'b' }, 'nonsense'],
      creator_profiles: [{ user_id: 'nobody', category: 'Creator', updated_at: 1, minimum_tip_kobo: 10_000 }],
      old_table: [{ x: 1 }],
      empty_table: [],
      no_table: 'ignored',
    };
    writeFileSync(path, JSON.stringify(given));
    for (let round = 0; round < 2; round++) {
      const db = start();
      expect((await db.list("SELECT id FROM users WHERE username = 'ada'")).map((row) => row.id)).toEqual(['a']);
      await db.change("UPDATE users SET bio = 'Hi' WHERE id = 'a'");
      const tables = stored();
      expect(tables.users).toEqual([expect.objectContaining({ id: 'a', bio: 'Hi' }), expect.anything(), given.users[1], 'nonsense']);
      expect(tables).toMatchObject({ creator_profiles: given.creator_profiles, old_table: [{ x: 1 }], empty_table: [] });
      expect(tables).not.toHaveProperty('no_table');
    }
  });

  test.each([
    ['a truncated file', () => writeFileSync(path, '{"users": [{"password_hash": "secret')],
    ['a symbolic link', () => symlinkSync('/etc/hostname', path)],
  ])('logs an error for %s and leaves it untouched', async (_, createFile) => {
    createFile();
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const before = readFileSync(path, 'utf8');
    await start().createUser({ id: 'usr_ada', username: 'ada', display_name: 'Ada' });
    expect(readFileSync(path, 'utf8')).toBe(before);
    expect(log).toHaveBeenCalledOnce();
    expect(log.mock.calls.join()).not.toContain('secret');
    log.mockRestore();
  });
});
