import { defineRoutes } from '../router.ts';
import { errorResponse } from '../utils.ts';

export const handleMessagesRoutes = defineRoutes('/api/messages', [], {
  notFound: () => errorResponse('Messaging endpoint not found.', 'NOT_FOUND', 404),
});

export const handleMessagesRealtimeRoute = handleMessagesRoutes;
