import type { Route } from '../../router.ts';

/** Uploads and the media themselves. */
export const mediaRoutes: Route[] = [];
