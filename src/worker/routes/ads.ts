import { defineRoutes } from '../router.ts';
import { errorResponse } from '../utils.ts';

export const handleAdsRoutes = defineRoutes('/api/ads', [], {
  notFound: (request, path) => errorResponse(`Method ${request.method.toUpperCase()} on /api/ads${path} not supported`, 'NOT_FOUND', 404),
});
