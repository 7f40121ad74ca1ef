import { defineRoutes, HttpError } from '../router.ts';
import { errorResponse } from '../utils.ts';
import { providerRoutes } from './auth/providerRoutes.ts';
import { listSessions, revokeAllSessions, revokeSession } from './auth/sessions.ts';

export const handleAuthRoutes = defineRoutes(
  '/api/auth',
  [
    ['GET', '/sessions', listSessions],
    ['POST', '/sessions/revoke-all', revokeAllSessions],
    ['DELETE', '/sessions/:id', revokeSession],
    ...providerRoutes,
  ],
  {
    trailingSlash: true,
    notFound: (request, path) => errorResponse(`Route not found: ${request.method} /api/auth${path}`, 'NOT_FOUND', 404),
    unexpected: (error) => new HttpError(500, 'INTERNAL_ERROR', (error instanceof Error && error.message) || 'Authentication failed.'),
  },
);
