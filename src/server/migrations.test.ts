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
