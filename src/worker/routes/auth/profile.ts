/*
 * Serves a signed-in user's profile updates and reads, and the public view of any profile. An
 * update turns the request body into column values by walking the shared field list, then settles
 * the handle, display name and account type separately. Plan, format and length checks all run
 * before the single database write, so a rejected request changes nothing. The response is built
 * from the row that the write returned, together with a renewed token. Both reads look up a row,
 * format it for their audience and add the creator badge.
 */
import { hasActiveCreatorBadge } from '../../../server/data/badge.ts';
import { hasPlan } from '../../../server/data/plans.ts';
import { ProfileTooLargeError, type ProfileUpdates, type UserRow } from '../../../server/data/users.ts';
import { asText, type Fields } from '../../../server/values.ts';
import { isAdultBirthDate } from '../../../shared/agePolicy.ts';
import { bareHandle, cleanHandle } from '../../../shared/handle.ts';
import { PROFILE_FIELD_LIST, type ProfileField, type ProfileFieldName } from '../../../shared/profileFields.ts';
import { boundedText, readFields } from '../../fieldLimits.ts';
import { currentMediaUrl } from '../../media/ownMediaUrl.ts';
import { checkHandle, checkName } from '../../names.ts';
import { type Call, HttpError } from '../../router.ts';
import { renewToken, requireUser, resolveJwtSecret } from '../../session.ts';
import { formatAuthUser, formatPublicProfile } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { requireAccount } from './caller.ts';
import { checkLengths, isGender, listText, present, wantsToCreate } from './fields.ts';
import { claim, handleTaken } from './taken.ts';

const SIGNED_OUT = 'Authentication required to update your profile.';

type Rule = (text: string, user: UserRow) => string | undefined;

/** Fields with a rule of their own, which returns the text to store, or undefined to leave the stored one. */
const RULES: { [Name in ProfileFieldName]?: Rule } = {
  birthDate(text, { birth_date: stored }) {
    if (!isAdultBirthDate(text))
      throw new HttpError(422, 'INVALID_BIRTH_DATE', 'Please provide a valid date of birth for an adult account.');
    // A birth date can be filled in once. Sending the stored date again passes, so a form that
    // resubmits every field still works, but a different adult date gets the 403. The age check
    // above comes first, so a date that fails it gets the 422 whatever is stored.
    if (stored && stored !== text)
      throw new HttpError(403, 'BIRTH_DATE_CHANGE_REQUIRES_REVIEW', 'Date of birth changes require a support review.');
    return text;
  },

  gender(text) {
    if (isGender(text)) return text;
    throw new HttpError(422, 'INVALID_GENDER', 'Gender must be Male or Female.');
  },

  handedness(text) {
    // Case is folded before the comparison, so "LEFT" is accepted and stored as "left".
    const hand = text.toLowerCase();
    if (hand === 'left' || hand === 'right') return hand;
    throw new HttpError(422, 'INVALID_HANDEDNESS', 'Handedness must be either left or right.');
  },

  /** Ignores the short URL that lists send for this user's inline photo: storing it would replace the photo that it points to. */
  avatar: (text, user) => (/^(?:https?:\/\/[^/]+)?\/api\/avatars\/([\w-]+)/.exec(text)?.[1] === user.id ? undefined : text),
};

function readValue({ name, kind }: ProfileField, value: unknown, user: UserRow): string | number | undefined {
  // A number sent as text, such as "5", or a NaN is not an error: it becomes undefined, which
  // leaves the stored value alone.
  if (kind === 'number') return typeof value === 'number' && Number.isFinite(value) ? value : undefined;
  if (kind === 'list') return listText(value);
  // Media values get no length limit here. Their combined size is judged when the row is written,
  // and saveProfile turns that failure into a 400.
  const typed = boundedText(value, kind === 'media' ? Number.POSITIVE_INFINITY : undefined).trim();
  const rule = RULES[name];
  return rule ? rule(typed, user) : typed;
}

/**
 * Tells whether a value needs a paid plan. Clearing a field, choosing its free default or sending
 * back what is stored does not count, so a user whose plan has ended can still save a form that
 * contains old premium values. Stored media also matches in the URL form that currentMediaUrl
 * gives it.
 */
function isPremiumChange({ column, kind, needsPlan, ...field }: ProfileField, value: unknown, user: UserRow, origin: string): boolean {
  const text = asText(value).trim();
  const stored = asText(user[column]).trim();
  // Without a default of its own, a number field is free at "0" and other kinds are free only when
  // empty.
  const free = field.default ?? (kind === 'number' ? '0' : '');
  return !!needsPlan && !['', free, stored, currentMediaUrl(stored, origin)].includes(text);
}

/** Reads each field once, so the value checked against the plan is the value that is stored. */
async function readProfile(call: Call, body: Fields, user: UserRow): Promise<ProfileUpdates> {
  const updates: Record<string, string | number | undefined> = {};
  let needsPlan = false;
  for (const field of PROFILE_FIELD_LIST) {
    // The body may use either the column name or the field name. A field that is absent under both
    // is skipped, so partial updates are possible.
    const value = present(body, field.column, field.name);
    if (value === undefined) continue;
    // Once one field needs the plan, the remaining ones are no longer tested. The plan is looked
    // up after the loop, at most once, and not at all for a free update.
    needsPlan ||= isPremiumChange(field, value, user, call.origin);
    updates[field.column] = readValue(field, value, user);
  }
  if (needsPlan && !(await hasPlan(call.db, user.id, 'profileStyle'))) {
    const message = 'Premium profile customization requires an active Creator Pro or Creator Elite subscription.';
    throw new HttpError(403, 'PREMIUM_PROFILE_ENTITLEMENT_REQUIRED', message);
  }
  return updates as ProfileUpdates;
}

/** An account becomes a creator's or a business's by what its owner says about it, unless the request names the type. */
function readAccountType(body: Fields, category: string | null | undefined): string | undefined {
  // The first source that applies decides. An explicit account_type wins. Otherwise any text
  // category settles it: "Small Business" gives "business", "Business Creator" gives "creator"
  // because that word is tried first, and "Chef" gives undefined without looking at
  // futureDirection. That answer counts only when no text category was stored by this update.
  if (body.account_type !== undefined) return boundedText(body.account_type).trim();
  if (typeof category === 'string') return ['creator', 'business'].find((type) => category.toLowerCase().includes(type));
  return wantsToCreate(present(body, 'futureDirection', 'future_direction')) ? 'creator' : undefined;
}

async function saveProfile({ db }: Call, userId: string, updates: ProfileUpdates): Promise<UserRow> {
  try {
    return await db.updateUserProfile(userId, updates);
  } catch (error) {
    // Other errors pass through unchanged, so that the claim call around this method still sees
    // them.
    if (!(error instanceof ProfileTooLargeError)) throw error;
    const message = 'Your profile photo, banner, video and audio introduction are too large together. Please use smaller files.';
    throw new HttpError(400, 'PROFILE_MEDIA_TOO_LARGE', message);
  }
}

export async function updateProfile(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const { user, sessionId } = await requireAccount(call, SIGNED_OUT);
  const { dob, ...fields } = await readFields(request);
  // The spread comes second, so a birthDate in the body takes precedence over dob.
  const body: Fields = { birthDate: dob, ...fields };
  const profile = await readProfile(call, body, user);

  // An account keeps a name or handle that is older than the rules for them.
  const typedHandle = body.username === undefined ? user.username : boundedText(body.username);
  // A handle that differs only in letter case counts as the same one: with "Ana_K" stored, sending
  // "ana_k" leaves username undefined and keeps the stored spelling. It also skips checkHandle.
  const isSameHandle = bareHandle(typedHandle).toLowerCase() === bareHandle(user.username).toLowerCase();
  const username = isSameHandle
    ? undefined
    : checkHandle(cleanHandle(typedHandle, '_'), 2, 'Username handle must be at least 2 characters.');
  // The order of preference is name, display_name, displayName, and a null gives way to the next.
  // With name null and displayName "Ana", the result is "Ana". If none of the three was sent,
  // displayName stays undefined and the stored name is kept.
  const names = [body.name, body.display_name, body.displayName].filter((name) => name !== undefined);
  const displayName = names.length > 0 ? boundedText(names.find((name) => name !== null)).trim() : undefined;
  if (displayName === '') throw new HttpError(422, 'VALIDATION_FAILED', 'Display name cannot be empty.');
  if (displayName && displayName !== user.display_name) checkName(displayName);

  const updates: ProfileUpdates = {
    ...profile,
    username,
    display_name: displayName,
    account_type: readAccountType(body, profile.category),
  };
  checkLengths(updates);
  // If no new handle was chosen, handleTaken gets the current one, so it still has a handle to
  // work with.
  const updated = await claim(saveProfile(call, user.id, updates), { username: handleTaken(username ?? user.username) });
  // Passing the current session's ID and the updated row renews the token within the same session
  // instead of starting another.
  const token = await renewToken(db, updated, resolveJwtSecret(env), sessionId);
  return successResponse({ token, user: formatAuthUser(updated, call) });
}

export async function readOwnProfile(call: Call): Promise<Response> {
  const { userId } = await requireUser(call, 'Authentication required to view this profile.');
  const user = await call.db.findUserById(userId);
  // The session can be valid while its user row is gone, so this case needs an answer of its own.
  if (!user) throw new HttpError(404, 'NOT_FOUND', 'User not found.');
  return successResponse({ user: { ...formatAuthUser(user, call), isVerified: await hasActiveCreatorBadge(call.db, userId) } });
}

export async function readPublicProfile(call: Call): Promise<Response> {
  const { db, params } = call;
  const name = params.name ?? '';
  // The path parameter may be an ID or a username. The ID is tried first, so it wins if one text
  // matches both.
  const user = (await db.findUserById(name)) ?? (await db.findUserByUsername(name));
  if (!user) throw new HttpError(404, 'NOT_FOUND', 'User profile not found.');
  return successResponse({ user: { ...formatPublicProfile(user, call), isVerified: await hasActiveCreatorBadge(db, user.id) } });
}
