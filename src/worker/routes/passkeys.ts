/*
 * Routes the passkey endpoints to their handlers. Registration, listing and deletion are member
 * routes, while the two sign-in routes are public because their caller has no session yet.
 */
import { defineMemberRoutes } from '../memberRoutes.ts';
import { HttpError } from '../router.ts';
import { resolveJwtSecret } from '../session.ts';
import { deletePasskey, listPasskeys } from './passkeys/list.ts';
import { registrationOptions, verifyRegistration } from './passkeys/registration.ts';
import { signInOptions, verifySignIn } from './passkeys/signIn.ts';

export const handlePasskeyRoutes = defineMemberRoutes(
  '/api/auth/passkeys',
  [
    ['GET', '/register/options', registrationOptions],
    // With the account's current password.
    ['POST', '/register/options', registrationOptions],
    ['POST', '/register/verify', verifyRegistration],
    ['GET', '/list', listPasskeys],
    ['DELETE', '/*id', deletePasskey],
  ],
  {
    publicRoutes: [
      ['GET', '/login/options', signInOptions],
      ['POST', '/login/verify', verifySignIn],
    ],
    signedOutMessage: 'Unauthorized',
    // A secret that cannot be resolved becomes a 503 with its own code. verifySignIn resolves the
    // same secret, but only after it has consumed the challenge and updated the counter.
    before: ({ env }) => {
      try {
        resolveJwtSecret(env);
      } catch {
        throw new HttpError(503, 'SERVER_MISCONFIGURED', 'Server authentication is not configured.');
      }
    },
    notFound: () => 'Passkey route not found.',
    publicNotFound: true,
  },
);
