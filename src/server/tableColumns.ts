import type { DatabaseBinding } from './bindings.ts';

/** Tables whose columns differ in older databases. */
type Table = 'financial_transactions' | 'posts' | 'post_comments' | 'post_likes' | 'post_views';

const cache = new WeakMap<DatabaseBinding, Map<string, Set<string>>>();

/** A table's column names, without generated columns. Cached per database. */
export async function tableColumns(db: DatabaseBinding, table: Table): Promise<Set<string>> {
  const tables = cache.get(db) ?? new Map<string, Set<string>>();
  cache.set(db, tables);
  let columns = tables.get(table);
  if (!columns) {
    const { results } = await db.prepare(`PRAGMA table_info(${table})`).all<{ name: string }>();
    columns = new Set(results.map((row) => row.name));
    if (columns.size > 0) tables.set(table, columns);
  }
  return columns;
}
