import { defineRoutes } from '../router.ts';
import { errorResponse } from '../utils.ts';

export const handleReelsRoutes = defineRoutes('/api/reels', [], {
  notFound: (request, path) => errorResponse(`Route not found: ${request.method} /api/reels${path}`, 'NOT_FOUND', 404),
});
