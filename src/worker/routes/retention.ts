import { defineRoutes } from '../router.ts';
import { errorResponse } from '../utils.ts';

export const handleRetentionRoutes = defineRoutes('/api/retention', [], {
  notFound: (request, path) => errorResponse(`Endpoint ${request.method} /api/retention${path} not found on Kelumi API.`, 'NOT_FOUND', 404),
});
