import { existsSync, fdatasyncSync } from 'node:fs';
import { copyFile, link, mkdir, mkdtemp, open, readdir, rename, rm } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { backup, DatabaseSync } from 'node:sqlite';

/** Database pages, of 4 KB, that are copied between two flushes. */
const PAGES_PER_STEP = 500;

/** Copies the database as it is now, while the app goes on writing. */
async function copyDatabase(path: string, target: string): Promise<void> {
  using database = new DatabaseSync(path, { timeout: 5000 });
  // The open transaction keeps the view of this moment. Without it, every write of the app would restart the copy.
  database.exec('BEGIN; SELECT COUNT(*) FROM schema_migrations');
  await using file = await open(target, 'wx');
  // In small pieces. Otherwise the app's commits would wait until the disk has written the whole copy.
  await backup(database, target, { rate: PAGES_PER_STEP, progress: () => fdatasyncSync(file.fd) });
}

function checkDatabase(path: string): void {
  using database = new DatabaseSync(path);
  const result = database.prepare('PRAGMA quick_check(1)').get()?.quick_check;
  if (result !== 'ok') throw new Error(`The copy of the database is damaged: ${result}`);
}

/** Links a file that the app never changes in place, or copies it if the target is on another disk. */
async function keepFile(path: string, target: string): Promise<void> {
  try {
    await link(path, target);
  } catch {
    await copyFile(path, target);
    await using file = await open(target, 'r+');
    await file.sync();
  }
}

function isOtherProcess(id: number): boolean {
  if (id === 0 || id === process.pid) return false;
  try {
    return process.kill(id, 0);
  } catch (error) {
    // EPERM: it runs as another user.
    return (error as NodeJS.ErrnoException).code === 'EPERM';
  }
}

/** Removes what killed backups have left. The name begins with the process id, which tells whether one is still running. */
async function removeUnfinished(parent: string): Promise<void> {
  for (const name of await readdir(parent)) {
    const [, id] = /^unfinished-(\d*)/.exec(name) ?? [];
    if (id !== undefined && !isOtherProcess(Number(id))) await rm(join(parent, name), { recursive: true, force: true });
  }
}

/** Returns the new folder. It is renamed to its date at the end, so that a dated folder is always complete. */
async function backUp(dataDir: string, parent: string): Promise<string> {
  if (!existsSync(join(dataDir, 'kelumi.db'))) throw new Error(`"${dataDir}" has no database. Set DATA_DIR to the app's data folder.`);
  await mkdir(parent, { recursive: true });
  await removeUnfinished(parent);
  const unfinished = await mkdtemp(join(parent, `unfinished-${process.pid}-`));
  const keep = (name: string) => keepFile(join(dataDir, name), join(unfinished, name));
  try {
    await copyDatabase(join(dataDir, 'kelumi.db'), join(unfinished, 'kelumi.db'));
    checkDatabase(join(unfinished, 'kelumi.db'));
    // After the database, so that no row refers to a missing file.
    await mkdir(join(unfinished, 'media/objects'), { recursive: true });
    let removed = 0;
    for (const name of await readdir(join(dataDir, 'media/objects'))) {
      await keep(join('media/objects', name)).catch((error) => {
        if (existsSync(join(dataDir, 'media/objects', name))) throw error;
        removed += 1;
      });
    }
    // The app only removes files of failed uploads, so no row refers to them.
    if (removed > 0) console.warn(`Media files that were removed meanwhile and are not in the backup: ${removed}`);
    // There is none if the app gets JWT_SECRET from its environment.
    if (existsSync(join(dataDir, 'jwt-secret'))) await keep('jwt-secret');

    const folder = join(parent, new Date().toISOString().replace(/[:.]/g, '-'));
    await rename(unfinished, folder);
    return resolve(folder);
  } catch (error) {
    await rm(unfinished, { recursive: true, force: true });
    throw error;
  }
}

// The copy holds password hashes, so only its owner may read it.
process.umask(0o077);
try {
  console.log(`The backup is in ${await backUp(process.env.DATA_DIR || 'data', process.argv[2] || 'backups')}`);
} catch (error) {
  console.error(`The backup failed: ${error instanceof Error ? error.message : error}`);
  process.exitCode = 1;
}
