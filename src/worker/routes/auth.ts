import { defineRoutes, HttpError } from '../router.ts';
import { resolveJwtSecret } from '../session.ts';
import { errorResponse } from '../utils.ts';
import { updateContact, updatePassword } from './auth/contact.ts';
import { sendOtp, verifyOtp } from './auth/otp.ts';
import { confirmPasswordReset, requestPasswordReset } from './auth/passwordReset.ts';
import { readOwnProfile, readPublicProfile, updateProfile } from './auth/profile.ts';
import { providerRoutes } from './auth/providerRoutes.ts';
import { register } from './auth/register.ts';
import { listSessions, revokeAllSessions, revokeSession } from './auth/sessions.ts';
import { currentUser, login, logout, saveOnboardingStep } from './auth/signIn.ts';

/** What a failure without a text of its own is called. */
const FAILURES: Record<string, string> = {
  '/password-reset/confirm': 'Could not reset your password.',
  '/register': 'Failed to process registration.',
  '/login': 'Failed to process login request.',
  '/onboarding': 'Failed to save onboarding progress.',
  '/profile': 'Failed to update profile.',
  '/contact': 'Failed to update contact details.',
  '/password': 'Failed to update password.',
  '/otp/send': 'Failed to send verification code.',
  '/otp/verify': 'Failed to verify code.',
  '/google': 'Failed to verify google authentication.',
  '/apple': 'Failed to verify apple authentication.',
  '/oauth-registration/prepare': 'Could not prepare provider registration.',
  '/oauth-handoff/exchange': 'Failed to restore the authenticated session.',
};

export const handleAuthRoutes = defineRoutes(
  '/api/auth',
  [
    ['GET', '/sessions', listSessions],
    ['POST', '/sessions/revoke-all', revokeAllSessions],
    ['DELETE', /^\/sessions\/(?<id>[^/]*)\/?$/, revokeSession],
    ['POST', '/password-reset/request', requestPasswordReset],
    ['POST', '/password-reset/confirm', confirmPasswordReset],
    ['POST', '/register', register],
    ['POST', '/login', login],
    ['GET', '/me', currentUser],
    ['PUT', '/onboarding', saveOnboardingStep],
    ['PUT|PATCH', '/profile', updateProfile],
    ['GET', '/profile', readOwnProfile],
    ['GET', '/profile/:name', readPublicProfile],
    ['POST|PUT', '/contact', updateContact],
    ['PUT|POST', '/password', updatePassword],
    ['POST', '/otp/send', sendOtp],
    ['POST', '/otp/verify', verifyOtp],
    ['POST', '/logout', logout],
    ...providerRoutes,
  ],
  {
    trailingSlash: true,
    notFound: (request, path) => errorResponse(`Route not found: ${request.method} /api/auth${path}`, 'NOT_FOUND', 404),
    // Without a signing secret no route answers, not even those that sign nothing.
    before: async ({ env }) => void resolveJwtSecret(env),
    unexpected: (error, path) => {
      const message = (error instanceof Error && error.message) || FAILURES[path.replace(/\/$/, '')] || 'Authentication failed.';
      return new HttpError(500, 'INTERNAL_ERROR', message);
    },
  },
);
