import { hasActiveCreatorBadge } from '../../../server/data/badge.ts';
import { ProfileTooLargeError, type ProfileUpdates, type UserRow } from '../../../server/data/users.ts';
import { asText } from '../../../server/values.ts';
import { isAdultBirthDate } from '../../../shared/agePolicy.ts';
import { boundedText } from '../../fieldLimits.ts';
import { hasPlan } from '../../plans.ts';
import { type Call, HttpError } from '../../router.ts';
import { issueAuthSession, requireUser, resolveJwtSecret } from '../../session.ts';
import { formatAuthUser, formatPublicProfile } from '../../userRecords.ts';
import { successResponse } from '../../utils.ts';
import { requireAccount } from './caller.ts';
import { checkLengths, type Fields, isGender, listText, present, readFields, toHandle, wantsToCreate } from './fields.ts';
import { claim, handleTaken } from './taken.ts';

const SIGNED_OUT = 'Authentication required to update your profile.';

/** Fields that need Creator Pro or Elite: column, camelCase name, and the value allowed without a plan. */
const PREMIUM_FIELDS = [
  ['banner_url', 'bannerUrl', ''],
  ['video_avatar_url', 'videoAvatarUrl', ''],
  ['header_video_url', 'headerVideoUrl', ''],
  ['audio_intro_url', 'audioIntroUrl', ''],
  ['audio_intro_duration', 'audioIntroDuration', '0'],
  ['theme_preset', 'themePreset', 'default'],
  ['button_style', 'buttonStyle', 'solid'],
] as const;

function changedToPremiumValue(requested: unknown, stored: unknown, free: string): boolean {
  const text = asText(requested).trim();
  return text !== '' && text !== free && text !== asText(stored).trim();
}

/** Reads each premium field once, so the value checked against the plan is the value that is stored. */
async function readPremiumFields({ db }: Call, body: Fields, user: UserRow): Promise<ProfileUpdates> {
  const updates: ProfileUpdates = {};
  let needsPlan = false;
  for (const [column, camelName, free] of PREMIUM_FIELDS) {
    const value = present(body, column, camelName);
    if (value === undefined) continue;
    needsPlan ||= changedToPremiumValue(value, user[column], free);
    if (column !== 'audio_intro_duration') updates[column] = asText(value).trim();
    else if (typeof value === 'number' && Number.isFinite(value)) updates[column] = value;
  }
  if (needsPlan && !(await hasPlan(db, user.id, 'profileStyle'))) {
    const message = 'Premium profile customization requires an active Creator Pro or Creator Elite subscription.';
    throw new HttpError(403, 'PREMIUM_PROFILE_ENTITLEMENT_REQUIRED', message);
  }
  return updates;
}

/** Returns the first present field as trimmed text, or undefined. */
function presentText(body: Fields, ...names: string[]): string | undefined {
  const value = present(body, ...names);
  return value === undefined ? undefined : boundedText(value).trim();
}

function presentList(body: Fields, ...names: string[]): string | undefined {
  const value = present(body, ...names);
  return value === undefined ? undefined : listText(value);
}

function readBirthDate(body: Fields, stored: string | null): string | undefined {
  const birthDate = presentText(body, 'birth_date', 'birthDate', 'dob');
  if (birthDate === undefined) return undefined;
  if (!isAdultBirthDate(birthDate))
    throw new HttpError(422, 'INVALID_BIRTH_DATE', 'Please provide a valid date of birth for an adult account.');
  if (stored && stored !== birthDate)
    throw new HttpError(403, 'BIRTH_DATE_CHANGE_REQUIRES_REVIEW', 'Date of birth changes require a support review.');
  return birthDate;
}

/** Ignores the short URL that lists send for this user's inline photo: storing it would replace the photo that it points to. */
function readAvatar(body: Fields, userId: string): string | undefined {
  const value = present(body, 'avatar_url', 'avatar');
  if (value === undefined) return undefined;
  const avatar = asText(value).trim();
  return /^(?:https?:\/\/[^/]+)?\/api\/avatars\/([\w-]+)/.exec(avatar)?.[1] === userId ? undefined : avatar;
}

function readAccountType(body: Fields, category: string | undefined): string | undefined {
  const given = presentText(body, 'account_type');
  if (given !== undefined) return given;
  if (category !== undefined) return ['creator', 'business'].find((type) => category.toLowerCase().includes(type));
  return wantsToCreate(present(body, 'futureDirection', 'future_direction')) ? 'creator' : undefined;
}

async function saveProfile({ db }: Call, userId: string, updates: ProfileUpdates): Promise<UserRow> {
  try {
    return await db.updateUserProfile(userId, updates);
  } catch (error) {
    if (!(error instanceof ProfileTooLargeError)) throw error;
    const message = 'Your profile photo, banner, video and audio introduction are too large together. Please use smaller files.';
    throw new HttpError(400, 'PROFILE_MEDIA_TOO_LARGE', message);
  }
}

export async function updateProfile(call: Call): Promise<Response> {
  const { request, env, db } = call;
  const { user, sessionId } = await requireAccount(call, SIGNED_OUT);
  const body = await readFields(request);

  const birthDate = readBirthDate(body, user.birth_date);
  const gender = presentText(body, 'gender');
  if (gender !== undefined && !isGender(gender)) throw new HttpError(422, 'INVALID_GENDER', 'Gender must be Male or Female.');
  const handedness = presentText(body, 'handedness')?.toLowerCase();
  if (handedness !== undefined && handedness !== 'left' && handedness !== 'right')
    throw new HttpError(422, 'INVALID_HANDEDNESS', 'Handedness must be either left or right.');
  const premium = await readPremiumFields(call, body, user);

  const username = body.username === undefined ? undefined : toHandle(boundedText(body.username));
  if (username !== undefined && username.length < 2)
    throw new HttpError(422, 'VALIDATION_FAILED', 'Username handle must be at least 2 characters.');
  const names = [body.name, body.display_name, body.displayName].filter((name) => name !== undefined);
  const displayName = names.length > 0 ? boundedText(names.find((name) => name !== null)).trim() : undefined;
  if (displayName === '') throw new HttpError(422, 'VALIDATION_FAILED', 'Display name cannot be empty.');

  const category = presentText(body, 'category');
  const bio = present(body, 'bio');
  const updates: ProfileUpdates = {
    ...premium,
    username,
    display_name: displayName,
    first_name: presentText(body, 'callName'),
    avatar_url: readAvatar(body, user.id),
    category,
    location: presentText(body, 'location'),
    website: presentText(body, 'website'),
    bio: bio === undefined ? undefined : boundedText(bio),
    birth_date: birthDate,
    gender,
    handedness,
    mood: presentText(body, 'mood', 'statusVibe'),
    interests: presentList(body, 'interests'),
    future_direction: presentList(body, 'futureDirection', 'future_direction'),
    creator_interests: presentList(body, 'creatorInterests', 'creator_interests'),
    account_type: readAccountType(body, category),
  };
  checkLengths(updates);
  const updated = await claim(saveProfile(call, user.id, updates), { username: handleTaken(username ?? user.username) });
  // The token contains the handle and account type, so an edit issues a new one. The old session stays valid.
  const error = new HttpError(401, 'UNAUTHORIZED', SIGNED_OUT);
  const token = await issueAuthSession(db, updated, resolveJwtSecret(env), request, { sessionId, error });
  return successResponse({ token, user: formatAuthUser(updated, env) });
}

export async function readOwnProfile(call: Call): Promise<Response> {
  const { userId } = await requireUser(call, 'Authentication required to view this profile.');
  const user = await call.db.findUserById(userId);
  if (!user) throw new HttpError(404, 'NOT_FOUND', 'User not found.');
  return successResponse({ user: { ...formatAuthUser(user, call.env), isVerified: await hasActiveCreatorBadge(call.db, userId) } });
}

export async function readPublicProfile({ db, params }: Call): Promise<Response> {
  const name = params.name ?? '';
  const user = (await db.findUserById(name)) ?? (await db.findUserByUsername(name));
  if (!user) throw new HttpError(404, 'NOT_FOUND', 'User profile not found.');
  return successResponse({ user: { ...formatPublicProfile(user), isVerified: await hasActiveCreatorBadge(db, user.id) } });
}
