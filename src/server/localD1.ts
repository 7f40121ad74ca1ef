import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
import type { BatchOptions, DatabaseBinding, PreparedStatement, QueryResult, Row, SqlValue } from './bindings.ts';

/** The limits of the edge platform's database, so that SQL which passes here also runs there. */
const LIMITS = {
  variableNumber: 100,
  sqlLength: 100_000,
  likePatternLength: 50,
  compoundSelect: 5,
  exprDepth: 100,
  functionArg: 32,
  column: 100,
  length: 2_000_000,
};
const MAX_CACHED_STATEMENTS = 500;
const LOCK_TIMEOUT_MS = 5000;

/** Binds whole numbers as BigInt, because `node:sqlite` binds every JavaScript number as a REAL. */
function toSql(value: unknown): SQLInputValue {
  if (value === null || typeof value === 'string') return value;
  if (typeof value === 'boolean') return value ? 1n : 0n;
  if (typeof value === 'number' && Number.isFinite(value)) return Number.isSafeInteger(value) ? BigInt(value) : value;
  throw new TypeError(`A value of type ${value === undefined ? 'undefined' : typeof value} cannot be bound.`);
}

/**
 * Writes each `?` as `+?`, which has the same value but hides it from the query planner. Once the planner has looked at a
 * value (in LIMIT, in LIKE, in `column = ?` with ORDER BY), SQLite compiles the statement again on every run.
 */
const hideParameters = (sql: string): string =>
  sql.replace(/'[^']*'|"[^"]*"|--.*|\/\*[\s\S]*?\*\/|\?/g, (token) => (token === '?' ? '+?' : token));

const LOCKED = 5;
/** Result codes of a locked, read-only, unreadable, damaged or full database. None is the fault of the statement. */
const STORAGE_FAILURES = [LOCKED, 8, 10, 11, 13, 14, 26];

/** SQLite's result code. Its low byte is the general code. */
const resultCode = (error: unknown): number => ((error as { errcode?: number }).errcode ?? 0) & 0xff;

/** Runs a query. Responses quote error messages, so a storage failure gets one for users; the log shows the cause. */
function withReadableErrors<T>(query: () => T): T {
  try {
    return query();
  } catch (error) {
    if (!STORAGE_FAILURES.includes(resultCode(error))) throw error;
    throw new Error('Kelumi has a storage problem right now. Please try again later.', { cause: error });
  }
}

/** SQLite fails this change at once if the file is locked, as it is when two hosts start on a new one together. So this waits. */
function writeAhead(engine: DatabaseSync): void {
  const giveUpAt = Date.now() + LOCK_TIMEOUT_MS;
  for (;;) {
    try {
      engine.exec('PRAGMA journal_mode = WAL');
      return;
    } catch (error) {
      if (resultCode(error) !== LOCKED || Date.now() > giveUpAt) throw error;
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 20);
    }
  }
}

/** Runs a compiled statement and returns its rows. */
type Query = (values: SQLInputValue[]) => Row[];

/** `node:sqlite` returns rows as dictionary-mode objects. Copies of one template are faster to create and to read. */
function toQuery(statement: StatementSync): Query {
  // The columns of `*` change with the schema, so their names cannot be remembered.
  if (/(?:\b(?:SELECT|DISTINCT|RETURNING)|[.,])\s*\*/i.test(statement.sourceSQL)) return (values) => statement.all(...values) as Row[];
  const names = statement.columns().map((column) => column.name);
  const template: Row = Object.fromEntries(names.map((name) => [name, null]));
  const toRow = (cells: SqlValue[]) => {
    const row = { ...template };
    for (let index = 0; index < names.length; index++) row[names[index] as string] = cells[index] ?? null;
    return row;
  };
  statement.setReturnArrays(true);
  return (values) => (statement.all(...values) as unknown as SqlValue[][]).map(toRow);
}

export class LocalPreparedStatement implements PreparedStatement {
  readonly sql: string;
  readonly #database: LocalD1Database;
  #values: SQLInputValue[] = [];
  #bindError: unknown;

  constructor(database: LocalD1Database, sql: string) {
    this.#database = database;
    this.sql = sql;
  }

  bind(...values: (SqlValue | boolean)[]): this {
    this.#bindError = undefined;
    try {
      this.#values = values.map(toSql);
    } catch (error) {
      this.#bindError = error;
    }
    return this;
  }

  async first<T = Row>(): Promise<T | null> {
    return this.#database.run<T>(this).results[0] ?? null;
  }

  async all<T = Row>(): Promise<QueryResult<T>> {
    return this.#database.run<T>(this);
  }

  async run<T = Row>(): Promise<QueryResult<T>> {
    return this.#database.run<T>(this);
  }

  /** Returns the bound values, or throws the error that `bind` deferred. */
  values(): SQLInputValue[] {
    if (this.#bindError) throw this.#bindError;
    return this.#values;
  }
}

/** The host's database binding: one SQLite file, or in memory when no path is given. */
export class LocalD1Database implements DatabaseBinding {
  readonly engine: DatabaseSync;
  /** Called after every statement or batch that changed rows. */
  onChange: (() => void) | undefined;
  readonly #compiled = new Map<string, Query>();

  constructor(path = ':memory:') {
    this.engine = new DatabaseSync(path, { limits: LIMITS, timeout: LOCK_TIMEOUT_MS, enableDoubleQuotedStringLiterals: false });
    writeAhead(this.engine);
    this.engine.exec('PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON; PRAGMA temp_store = MEMORY;');
    // 64 MiB. With the default 2 MB, feed reads take twice as long at a million posts.
    this.engine.exec('PRAGMA cache_size = -65536');
  }

  prepare(sql: string): LocalPreparedStatement {
    return new LocalPreparedStatement(this, sql);
  }

  async batch<T = Row>(statements: PreparedStatement[], { waitForDisk = true }: BatchOptions = {}): Promise<QueryResult<T>[]> {
    // No await between the statements: another request's write would join the transaction and change `changes()`.
    const run = () => this.transaction(() => statements.map((statement) => this.#execute<T>(statement as LocalPreparedStatement)));
    const results = withReadableErrors(waitForDisk ? run : () => this.#withoutSync(run));
    if (results.some((result) => result.meta.changes > 0)) this.onChange?.();
    return results;
  }

  async exec(sql: string): Promise<{ success: boolean }> {
    this.engine.exec(sql);
    return { success: true };
  }

  run<T>(statement: LocalPreparedStatement): QueryResult<T> {
    const result = withReadableErrors(() => this.#execute<T>(statement));
    if (result.meta.changes > 0) this.onChange?.();
    return result;
  }

  transaction<T>(work: () => T): T {
    this.engine.exec('BEGIN IMMEDIATE');
    try {
      const result = work();
      this.engine.exec('COMMIT');
      return result;
    } catch (error) {
      if (this.engine.isTransaction) this.engine.exec('ROLLBACK');
      throw error;
    }
  }

  /** Commits without waiting for the disk. The next ordinary commit syncs these writes too, because it syncs the whole log. */
  #withoutSync<T>(work: () => T): T {
    const level = this.engine.prepare('PRAGMA synchronous').get()?.synchronous;
    this.engine.exec('PRAGMA synchronous = NORMAL');
    try {
      return work();
    } finally {
      this.engine.exec(`PRAGMA synchronous = ${level}`);
    }
  }

  close(): void {
    this.#compiled.clear();
    this.engine.close();
  }

  #execute<T>(statement: LocalPreparedStatement): QueryResult<T> {
    const values = statement.values();
    const query = this.#compile(statement.sql);
    // Like the platform, counts rows changed by triggers and cascades too. SQL's own `changes()` does not.
    const before = statement.sql.startsWith('SELECT') ? null : this.#totalChanges();
    const results = query(values) as T[];
    const changes = before === null ? 0 : this.#totalChanges() - before;
    return { results, success: true, meta: { changes, rows_read: results.length } };
  }

  #totalChanges(): number {
    return Number(this.#compile('SELECT total_changes() AS n')([])[0]?.n);
  }

  #compile(sql: string): Query {
    const cached = this.#compiled.get(sql);
    if (cached) return cached;
    const compiled = toQuery(this.engine.prepare(hideParameters(sql)));
    if (this.#compiled.size >= MAX_CACHED_STATEMENTS) {
      const [oldest] = this.#compiled.keys();
      if (oldest !== undefined) this.#compiled.delete(oldest);
    }
    this.#compiled.set(sql, compiled);
    return compiled;
  }
}
