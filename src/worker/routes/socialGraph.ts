import { defineRoutes } from '../router.ts';
import { errorResponse } from '../utils.ts';

export const handleSocialGraphRoutes = defineRoutes('/api/social', [], {
  notFound: () => errorResponse('Social graph route not found.', 'NOT_FOUND', 404),
});
