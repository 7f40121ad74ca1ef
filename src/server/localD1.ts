import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
import type { DatabaseBinding, PreparedStatement, QueryResult, Row, SqlValue } from './bindings.ts';

/** The platform's database refuses more than this; what passes here runs there. */
const LIMITS = { variableNumber: 100, sqlLength: 100_000, likePatternLength: 50 };
const KEPT_STATEMENTS = 500;

/** Whole numbers must arrive as integers: the engine would store a plain JavaScript number as a real. */
function toSql(value: unknown): SQLInputValue {
  if (value === null || typeof value === 'string') return value;
  if (typeof value === 'boolean') return value ? 1n : 0n;
  if (typeof value === 'number' && Number.isFinite(value)) return Number.isSafeInteger(value) ? BigInt(value) : value;
  throw new TypeError(`A value of type ${value === undefined ? 'undefined' : typeof value} cannot be bound.`);
}

export class LocalPreparedStatement implements PreparedStatement {
  readonly sql: string;
  readonly #database: LocalD1Database;
  #values: SQLInputValue[] = [];
  #unbindable: unknown;

  constructor(database: LocalD1Database, sql: string) {
    this.#database = database;
    this.sql = sql;
  }

  bind(...values: (SqlValue | boolean)[]): this {
    this.#unbindable = undefined;
    try {
      this.#values = values.map(toSql);
    } catch (error) {
      this.#unbindable = error;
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

  /** The bound values, or the error that binding them was. */
  values(): SQLInputValue[] {
    if (this.#unbindable) throw this.#unbindable;
    return this.#values;
  }
}

/** The SQL binding on this machine: one SQLite file, or memory when no path is given. */
export class LocalD1Database implements DatabaseBinding {
  readonly engine: DatabaseSync;
  /** Called after every statement or batch that changed rows. */
  onChange: (() => void) | undefined;
  readonly #compiled = new Map<string, StatementSync>();

  constructor(path = ':memory:') {
    this.engine = new DatabaseSync(path, { limits: LIMITS, timeout: 5000, enableDoubleQuotedStringLiterals: false });
    this.engine.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON; PRAGMA temp_store = MEMORY;');
    // In KiB. The engine's own 2 MB hold no feed: reads take twice as long once there are a million posts.
    this.engine.exec('PRAGMA cache_size = -65536');
  }

  prepare(sql: string): LocalPreparedStatement {
    return new LocalPreparedStatement(this, sql);
  }

  async batch<T = Row>(statements: PreparedStatement[]): Promise<QueryResult<T>[]> {
    // No await between the statements: another request's write would join the transaction and change `changes()`.
    const results = this.transaction(() => statements.map((statement) => this.#execute<T>(statement as LocalPreparedStatement)));
    if (results.some((result) => result.meta.changes > 0)) this.onChange?.();
    return results;
  }

  async exec(sql: string): Promise<{ success: boolean }> {
    this.engine.exec(sql);
    return { success: true };
  }

  run<T>(statement: LocalPreparedStatement): QueryResult<T> {
    const result = this.#execute<T>(statement);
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

  close(): void {
    this.#compiled.clear();
    this.engine.close();
  }

  #execute<T>(statement: LocalPreparedStatement): QueryResult<T> {
    const values = statement.values();
    const compiled = this.#compile(statement.sql);
    if (compiled.columns().length === 0) {
      const { changes } = compiled.run(...values);
      return { results: [], success: true, meta: { changes: Number(changes) } };
    }
    const before = this.#totalChanges();
    const results = compiled.all(...values) as T[];
    const changes = this.#totalChanges() === before ? 0 : results.length;
    return { results, success: true, meta: { changes, rows_read: results.length } };
  }

  #totalChanges(): unknown {
    return this.#compile('SELECT total_changes() AS n').get()?.n;
  }

  #compile(sql: string): StatementSync {
    const known = this.#compiled.get(sql);
    if (known) return known;
    const compiled = this.engine.prepare(sql);
    if (this.#compiled.size >= KEPT_STATEMENTS) {
      const [oldest] = this.#compiled.keys();
      if (oldest !== undefined) this.#compiled.delete(oldest);
    }
    this.#compiled.set(sql, compiled);
    return compiled;
  }
}
