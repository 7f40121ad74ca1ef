import type { Route } from '../../router.ts';

/** Publishing. */
export const publishRoutes: Route[] = [];
