import { hashOAuthHandoffCode, type RegistrationIdentity } from '../../../server/data/providers.ts';
import type { NewUser } from '../../../server/data/users.ts';
import { newId } from '../../../server/ids.ts';
import { asText } from '../../../server/values.ts';
import { normalizePhoneNumber } from '../../../shared/phone.ts';
import { hashPassword } from '../../passwords.ts';
import { type Call, HttpError } from '../../router.ts';
import { issueAuthSession, resolveJwtSecret } from '../../session.ts';
import { buildLegendBioFromInterests, formatAuthUser, isEmailForm, isPlaceholderEmail, safeParseArray } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { checkLengths, type Fields, firstText, isGender, listText, readFields, requireAdult, toHandle, wantsToCreate } from './fields.ts';
import { claim, emailTaken, handleTaken, phoneTaken } from './taken.ts';
import { withInternalError } from './withInternalError.ts';

const EMAIL_TAKEN = 'Email address is already registered on Kelumi.';
const PHONE_TAKEN = 'Phone number is already registered on Kelumi.';

/** Two forms share the address: handle and password alone, or everything at once. A name tells them apart. */
export async function register(call: Call): Promise<Response> {
  const body = await readFields(call.request);
  const name = firstText(body, 'name', 'display_name', 'displayName');
  if (!name && firstText(body, 'username') && asText(body.password)) return registerNative(call, body);
  return withInternalError('Failed to process registration.', () => registerFull(call, body, name))(call);
}

function readPerson(body: Fields): { birth_date: string; gender: string } {
  const birth_date = firstText(body, 'birth_date', 'birthDate');
  requireAdult(birth_date);
  const gender = firstText(body, 'gender').toLowerCase();
  if (!isGender(gender)) throw new HttpError(422, 'GENDER_REQUIRED', 'Please select Male or Female.');
  return { birth_date, gender };
}

async function registerNative({ request, env, db }: Call, body: Fields): Promise<Response> {
  const person = readPerson(body);
  const handle = firstText(body, 'username')
    .replace(/^@/, '')
    .toLowerCase()
    .replace(/[^a-z0-9_]/g, '')
    .slice(0, 24);
  if (handle.length < 3)
    throw new HttpError(422, 'VALIDATION_FAILED', 'Username must be 3–24 characters and use only letters, numbers, or underscores.');
  const password = asText(body.password);
  if (password.length < 8 || password.length > 128) throw new HttpError(422, 'WEAK_PASSWORD', 'Password must be at least 8 characters.');
  if (asText(body.confirmPassword) !== password) throw new HttpError(422, 'PASSWORD_MISMATCH', 'Passwords do not match.');
  if (await db.findUserByUsername(handle)) throw handleTaken(handle);

  const account: NewUser = {
    ...person,
    id: newId('usr'),
    username: handle,
    display_name: handle,
    first_name: handle,
    password_hash: await hashPassword(password),
    avatar_url: '/kelumi-logo.png',
  };
  const { id } = await claim(db.createUser(account), { username: handleTaken(handle) });
  const user = await db.updateOnboardingState(id, 'mood');
  const token = await issueAuthSession(db, user, resolveJwtSecret(env), request);
  return successResponse({ token, user: formatAuthUser(user, env), onboarding: { status: 'in_progress', step: 'mood' } }, 201);
}

const registrationLost = (how: string) =>
  new HttpError(
    401,
    'INVALID_OAUTH_REGISTRATION',
    `Your registration through the sign-in provider ${how}. Please choose the provider again.`,
  );

const alreadyRegistered = ({ provider }: RegistrationIdentity) =>
  new HttpError(
    409,
    'ACCOUNT_ALREADY_REGISTERED',
    `This ${provider === 'apple' ? 'Apple' : 'Google'} account is already registered on Kelumi. Please sign in instead.`,
  );

async function registerFull({ request, env, db }: Call, body: Fields, name: string): Promise<Response> {
  const callName = firstText(body, 'callName', 'preferredName');
  const person = readPerson(body);
  if (!name) throw new HttpError(422, 'VALIDATION_FAILED', 'Your name is required to join Kelumi.');
  const handle = toHandle(firstText(body, 'username') || callName || name);
  if (handle.length < 2) throw new HttpError(422, 'VALIDATION_FAILED', 'Please choose a valid Kelumi handle.');
  if (await db.findUserByUsername(handle)) throw handleTaken(handle);

  const code = firstText(body, 'providerRegistrationCode');
  const codeHash = code && (await hashOAuthHandoffCode(code, env.HANDOFF_HASH_PREFIX));
  const waiting = codeHash ? await db.getOAuthRegistrationHandoff(codeHash) : null;
  if (code && !waiting) throw registrationLost('has expired');

  const typedEmail = firstText(body, 'email');
  const email = (waiting?.providerEmail?.trim() || (typedEmail.includes('@') ? typedEmail : '')).toLowerCase();
  if (email && (!isEmailForm(email) || isPlaceholderEmail(email, env)))
    throw new HttpError(422, 'VALIDATION_FAILED', 'Please provide a valid email address.');
  if (email && (await db.findUserByEmail(email))) throw emailTaken(EMAIL_TAKEN);
  const phone = normalizePhoneNumber(firstText(body, 'phone_number', 'phoneNumber'));
  if (phone && (await db.findUserByPhone(phone))) throw phoneTaken(PHONE_TAKEN);

  const interests = listText(body.interests);
  const creatorInterests = listText(body.creatorInterests);
  const account: NewUser = {
    ...person,
    id: newId('usr'),
    username: handle,
    email,
    phone_number: phone,
    display_name: name,
    first_name: callName,
    last_name: name.split(/\s+/).slice(1).join(' '),
    avatar_url: firstText(body, 'avatar_url', 'avatarUrl') || waiting?.avatarUrl,
    bio: asText(body.bio) || buildLegendBioFromInterests(safeParseArray(interests), safeParseArray(creatorInterests)),
    location: asText(body.location) || 'Lagos, Nigeria',
    mood: firstText(body, 'mood'),
    interests,
    future_direction: listText(body.futureDirection),
    creator_interests: creatorInterests,
    account_type: asText(body.account_type) || (wantsToCreate(body.futureDirection) ? 'creator' : 'personal'),
  };
  checkLengths(account);
  const password = asText(body.password);
  account.password_hash = password ? await hashPassword(password) : null;

  // Spent before the account exists: whatever fails from here on, the code opens nothing more.
  const identity = codeHash ? await db.consumeOAuthRegistrationHandoff(codeHash) : null;
  if (codeHash && !identity) throw registrationLost('has expired or was already completed');
  if (identity && (await db.findAuthProviderIdentity(identity.provider, identity.providerSubject))) throw alreadyRegistered(identity);
  const user = await claim(identity ? db.createUserWithIdentity(account, { ...identity, id: newId('idp') }) : db.createUser(account), {
    username: handleTaken(handle),
    email: emailTaken(EMAIL_TAKEN),
    phone: phoneTaken(PHONE_TAKEN),
    ...(identity && { user_auth_providers: alreadyRegistered(identity) }),
  });
  const token = await issueAuthSession(db, user, resolveJwtSecret(env), request);
  return successResponse({ token, user: formatAuthUser(user, env, callName) }, 201);
}
