import { randomUUID } from 'node:crypto';
import { closeSync, fsyncSync, lstatSync, openSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import type { Row, SqlValue } from '../server/bindings.ts';
import type { LocalD1Database } from '../server/localD1.ts';

export const LOCAL_D1_SNAPSHOT_PATH = '/tmp/kelumi_local_d1_v1.json';

/** Triggers rebuild these tables while the others are loaded, so a snapshot leaves them out. */
const DERIVED_TABLE = /^(?:user_stats|mutual_follows|creator_affinities|user_search(?:_\w+)?)$/;

type Tables = Record<string, unknown[]>;
type Writer = (tables: Tables) => void;

const isRecord = (value: unknown): value is Row => typeof value === 'object' && value !== null && !Array.isArray(value);
const quote = (name: string) => `"${name.replaceAll('"', '""')}"`;

/** The stored tables, or undefined if there is no file. /tmp is shared, so a link or another user's file is rejected. */
function readSnapshot(path: string): unknown {
  const found = lstatSync(path, { throwIfNoEntry: false });
  if (!found) return undefined;
  if (!found.isFile() || (process.getuid && found.uid !== process.getuid())) throw new Error('The file belongs to another user.');
  const text = readFileSync(path, 'utf8');
  try {
    return JSON.parse(text);
  } catch {
    // The parser's own message would quote the file.
    throw new Error('The file is damaged.');
  }
}

/** Replaces the file atomically. It holds password hashes, so only its owner may read it. */
function writeSnapshot(path: string, tables: Tables): void {
  const tempPath = `${path}.${randomUUID()}`;
  try {
    const file = openSync(tempPath, 'wx', 0o600);
    try {
      writeFileSync(file, JSON.stringify(tables));
      fsyncSync(file);
    } finally {
      closeSync(file);
    }
    renameSync(tempPath, path);
  } catch (error) {
    rmSync(tempPath, { force: true });
    throw error;
  }
}

function tableNames({ engine }: LocalD1Database): string[] {
  const rows = engine
    .prepare(
      "SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite%' AND name <> 'schema_migrations' ORDER BY rowid",
    )
    .all();
  return rows.map((row) => String(row.name)).filter((name) => !DERIVED_TABLE.test(name));
}

/** Fills one table, adding unknown columns. Returns the rows that violate its constraints. */
function fillTable(database: LocalD1Database, table: string, rows: unknown[]): unknown[] {
  const { engine } = database;
  const columns = engine.prepare(`PRAGMA table_xinfo(${quote(table)})`).all();
  const known = new Set(columns.map((column) => String(column.name).toLowerCase()));
  // Generated columns cannot be written.
  const computed = columns.filter((column) => column.hidden !== 0).map((column) => column.name);
  const insert = (row: unknown, orIgnore = '') => {
    if (!isRecord(row)) return false;
    const stored = Object.entries(row).filter(([name]) => !computed.includes(name));
    const names = stored.map(([name]) => name);
    if (names.length === 0) return false;
    try {
      for (const name of names.filter((one) => !known.has(one.toLowerCase()))) {
        engine.exec(`ALTER TABLE ${quote(table)} ADD COLUMN ${quote(name)}`);
        known.add(name.toLowerCase());
      }
      const sql = `INSERT ${orIgnore} INTO ${quote(table)} (${names.map(quote).join(', ')}) VALUES (${names.map(() => '?').join(', ')})`;
      database.run(database.prepare(sql).bind(...stored.map(([, value]) => value as SqlValue)));
      return true;
    } catch {
      return false;
    }
  };
  const seeded = engine.prepare(`SELECT * FROM ${quote(table)}`).all();
  engine.exec(`DELETE FROM ${quote(table)}`);
  const rejected = rows.filter((row) => !insert(row));
  // Rows seeded by migrations stay, unless the snapshot has its own version of them.
  for (const row of seeded) insert(row, 'OR IGNORE');
  return rejected;
}

/**
 * Loads stored tables into the database and passes all tables to the writer after every change. Rows and tables that do not
 * fit the schema are kept unchanged and written back.
 */
export function configureLocalD1Persistence(database: LocalD1Database, initial: unknown, writer: Writer): void {
  const { engine } = database;
  const kept = new Map<string, unknown[]>();
  if (isRecord(initial)) {
    const names = tableNames(database);
    engine.exec('PRAGMA foreign_keys = OFF');
    database.transaction(() => {
      for (const [table, rows] of Object.entries(initial)) {
        if (Array.isArray(rows)) kept.set(table, names.includes(table) ? fillTable(database, table, rows) : rows);
      }
    });
    engine.exec('PRAGMA foreign_keys = ON');
  }
  database.onChange = () => flushLocalD1Snapshot(database, kept, writer);
}

/** A failed write is only logged, because the next change writes everything again. */
function flushLocalD1Snapshot(database: LocalD1Database, kept: Map<string, unknown[]>, writer: Writer): void {
  try {
    const tables: Tables = {};
    for (const table of tableNames(database)) tables[table] = database.engine.prepare(`SELECT * FROM ${quote(table)}`).all();
    for (const [table, rows] of kept) tables[table] = [...(tables[table] ?? []), ...rows];
    writer(tables);
  } catch (error) {
    console.warn('[Kelumi Server] The snapshot could not be written:', error instanceof Error ? error.message : error);
  }
}

/** Persists an in-memory database across restarts. An unreadable snapshot is left untouched and disables persistence. */
export function keepInSnapshot(database: LocalD1Database, path = LOCAL_D1_SNAPSHOT_PATH): void {
  try {
    configureLocalD1Persistence(database, readSnapshot(path), (tables) => writeSnapshot(path, tables));
  } catch (error) {
    console.error(
      `[Kelumi Server] The snapshot ${path} cannot be used and nothing will be kept:`,
      error instanceof Error ? error.message : error,
    );
  }
}
