/*
 * Serves the member calls that find people: a text search, a list of suggestions, a match against
 * the caller's phone contacts and the dismissal of a suggestion. Search, suggestion and contact
 * rows pass through toResult, which builds the fields they share; suggestions then gain the
 * profile details of a card, and contacts a location and follower count. Phone numbers are cleaned
 * and deduplicated in code first, then matched by one SQL query that also applies the caller's
 * follows, blocks and mutes.
 */
import { avatarSql } from '../../../server/data/avatar.ts';
import { badgeSql } from '../../../server/data/badge.ts';
import type { FoundUser } from '../../../server/data/users.ts';
import { type DiscoveryCandidate, getPeopleYouMayLove } from '../../../server/discovery.ts';
import { wholeNumber } from '../../../server/values.ts';
import { LOGO_URL } from '../../../shared/logo.ts';
import { normalizePhoneNumber } from '../../../shared/phone.ts';
import { PROFILE_FIELDS } from '../../../shared/profileFields.ts';
import { type ContactMatch, MAX_CONTACTS, type PeopleCard, type UserSearchResult } from '../../../shared/wire/social.ts';
import { getFeedAvatarUrl } from '../../avatarUrl.ts';
import { currentMediaUrl } from '../../media/ownMediaUrl.ts';
import type { MemberCall } from '../../memberRoutes.ts';
import { readObject } from '../../router.ts';
import { successResponse } from '../../utils.ts';
import { findTarget, invalidRequest } from './target.ts';

/**
 * The verified flag has a different column name per query, creator_badge_active in searches and
 * is_verified elsewhere, so toResult takes it as a separate argument instead of reading it from
 * the row.
 */
type Person = Omit<FoundUser, 'creator_badge_active'>;

/**
 * Only the number 1 counts as verified; null, true or the text '1' gives false.
 */
const toResult = (row: Person, badge: unknown, origin: string): UserSearchResult => ({
  id: row.id,
  username: row.username,
  name: row.display_name,
  avatar: getFeedAvatarUrl(row.avatar_url, row.id, origin, LOGO_URL),
  bio: row.bio || '',
  isVerified: badge === 1,
});

export async function searchPeople({ url, db, userId, origin }: MemberCall): Promise<Response> {
  const query = url.searchParams.get('q')?.trim() ?? '';
  // Counted after trimming, so ' a ' has length 1 and gets an empty list without a database query.
  if (query.length < 2) return successResponse([]);
  const rows = await db.searchUsers(query, userId, wholeNumber(url.searchParams.get('limit'), 20, 1, 50));
  return successResponse(rows.map((row) => toResult(row, row.creator_badge_active, origin)));
}

/** Adds the profile's update time to a URL that does not name the avatar's version itself, so that caches do not serve an old one. */
function versionedAvatar(avatar: string, row: DiscoveryCandidate, origin: string): string {
  // The canParse check must come first, because new URL throws on text that it cannot parse. The
  // logo and profiles without an update time keep their URL as it is.
  if (avatar === LOGO_URL || !row.profile_updated_at || !URL.canParse(avatar, origin)) return avatar;
  const url = new URL(avatar, origin);
  // A data: URL cannot take a query string.
  if (!url.protocol.startsWith('http') || url.searchParams.has('v')) return avatar;
  url.searchParams.set('profile', String(row.profile_updated_at));
  return url.href;
}

/**
 * The versioned avatar has to follow the spread of person, or the plain avatar from toResult would
 * replace it.
 */
function toCard(row: DiscoveryCandidate, origin: string): PeopleCard {
  const person = toResult(row, row.is_verified, origin);
  return {
    ...person,
    avatar: versionedAvatar(person.avatar, row, origin),
    location: row.location || '',
    bannerUrl: currentMediaUrl(row.banner_url, origin) || null,
    videoAvatarUrl: currentMediaUrl(row.video_avatar_url, origin) || null,
    headerVideoUrl: currentMediaUrl(row.header_video_url, origin) || null,
    audioIntroUrl: currentMediaUrl(row.audio_intro_url, origin) || null,
    audioIntroDuration: typeof row.audio_intro_duration === 'number' ? row.audio_intro_duration : null,
    themePreset: row.theme_preset || PROFILE_FIELDS.themePreset.default,
    buttonStyle: row.button_style || PROFILE_FIELDS.buttonStyle.default,
    category: row.category || '',
    subscriptionTier: row.subscription_tier || 'free',
    website: row.website || null,
    mutualCount: row.mutual_count,
    followerCount: row.follower_count,
  };
}

export async function suggestPeople({ url, db, userId, origin }: MemberCall): Promise<Response> {
  const people = await getPeopleYouMayLove(db.db, userId, wholeNumber(url.searchParams.get('limit'), 12, 1, 30));
  return successResponse(people.map((row) => toCard(row, origin)));
}

/** Fifteen digits with generous room for spaces and punctuation. */
const MAX_PHONE_TEXT_LENGTH = 64;

type ContactRow = Person & { location: string | null; is_verified: number; follower_count: number };

/**
 * Builds a condition that holds when neither user has a row about the other, whichever of them
 * created it. ?1 is the caller and u.id the candidate, so the outer query must use the alias u.
 * The table and column names become SQL text, so pass only constants.
 */
const unrelated = (table: string, from: string, to: string) =>
  `NOT EXISTS (SELECT 1 FROM ${table} WHERE (${from} = ?1 AND ${to} = u.id) OR (${from} = u.id AND ${to} = ?1))`;

/** Users whose verified number is in the JSON list `?2` and whom the caller does not follow yet, in list order. */
const CONTACTS = `SELECT u.id, u.username, u.display_name, ${avatarSql('u')} AS avatar_url, u.bio, u.location,
    ${badgeSql('u')} AS is_verified,
    (SELECT follower_count FROM user_stats WHERE user_id = u.id) AS follower_count
  FROM json_each(?2) n CROSS JOIN users u ON u.phone_number = n.value
  WHERE u.phone_verified = 1 AND u.status = 'active' AND u.is_discoverable = 1 AND u.id <> ?1
    AND NOT EXISTS (SELECT 1 FROM follows WHERE follower_id = ?1 AND following_id = u.id)
    AND ${unrelated('user_blocks', 'blocker_id', 'blocked_id')} AND ${unrelated('user_mutes', 'muter_id', 'muted_id')}
  ORDER BY n.key`;

export async function matchContacts({ request, db, userId, origin }: MemberCall): Promise<Response> {
  const body = await readObject(request);
  if (!body) throw invalidRequest('A valid JSON body is required.');
  const { phoneNumbers } = body;
  if (!Array.isArray(phoneNumbers)) throw invalidRequest('phoneNumbers must be an array.');
  // The limit applies to the raw list, before unusable entries and duplicates are dropped.
  if (phoneNumbers.length > MAX_CONTACTS) throw invalidRequest(`Select no more than ${MAX_CONTACTS} contacts at a time.`);

  // Entries that are not text, are too long or normalize to an empty value are skipped silently,
  // so one bad contact does not reject the whole request.
  const numbers = phoneNumbers
    .filter((number) => typeof number === 'string' && number.length <= MAX_PHONE_TEXT_LENGTH)
    .map(normalizePhoneNumber)
    .filter(Boolean);
  // json_each yields one row per list entry, so a repeated number would return its user twice. The
  // Set turns A, B, A into A, B and keeps the first positions, which ORDER BY n.key then follows.
  const rows = await db.list<ContactRow>(CONTACTS, userId, JSON.stringify([...new Set(numbers)]));
  return successResponse(
    rows.map(
      (row): ContactMatch => ({
        ...toResult(row, row.is_verified, origin),
        location: row.location || '',
        followerCount: row.follower_count,
        mutualInfo: 'From your contacts',
      }),
    ),
  );
}

export async function dismissSuggestion(call: MemberCall): Promise<Response> {
  await call.db.dismissRecommendation(call.userId, (await findTarget(call)).id);
  return successResponse({ dismissed: true });
}
