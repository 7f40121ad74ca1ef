import { defineRoutes } from '../router.ts';
import { errorResponse } from '../utils.ts';

export const handleNotificationRoutes = defineRoutes('/api/notifications', [], {
  notFound: () => errorResponse('Notification route not found.', 'NOT_FOUND', 404),
});
