/*
 * Maps the paths under /api/auth to handlers for sessions, password reset, sign-in, profile,
 * contact details and one-time codes. The handlers live in their own modules, so this table
 * decides which method and path reach them. Several are wrapped with a message of their own for
 * unexpected failures, while the HttpErrors that they throw keep their status and code.
 */
import { defineRoutes } from '../router.ts';
import { resolveJwtSecret } from '../session.ts';
import { updateContact, updatePassword } from './auth/contact.ts';
import { sendOtp, verifyOtp } from './auth/otp.ts';
import { confirmPasswordReset, requestPasswordReset } from './auth/passwordReset.ts';
import { readOwnProfile, readPublicProfile, updateProfile } from './auth/profile.ts';
import { providerRoutes } from './auth/providerRoutes.ts';
import { register } from './auth/register.ts';
import { listSessions, revokeAllSessions, revokeSession } from './auth/sessions.ts';
import { currentUser, login, logout, saveOnboardingStep } from './auth/signIn.ts';
import { withInternalError } from './auth/withInternalError.ts';

/**
 * String paths match literally, and the named groups of the patterns carry the parameters: DELETE
 * /sessions/abc/ gives the id "abc" without its slash. The id group also accepts an empty string,
 * so revokeSession can receive one. The public profile pattern has no end anchor and takes just
 * the first segment: "/profile/ada/posts" gives the name "ada". It requires a name, which leaves a
 * bare /profile to readOwnProfile.
 */
export const handleAuthRoutes = defineRoutes(
  '/api/auth',
  [
    ['GET', '/sessions', listSessions],
    ['POST', '/sessions/revoke-all', revokeAllSessions],
    ['DELETE', /^\/sessions\/(?<id>[^/]*)\/?$/, revokeSession],
    ['POST', '/password-reset/request', requestPasswordReset],
    ['POST', '/password-reset/confirm', withInternalError('Could not reset your password.', confirmPasswordReset)],
    ['POST', '/register', withInternalError('Failed to create your Kelumi account.', register)],
    ['POST', '/login', withInternalError('Failed to process login request.', login)],
    ['GET', '/me', currentUser],
    ['PUT', '/onboarding', withInternalError('Failed to save onboarding progress.', saveOnboardingStep)],
    ['PUT|PATCH', '/profile', withInternalError('Failed to update profile.', updateProfile)],
    ['GET', '/profile', readOwnProfile],
    ['GET', /^\/profile\/+(?<name>[^/]+)/, readPublicProfile],
    ['POST|PUT', '/contact', withInternalError('Failed to update contact details.', updateContact)],
    ['PUT|POST', '/password', withInternalError('Failed to update password.', updatePassword)],
    ['POST', '/otp/send', withInternalError('Failed to send verification code.', sendOtp)],
    ['POST', '/otp/verify', withInternalError('Failed to verify code.', verifyOtp)],
    ['POST', '/logout', logout],
    ...providerRoutes,
  ],
  {
    trailingSlash: true,
    // Without a signing secret every route returns 503, even those that sign nothing.
    before: async ({ env }) => void resolveJwtSecret(env),
  },
);
