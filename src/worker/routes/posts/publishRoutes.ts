import type { Route } from '../../router.ts';
import { publishPost } from './publish.ts';

/** Publishing. */
export const publishRoutes: Route[] = [['POST', '', publishPost]];
