import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { setImmediate } from 'node:timers/promises';
import { afterAll, expect, test } from 'vitest';

const FILES = 3000;
const folder = mkdtempSync(join(tmpdir(), 'kelumi-backup-'));
const running = new Set<ChildProcess>();
afterAll(() => {
  for (const backup of running) backup.kill('SIGKILL');
  rmSync(folder, { recursive: true });
});

test('a backup leaves out files that are removed meanwhile, and clears away what a killed one has left', async () => {
  const media = join(folder, 'data/media/objects');
  const backups = join(folder, 'backups');
  for (const path of [media, backups]) mkdirSync(path, { recursive: true });
  for (let number = 0; number < FILES; number++) writeFileSync(join(media, `file${number}`), '');
  using database = new DatabaseSync(join(folder, 'data/kelumi.db'));
  database.exec('CREATE TABLE schema_migrations (name TEXT)');

  const start = () => {
    const env = { PATH: process.env.PATH, DATA_DIR: join(folder, 'data') };
    const backup = spawn(process.execPath, ['scripts/backup.ts', backups], { env, stdio: 'inherit' });
    running.add(backup);
    return { backup, exit: once(backup, 'exit').finally(() => running.delete(backup)) };
  };
  /** Starts a backup and pauses it among the media. Returns the names that it has copied. */
  const startAndPause = async () => {
    const earlier = readdirSync(backups);
    const { backup, exit } = start();
    const copied = () => {
      const folder = readdirSync(backups).find((name) => !earlier.includes(name)) ?? '';
      const path = join(backups, folder, 'media/objects');
      return existsSync(path) ? readdirSync(path) : [];
    };
    while (copied().length === 0) await setImmediate();
    backup.kill('SIGSTOP');
    return { backup, exit, copied: copied() };
  };

  const killed = await startAndPause();
  killed.backup.kill('SIGKILL');
  await killed.exit;
  const slow = await startAndPause();
  const removed = readdirSync(media).findLast((name) => !slow.copied.includes(name)) ?? '';
  rmSync(join(media, removed));
  expect(await start().exit).toEqual([0, null]);
  slow.backup.kill('SIGCONT');
  expect(await slow.exit).toEqual([0, null]);

  const finished = readdirSync(backups).map((name) => readdirSync(join(backups, name, 'media/objects')).length);
  expect(finished).toEqual([FILES - 1, FILES - 1]);
});
