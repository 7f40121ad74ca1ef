import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { LocalD1Database } from './localD1.ts';

/** Searches upwards: the folder is next to the built server, or at the repository root when running from source. */
function migrationsFolder(): string {
  let folder = dirname(fileURLToPath(import.meta.url));
  while (!existsSync(join(folder, 'migrations', '0001_identity.sql'))) {
    const parent = dirname(folder);
    if (parent === folder) throw new Error('The folder "migrations" is missing.');
    folder = parent;
  }
  return join(folder, 'migrations');
}

/** Applies the pending migration files in name order, each in its own transaction. */
export function applyMigrations(database: LocalD1Database, folder = migrationsFolder()): void {
  const { engine } = database;
  engine.exec('CREATE TABLE IF NOT EXISTS schema_migrations (name TEXT PRIMARY KEY, applied_at INTEGER NOT NULL)');
  const record = engine.prepare('INSERT OR IGNORE INTO schema_migrations (name, applied_at) VALUES (?, ?)');
  for (const name of readdirSync(folder)
    .filter((file) => file.endsWith('.sql'))
    .sort()) {
    database.transaction(() => {
      // Recorded first, under the write lock, because another host may be starting on the same file.
      const isPending = record.run(name, BigInt(Date.now())).changes === 1;
      if (isPending) engine.exec(readFileSync(join(folder, name), 'utf8'));
    });
  }
}
