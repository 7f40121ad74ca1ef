import { closeSync, mkdirSync, openSync } from 'node:fs';
import { join } from 'node:path';
import { LocalD1Database } from '../server/localD1.ts';
import { applyMigrations } from '../server/migrations.ts';

let opened: LocalD1Database | undefined;

/** The database's file for its owner only, also in a folder that others may look into: password hashes lie in it. */
function databaseFile(folder: string): string {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const path = join(folder, 'kelumi.db');
  closeSync(openSync(path, 'a', 0o600));
  return path;
}

/** The process's own database, for requests that come without a binding: a file below `DATA_DIR`, else memory. */
export function defaultLocalDb(): LocalD1Database {
  if (!opened) {
    const folder = process.env.DATA_DIR;
    opened = new LocalD1Database(folder ? databaseFile(folder) : undefined);
    applyMigrations(opened);
  }
  return opened;
}
