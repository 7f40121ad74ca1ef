/*
 * Handles registration: it picks one of two forms from the fields present, validates the input,
 * creates the account and answers 201 with a session token. Both paths look up taken values first
 * to give an early, specific error, then rely on the database at insertion, where claim turns a
 * conflict into the matching error. The full path can also take a code for an identity a provider
 * has confirmed; it reads that code early and consumes it only after validation.
 */
import { hashOAuthHandoffCode } from '../../../server/data/providers.ts';
import type { NewUser } from '../../../server/data/users.ts';
import { newId } from '../../../server/ids.ts';
import { asText, type Fields } from '../../../server/values.ts';
import { cleanHandle, handleFromName } from '../../../shared/handle.ts';
import { LOGO_URL } from '../../../shared/logo.ts';
import { normalizePhoneNumber } from '../../../shared/phone.ts';
import { PROFILE_FIELDS } from '../../../shared/profileFields.ts';
import { boundedText, readFields } from '../../fieldLimits.ts';
import { checkHandle, checkName } from '../../names.ts';
import { hashPassword } from '../../passwords.ts';
import { findFreeHandle } from '../../providerAuth/handles.ts';
import { type Call, HttpError } from '../../router.ts';
import { issueAuthSession, resolveJwtSecret } from '../../session.ts';
import { buildLegendBioFromInterests, formatAuthUser, readEmail, safeParseArray } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { checkLengths, firstText, isGender, listText, requireAdult, wantsToCreate } from './fields.ts';
import { alreadyRegistered, claim, emailTaken, handleTaken, phoneTaken, registrationExpired, requireFreeEmail } from './taken.ts';
import { withInternalError } from './withInternalError.ts';

const EMAIL_TAKEN = 'Email address is already registered on Kelumi.';
const PHONE_TAKEN = 'Phone number is already registered on Kelumi.';

/** Two forms share this route: the short one (handle and password) and the full one, which is recognised by its name field. */
export async function register(call: Call): Promise<Response> {
  const body = await readFields(call.request);
  const name = firstText(body, 'name', 'display_name', 'displayName');
  // A body with neither a name nor a password goes to the full form, which then reports the
  // missing name.
  if (!name && firstText(body, 'username') && boundedText(body.password)) return registerNative(call, body);
  // The wrapper returns a handler, which is called at once with the same call.
  return withInternalError('Failed to process registration.', () => registerFull(call, body, name))(call);
}

function readDemographics(body: Fields): { birth_date: string; gender: string } {
  const birth_date = firstText(body, 'birth_date', 'birthDate');
  // Age is checked before gender, so a body that fails both reports the age.
  requireAdult(birth_date);
  const gender = firstText(body, 'gender').toLowerCase();
  if (!isGender(gender)) throw new HttpError(422, 'GENDER_REQUIRED', 'Please select Male or Female.');
  return { birth_date, gender };
}

async function registerNative(call: Call, body: Fields): Promise<Response> {
  const { request, env, db } = call;
  const demographics = readDemographics(body);
  const tooShort = 'Username must be 3–24 characters and use only letters, numbers, or underscores.';
  const handle = checkHandle(cleanHandle(firstText(body, 'username')), 3, tooShort);
  const password = boundedText(body.password);
  if (password.length < 8 || password.length > 128) throw new HttpError(422, 'WEAK_PASSWORD', 'Password must be at least 8 characters.');
  if (boundedText(body.confirmPassword) !== password) throw new HttpError(422, 'PASSWORD_MISMATCH', 'Passwords do not match.');
  // Answers before the costly password hashing. It cannot settle a race, since two requests may
  // both find the handle free.
  if (await db.findUserByUsername(handle)) throw handleTaken(handle);

  // The short form asks for no name, so the handle fills in as display name and first name.
  const account: NewUser = {
    ...demographics,
    id: newId('usr'),
    username: handle,
    display_name: handle,
    first_name: handle,
    password_hash: await hashPassword(password, env),
    avatar_url: LOGO_URL,
  };
  // If a parallel request has taken the handle since the lookup, the insertion fails and is
  // reported as the same handle error.
  const { id } = await claim(db.createUser(account), { username: handleTaken(handle) });
  // The updated record replaces the created one, so the session and the reply already reflect the
  // mood step.
  const user = await db.updateOnboardingState(id, 'mood');
  const token = await issueAuthSession(db, user, resolveJwtSecret(env), request);
  return successResponse({ token, user: formatAuthUser(user, call), onboarding: { status: 'in_progress', step: 'mood' } }, 201);
}

async function registerFull(call: Call, body: Fields, name: string): Promise<Response> {
  const { request, env, db } = call;
  const callName = firstText(body, 'callName', 'preferredName');
  const demographics = readDemographics(body);
  if (!name) throw new HttpError(422, 'VALIDATION_FAILED', 'Your name is required to join Kelumi.');
  checkName(name);
  const typedHandle = firstText(body, 'username');
  const madeHandle = handleFromName(callName || name);
  const handle = typedHandle
    ? checkHandle(cleanHandle(typedHandle, '_'), 2, 'Please choose a valid Kelumi handle.')
    : await findFreeHandle(db, [madeHandle, madeHandle.replaceAll('_', '')]);
  if (typedHandle && (await db.findUserByUsername(handle))) throw handleTaken(handle);

  const code = firstText(body, 'providerRegistrationCode');
  // Handoffs are looked up by hash. Without a code this stays falsy, and the later steps take the
  // path without a provider.
  const codeHash = code && (await hashOAuthHandoffCode(code, env.HANDOFF_HASH_PREFIX));
  // This only reads the handoff, so an error in the fields below leaves the code usable for
  // another try.
  const handoff = codeHash ? await db.getOAuthRegistrationHandoff(codeHash) : null;
  if (code && !handoff) throw registrationExpired('has expired');

  const typedEmail = firstText(body, 'email');
  const providerEmail = handoff?.providerEmail?.trim();
  // The provider's address wins over a typed one. Typed text without an @ counts as no address,
  // whereas 'me@nowhere' is passed on and refused as invalid.
  const givenEmail = providerEmail || (typedEmail.includes('@') ? typedEmail : '');
  const email = readEmail(givenEmail, env);
  if (givenEmail && !email) throw new HttpError(422, 'VALIDATION_FAILED', 'Please provide a valid email address.');
  // An address counts as verified only if it came from the provider and the provider confirmed it;
  // a typed one never does.
  const isProven = !!providerEmail && !!handoff?.emailVerified;
  if (email) await requireFreeEmail(db, email, EMAIL_TAKEN);
  // Unless a provider vouches for the address, it is also taken if another account has only typed it.
  if (email && !isProven && (await db.findUserByEmail(email))) throw emailTaken(EMAIL_TAKEN);
  const phone = normalizePhoneNumber(firstText(body, 'phone_number', 'phoneNumber'));
  if (phone && (await db.findUserByPhone(phone))) throw phoneTaken(PHONE_TAKEN);

  const interests = listText(body.interests);
  const creatorInterests = listText(body.creatorInterests);
  // Typed values come first, and the fallbacks fill the gaps: the avatar can come from the
  // provider, the bio from the interests, and the account type from the future direction. The last
  // name is the name without its first word, so a single-word name leaves it blank.
  const account: NewUser = {
    ...demographics,
    id: newId('usr'),
    username: handle,
    email,
    email_verified: isProven ? 1 : 0,
    phone_number: phone,
    display_name: name,
    first_name: callName,
    last_name: name.split(/\s+/).slice(1).join(' '),
    avatar_url: asText(body.avatar_url).trim() || asText(body.avatarUrl).trim() || handoff?.avatarUrl,
    bio: boundedText(body.bio) || buildLegendBioFromInterests(safeParseArray(interests), safeParseArray(creatorInterests)),
    location: boundedText(body.location) || PROFILE_FIELDS.location.fallback,
    mood: firstText(body, 'mood'),
    interests,
    future_direction: listText(body.futureDirection),
    creator_interests: creatorInterests,
    account_type: boundedText(body.account_type) || (wantsToCreate(body.futureDirection) ? 'creator' : 'personal'),
  };
  // Runs before the code is consumed, so a bio that is too long does not cost the user their code.
  checkLengths(account);
  // A password is optional here. Without one the hash is null, and signing in with a password
  // fails for that account.
  const password = boundedText(body.password);
  account.password_hash = password ? await hashPassword(password, env) : null;

  // Consumed before the account is created, so the code cannot be reused whatever fails below.
  const identity = codeHash ? await db.consumeOAuthRegistrationHandoff(codeHash) : null;
  // The code was valid when read above, so nothing coming back here means it expired or another
  // request used it in the meantime.
  if (codeHash && !identity) throw registrationExpired('has expired or was already completed');
  // The code is already spent at this point, so a repeat with it gets the expired error instead of
  // this one.
  if (identity && (await db.findAuthProviderIdentity(identity.provider, identity.providerSubject))) throw alreadyRegistered(identity);
  // The earlier lookups do not reserve anything, so each value that must be unique has its own
  // error here. The identity's entry is added only when there is one, for two registrations
  // linking the same identity at once.
  const user = await claim(identity ? db.createUserWithIdentity(account, { ...identity, id: newId('idp') }) : db.createUser(account), {
    username: handleTaken(handle),
    email: emailTaken(EMAIL_TAKEN),
    phone: phoneTaken(PHONE_TAKEN),
    ...(identity && { user_auth_providers: alreadyRegistered(identity) }),
  });
  const token = await issueAuthSession(db, user, resolveJwtSecret(env), request);
  return successResponse({ token, user: formatAuthUser(user, call, callName) }, 201);
}
