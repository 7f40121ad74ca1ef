import type { Route } from '../../router.ts';

/** Sign-in through Google and Apple. */
export const providerRoutes: Route[] = [];
