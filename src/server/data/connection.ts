import type { DatabaseBinding, Row, SqlValue } from '../bindings.ts';

/** Query helpers over the database binding. Each data module extends this class and no other. */
export class Connection {
  /** Public: route modules run their own statements on it. */
  readonly db: DatabaseBinding;

  constructor(db: DatabaseBinding) {
    this.db = db;
  }

  /** The first row, or null. */
  first<T = Row>(sql: string, ...values: (SqlValue | boolean)[]): Promise<T | null> {
    return this.db
      .prepare(sql)
      .bind(...values)
      .first<T>();
  }

  /** All rows. */
  async list<T = Row>(sql: string, ...values: (SqlValue | boolean)[]): Promise<T[]> {
    const { results } = await this.db
      .prepare(sql)
      .bind(...values)
      .all<T>();
    return results ?? [];
  }

  /** Runs a change and tells how many rows it touched. */
  async change(sql: string, ...values: (SqlValue | boolean)[]): Promise<number> {
    const { meta } = await this.db
      .prepare(sql)
      .bind(...values)
      .run();
    return meta?.changes ?? 0;
  }

  /** For what may happen once: a conditional change that must touch exactly one row. */
  async changeOne(sql: string, ...values: (SqlValue | boolean)[]): Promise<boolean> {
    return (await this.change(sql, ...values)) === 1;
  }
}

/** The text by which the database names the refusing unique key ("users.phone_number", "index 'idx_users_email'"), else null. */
export function uniqueFailure(error: unknown): string | null {
  return /UNIQUE constraint failed: (.+)/.exec(error instanceof Error ? error.message : '')?.[1] ?? null;
}
