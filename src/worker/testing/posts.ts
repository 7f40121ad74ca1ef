import type { SqlValue } from '../../server/bindings.ts';
import type { KelumiDatabase } from '../../server/db.ts';
import { newId } from '../../server/ids.ts';

/** Inserts a published post, one minute old, directly into the database and returns its id. */
export async function insertPost(db: KelumiDatabase, authorId: string, columns: Record<string, SqlValue> = {}): Promise<string> {
  const time = Date.now() - 60_000;
  const row = { id: newId('post'), author_id: authorId, created_at: time, updated_at: time, ...columns };
  const names = Object.keys(row);
  await db.change(`INSERT INTO posts (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')})`, ...Object.values(row));
  return String(row.id);
}
