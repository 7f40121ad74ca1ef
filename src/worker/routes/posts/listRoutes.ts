import type { Route } from '../../router.ts';

/** The Home feed and the lists of a profile. */
export const listRoutes: Route[] = [];
