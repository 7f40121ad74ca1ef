import type { DatabaseBinding } from './bindings.ts';

/** Tables that older databases may have with other columns. */
type Table = 'financial_transactions' | 'posts' | 'post_comments' | 'post_likes' | 'post_views';

const known = new WeakMap<DatabaseBinding, Map<string, Set<string>>>();

/** The names of a table's columns, asked once for each database. Generated columns are not among them. */
export async function tableColumns(db: DatabaseBinding, table: Table): Promise<Set<string>> {
  const tables = known.get(db) ?? new Map<string, Set<string>>();
  known.set(db, tables);
  let columns = tables.get(table);
  if (!columns) {
    const { results } = await db.prepare(`PRAGMA table_info(${table})`).all<{ name: string }>();
    columns = new Set(results.map((row) => row.name));
    if (columns.size > 0) tables.set(table, columns);
  }
  return columns;
}
