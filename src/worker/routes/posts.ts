import { defineRoutes } from '../router.ts';
import { errorResponse } from '../utils.ts';
import { engagementRoutes } from './posts/engagementRoutes.ts';
import { listRoutes } from './posts/listRoutes.ts';
import { mediaRoutes } from './posts/mediaRoutes.ts';
import { publishRoutes } from './posts/publishRoutes.ts';

export const handlePostsRoutes = defineRoutes('/api/posts', [...mediaRoutes, ...listRoutes, ...publishRoutes, ...engagementRoutes], {
  notFound: (request, path) => errorResponse(`Route not found: ${request.method} /api/posts${path}`, 'NOT_FOUND', 404),
});
