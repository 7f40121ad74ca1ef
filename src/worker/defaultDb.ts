import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { LocalD1Database } from '../server/localD1.ts';
import { applyMigrations } from '../server/migrations.ts';

let opened: LocalD1Database | undefined;

/** The process's own database, for requests that come without a binding: a file below `DATA_DIR`, else memory. */
export function defaultLocalDb(): LocalD1Database {
  if (!opened) {
    const folder = process.env.DATA_DIR;
    if (folder) mkdirSync(folder, { recursive: true, mode: 0o700 });
    opened = new LocalD1Database(folder ? join(folder, 'kelumi.db') : undefined);
    applyMigrations(opened);
  }
  return opened;
}
