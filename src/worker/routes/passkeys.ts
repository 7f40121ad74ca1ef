import { defineRoutes, HttpError } from '../router.ts';
import { resolveJwtSecret } from '../session.ts';
import { errorResponse } from '../utils.ts';
import { deletePasskey, listPasskeys } from './passkeys/list.ts';
import { registrationOptions, verifyRegistration } from './passkeys/registration.ts';
import { signInOptions, verifySignIn } from './passkeys/signIn.ts';

export const handlePasskeyRoutes = defineRoutes(
  '/api/auth/passkeys',
  [
    ['GET', '/register/options', registrationOptions],
    ['POST', '/register/verify', verifyRegistration],
    ['GET', '/login/options', signInOptions],
    ['POST', '/login/verify', verifySignIn],
    ['GET', '/list', listPasskeys],
    ['DELETE', '/*id', deletePasskey],
  ],
  {
    before: async ({ env }) => {
      try {
        resolveJwtSecret(env);
      } catch {
        throw new HttpError(503, 'SERVER_MISCONFIGURED', 'Server authentication is not configured.');
      }
    },
    notFound: () => errorResponse('Passkey route not found.', 'NOT_FOUND', 404),
  },
);
