import { closeSync, mkdirSync, openSync } from 'node:fs';
import { join } from 'node:path';
import { LocalD1Database } from '../server/localD1.ts';
import { applyMigrations } from '../server/migrations.ts';

let opened: LocalD1Database | undefined;

/** Creates the database file readable by its owner only, even in a shared folder, because it holds password hashes. */
function databaseFile(folder: string): string {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const path = join(folder, 'kelumi.db');
  closeSync(openSync(path, 'a', 0o600));
  return path;
}

/** The database for requests without a `DB` binding: a file in `DATA_DIR`, or in memory if that is not set. */
export function defaultLocalDb(): LocalD1Database {
  if (!opened) {
    const folder = process.env.DATA_DIR;
    const path = folder && databaseFile(folder);
    try {
      const database = new LocalD1Database(path);
      applyMigrations(database);
      opened = database;
    } catch (error) {
      const reason = error instanceof Error ? error.message : error;
      throw new Error(`The database ${path || 'in memory'} cannot be opened: ${reason}`, { cause: error });
    }
  }
  return opened;
}
