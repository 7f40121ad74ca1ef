import { defineRoutes } from '../router.ts';
import { errorResponse } from '../utils.ts';

export const handlePasskeyRoutes = defineRoutes('/api/auth/passkeys', [], {
  notFound: () => errorResponse('Passkey route not found.', 'NOT_FOUND', 404),
});
