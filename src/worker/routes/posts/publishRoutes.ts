/*
 * Sends a POST on the base path itself to `publishPost`.
 */
import type { Route } from '../../router.ts';
import { publishPost } from './publish.ts';

export const publishRoutes: Route[] = [['POST', '', publishPost]];
