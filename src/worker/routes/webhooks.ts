import { defineRoutes } from '../router.ts';
import { errorResponse } from '../utils.ts';

export const handleWebhooksRoutes = defineRoutes('/api/webhooks', [], {
  notFound: (request, path) => errorResponse(`Route not found: ${request.method} /api/webhooks${path}`, 'NOT_FOUND', 404),
});
