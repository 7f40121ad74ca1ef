import type { DatabaseBinding, Row, SqlValue } from '../bindings.ts';

/** Query helpers over the database binding. Each data module extends this class and no other. */
export class Connection {
  /** Public: route modules run their own statements on it. */
  readonly db: DatabaseBinding;

  constructor(db: DatabaseBinding) {
    this.db = db;
  }

  first<T = Row>(sql: string, ...values: (SqlValue | boolean)[]): Promise<T | null> {
    return this.db
      .prepare(sql)
      .bind(...values)
      .first<T>();
  }

  async list<T = Row>(sql: string, ...values: (SqlValue | boolean)[]): Promise<T[]> {
    const { results } = await this.db
      .prepare(sql)
      .bind(...values)
      .all<T>();
    return results ?? [];
  }

  /** Runs a write and returns the number of changed rows, including those changed by triggers and cascades. */
  async change(sql: string, ...values: (SqlValue | boolean)[]): Promise<number> {
    const { meta } = await this.db
      .prepare(sql)
      .bind(...values)
      .run();
    return meta?.changes ?? 0;
  }

  /**
   * Runs a conditional write that matches at most one row, and returns whether it matched. The count can exceed 1, because it
   * includes rows changed by triggers.
   */
  async changeOne(sql: string, ...values: (SqlValue | boolean)[]): Promise<boolean> {
    return (await this.change(sql, ...values)) > 0;
  }
}

/** The unique key that an error reports as violated ("users.phone_number", "index 'idx_users_email'"), or null for any other error. */
export function uniqueFailure(error: unknown): string | null {
  return /UNIQUE constraint failed: (.+)/.exec(error instanceof Error ? error.message : '')?.[1] ?? null;
}
