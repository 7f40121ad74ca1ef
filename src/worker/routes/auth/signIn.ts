import { ONBOARDING_STEPS } from '../../../shared/wire/auth.ts';
import { boundedText, readFields } from '../../fieldLimits.ts';
import { findByPassword } from '../../passwords.ts';
import { type Call, HttpError } from '../../router.ts';
import { authenticateRequest, issueAuthSession, requireUser, resolveJwtSecret } from '../../session.ts';
import { formatAuthUser } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { closeEndedSockets } from '../messages/events.ts';
import { firstText } from './fields.ts';
import { linkRegistration } from './providerHandoffs.ts';

/** With a `providerRegistrationCode`, also adds that Google or Apple identity to the account. */
export async function login(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const body = await readFields(request);
  const identifier = firstText(body, 'identifier', 'username', 'email', 'phone');
  const password = boundedText(body.password);
  if (!identifier || !password)
    throw new HttpError(422, 'VALIDATION_FAILED', 'Username, email, or phone number and password are required.');

  const user = await findByPassword(call, identifier, password, await db.findLoginUsers(identifier));
  const passwordHash = user?.password_hash;
  const error = new HttpError(401, 'INVALID_CREDENTIALS', 'Invalid credentials provided.');
  if (!passwordHash) throw error;
  const code = firstText(body, 'providerRegistrationCode');
  const account = code ? await linkRegistration(call, user, passwordHash, code) : user;
  const token = await issueAuthSession(db, account, resolveJwtSecret(env), request, { passwordHash, error });
  return successResponse({ token, user: formatAuthUser(account, call) });
}

/** Returns the caller. Guests get `authenticated: false` rather than a 401. */
export async function currentUser(call: Call): Promise<Response> {
  const caller = await authenticateRequest(call.request, call.env, call.db);
  const user = caller && (await call.db.findUserById(caller.userId));
  return successResponse({ authenticated: !!user, user: user && formatAuthUser(user, call) });
}

export async function saveOnboardingStep(call: Call): Promise<Response> {
  const { userId } = await requireUser(call, 'Authentication required.');
  const requested = firstText(await readFields(call.request), 'step');
  const step = ONBOARDING_STEPS.find((known) => known === requested);
  if (!step) throw new HttpError(422, 'VALIDATION_FAILED', 'Invalid onboarding step.');
  const user = await call.db.updateOnboardingState(userId, step, step === 'completed');
  return successResponse({ user: formatAuthUser(user, call) });
}

/** Revokes the calling session. Also succeeds without one, since the caller is signed out either way. */
export async function logout(call: Call): Promise<Response> {
  const caller = await authenticateRequest(call.request, call.env, call.db);
  if (caller) {
    await call.db.revokeAuthSession(caller.sessionId, Date.now());
    await closeEndedSockets(call, caller.userId);
  }
  return successResponse({ success: true, message: 'Logged out successfully.' });
}
