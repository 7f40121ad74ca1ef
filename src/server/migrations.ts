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
  const applied = new Set(
    engine
      .prepare('SELECT name FROM schema_migrations')
      .all()
      .map((row) => row.name),
  );
  for (const name of readdirSync(folder)
    .filter((file) => file.endsWith('.sql'))
    .sort()) {
    if (applied.has(name)) continue;
    database.transaction(() => {
      engine.exec(readFileSync(join(folder, name), 'utf8'));
      engine.prepare('INSERT INTO schema_migrations (name, applied_at) VALUES (?, ?)').run(name, BigInt(Date.now()));
    });
  }
}
