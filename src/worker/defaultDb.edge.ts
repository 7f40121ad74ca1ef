import type { DatabaseBinding } from '../server/bindings.ts';

/** The edge platform always binds a database; a deployment that forgot it should say so. */
export function defaultLocalDb(): DatabaseBinding {
  throw new Error('The database binding DB is missing.');
}
