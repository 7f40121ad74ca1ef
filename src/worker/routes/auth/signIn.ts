import { asText } from '../../../server/values.ts';
import { ONBOARDING_STEPS } from '../../../shared/wire/auth.ts';
import { verifyPassword } from '../../passwords.ts';
import { type Call, HttpError } from '../../router.ts';
import { authenticateRequest, issueAuthSession, requireUser, resolveJwtSecret } from '../../session.ts';
import { formatAuthUser } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { firstText, readFields, requireAdult } from './fields.ts';

export async function login({ request, env, db }: Call): Promise<Response> {
  const body = await readFields(request);
  const identifier = firstText(body, 'identifier', 'username', 'email', 'phone');
  const password = asText(body.password);
  if (!identifier || !password)
    throw new HttpError(422, 'VALIDATION_FAILED', 'Username, email, or phone number and password are required.');

  const user = await db.findUserByIdentifier(identifier);
  const passwordHash = user?.password_hash;
  const refusal = new HttpError(401, 'INVALID_CREDENTIALS', 'Invalid credentials provided.');
  if (!(await verifyPassword(password, passwordHash, env)) || !passwordHash) throw refusal;
  const token = await issueAuthSession(db, user, resolveJwtSecret(env), request, { passwordHash, refusal });
  return successResponse({ token, user: formatAuthUser(user, env) });
}

/** Who is calling. Guests are told so and never refused. */
export async function currentUser({ request, env, db }: Call): Promise<Response> {
  const caller = await authenticateRequest(request, env, db);
  const user = caller && (await db.findUserById(caller.userId));
  return successResponse({ authenticated: !!user, user: user && formatAuthUser(user, env) });
}

export async function saveOnboardingStep(call: Call): Promise<Response> {
  const { env, db } = call;
  const { userId } = await requireUser(call, 'Authentication required.');
  const asked = firstText(await readFields(call.request), 'step');
  const step = ONBOARDING_STEPS.find((known) => known === asked);
  if (!step) throw new HttpError(422, 'VALIDATION_FAILED', 'Invalid onboarding step.');
  // Accounts made by a sign-in provider begin without a birth date.
  if (step === 'completed') requireAdult((await db.findUserById(userId))?.birth_date);
  const user = await db.updateOnboardingState(userId, step, step === 'completed');
  return successResponse({ user: formatAuthUser(user, env) });
}

/** Ends the calling session. It says so to everybody, since nobody is signed in afterwards. */
export async function logout({ request, env, db }: Call): Promise<Response> {
  const caller = await authenticateRequest(request, env, db);
  if (caller) await db.revokeAuthSession(caller.sessionId, Date.now());
  return successResponse({ success: true, message: 'Logged out successfully.' });
}
