import type { DatabaseBinding } from './bindings.ts';

/**
 * Runs a table creation once for each database. Callers that arrive meanwhile wait for the same run; a failed one is
 * forgotten, so that the next call tries again.
 */
export function oncePerBinding(create: (db: DatabaseBinding) => Promise<unknown>): (db: DatabaseBinding) => Promise<void> {
  const runs = new WeakMap<DatabaseBinding, Promise<unknown>>();
  return async (db) => {
    let run = runs.get(db);
    if (!run) {
      run = create(db);
      runs.set(db, run);
      run.catch(() => runs.delete(db));
    }
    await run;
  };
}
