import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { expect, onTestFinished, test } from 'vitest';
import { KelumiDatabase } from './db.ts';
import { LocalD1Database } from './localD1.ts';
import { applyMigrations } from './migrations.ts';

test('an upgrade makes a profile above the row limit readable, and keeps media that fit', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-upgrade-'));
  const path = join(folder, 'kelumi.db');
  const database = new LocalD1Database(path);
  onTestFinished(() => {
    database.close();
    rmSync(folder, { recursive: true });
  });
  applyMigrations(database);
  const db = new KelumiDatabase(database);
  for (const id of ['ada', 'obi']) await db.createUser({ id, username: id, display_name: id });

  // Earlier versions opened the file without limits.
  const earlier = new DatabaseSync(path);
  const store = earlier.prepare("UPDATE users SET banner_url = ?, audio_intro_url = '/intro.mp3' WHERE id = ?");
  store.run('x'.repeat(3_000_000), 'ada');
  store.run('x'.repeat(1_900_000), 'obi');
  earlier.exec("DELETE FROM schema_migrations WHERE name LIKE '0032%'");
  earlier.close();

  applyMigrations(database);
  expect(await db.findUserById('ada')).toMatchObject({ banner_url: null, audio_intro_url: '/intro.mp3' });
  expect((await db.findUserById('obi'))?.banner_url).toHaveLength(1_900_000);
});

test('an upgrade cleans addresses that mailers clean too, unless another account has verified the result', async () => {
  const database = new LocalD1Database();
  applyMigrations(database);
  const db = new KelumiDatabase(database);
  const stored = { ada: 'ada@ma\u00adil.test.', obi: 'obi@mail.test', twin: 'obi@mail.test.' };
  for (const [id, email] of Object.entries(stored)) await db.createUser({ id, username: id, display_name: id, email, email_verified: 1 });
  await db.change("DELETE FROM schema_migrations WHERE name LIKE '0039%'");
  applyMigrations(database);
  expect((await db.findEmailOwner('ada@mail.test'))?.id).toBe('ada');
  for (const [id, email] of Object.entries(stored)) expect((await db.findUserByIdentifier(email))?.id).toBe(id);
});
