import type { Route } from '../../router.ts';

/** What people do with one post: vote, like, comment, edit. */
export const engagementRoutes: Route[] = [];
