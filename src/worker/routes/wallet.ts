import { defineRoutes } from '../router.ts';
import { errorResponse } from '../utils.ts';

export const handleWalletRoutes = defineRoutes('/api/wallet', [], {
  notFound: (request, path) => errorResponse(`Route not found: ${request.method} /api/wallet${path}`, 'NOT_FOUND', 404),
});
