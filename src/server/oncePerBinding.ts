import type { DatabaseBinding } from './bindings.ts';

/**
 * Runs a schema setup until it has succeeded once for a database. Concurrent callers each run it: on the edge platform a promise
 * never settles if the request that created it is cancelled, so requests must not share a pending one.
 */
export function oncePerBinding(create: (db: DatabaseBinding) => Promise<unknown>): (db: DatabaseBinding) => Promise<void> {
  const finished = new WeakSet<DatabaseBinding>();
  return async (db) => {
    if (finished.has(db)) return;
    try {
      await create(db);
      finished.add(db);
    } catch (error) {
      // A run that lost a race can fail, for example with "duplicate column name", although the schema is ready.
      if (!finished.has(db)) throw error;
    }
  };
}
