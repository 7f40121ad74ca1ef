import type { DatabaseBinding } from '../server/bindings.ts';

/** The edge build has no local database to fall back to, so a missing binding is an error. */
export function defaultLocalDb(): DatabaseBinding {
  throw new Error('The database binding DB is missing.');
}
