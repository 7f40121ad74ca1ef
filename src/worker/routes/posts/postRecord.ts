/*
 * Turns database rows into the post objects that the API sends. `postRecord` assembles a full
 * record from the creator, the media and the post's own columns, then blanks the fields that the
 * requested form omits. Lists with narrower rows call `postCreator` or `postMedia` directly, which
 * works because missing columns mostly turn into defaults. The functions keep no state and run no
 * queries.
 */
import type { Row } from '../../../server/bindings.ts';
import { asText, parseJson } from '../../../server/values.ts';
import type { PostCreator, PostLiker, PostRecord, Renditions } from '../../../shared/wire/posts.ts';
import { getFeedAvatarUrl } from '../../avatarUrl.ts';
import { currentMediaUrl, MEDIA_PATH } from '../../media/ownMediaUrl.ts';
import { formatTimestamp, getPublicDisplayName, getPublicUsername } from './fields.ts';

/** The fields that each list omits from its records. */
const OMITTED_FIELDS = {
  whole: [],
  home: ['isBookmarkedByMe', 'viewsCount', 'createdAt', 'categories', 'postType'],
  mine: ['isBookmarkedByMe'],
  liked: ['likedBy', 'isBookmarkedByMe'],
  bookmarks: ['likedBy'],
  creator: ['likedBy', 'isBookmarkedByMe', 'categories', 'videoWidth', 'videoHeight', 'aspectRatio', 'postType'],
} as const satisfies Record<string, readonly (keyof PostRecord)[]>;

/**
 * Derived from the table above, so a new kind of list starts with an entry there.
 */
export type PostForm = keyof typeof OMITTED_FIELDS;

/**
 * A missing column gives `NaN`, which `|| 0` turns into 0.
 */
const count = (value: unknown): number => Number(value) || 0;
/**
 * Amounts are stored in kobo, a hundredth of a naira: 150050 becomes 1500.5.
 */
const toNaira = (kobo: unknown): number => count(kobo) / 100;

/** The non-empty strings of an array or of its JSON text. Any other value yields an empty array. */
export function parseMediaUrls(stored: unknown): string[] {
  const list = Array.isArray(stored) ? stored : parseJson<unknown>(stored, []);
  // Falsy entries become empty strings and are filtered out, while other values are kept as text:
  // `['a', null, 7]` gives `['a', '7']`.
  return Array.isArray(list) ? list.map((entry) => String(entry || '')).filter(Boolean) : [];
}

/** The URLs of the post's 480p renditions by media index. Undefined if it has none. */
function renditionUrls(row: Row, origin: string): Renditions | undefined {
  // The column maps a media index to a bucket key, not to a URL, so the origin and media path are
  // added on each read.
  const keys = Object.entries(parseJson<Renditions>(row.renditions_json, {}));
  return keys.length > 0 ? Object.fromEntries(keys.map(([index, key]) => [index, `${origin}${MEDIA_PATH}${key}`])) : undefined;
}

/** The media of a post row. */
export const postMedia = (row: Row, origin: string) => ({
  mediaUrls: parseMediaUrls(row.media_urls_json).map((url) => currentMediaUrl(url, origin)),
  posterUrl: currentMediaUrl(row.poster_url, origin) || undefined,
  renditions: renditionUrls(row, origin),
});

/** `row` must include `AUTHOR_COLUMNS`. */
export function postCreator(row: Row, origin: string, { followers = '0', tippedKobo = row.tipped_amount_kobo } = {}): PostCreator {
  const username = getPublicUsername(row);
  return {
    id: asText(row.author_id),
    name: getPublicDisplayName(row),
    username: `@${username || 'creator'}`,
    avatar: getFeedAvatarUrl(row.avatar_url, row.author_id, origin),
    videoAvatarUrl: currentMediaUrl(row.video_avatar_url, origin) || null,
    isVerified: row.is_verified === 1,
    location: asText(row.location),
    bio: asText(row.bio),
    followers,
    totalTipped: toNaira(tippedKobo),
  };
}

/** `row` must include `POST_COLUMNS` and `AUTHOR_COLUMNS`. */
export function postRecord(row: Row, form: PostForm, origin: string, likedBy: PostLiker[] = []): PostRecord {
  const postType = asText(row.post_type);
  const { mediaUrls, posterUrl, renditions } = postMedia(row, origin);
  // Flags are compared with 1, so a column the query did not select reads as false. Sizes of 0
  // become undefined because they mean unknown, and an aspect ratio must be positive to be sent.
  // The category falls back from primary to secondary to `General`. `categories` reuses
  // `parseMediaUrls`, which does nothing specific to URLs.
  const record: PostRecord = {
    id: asText(row.id),
    creator: postCreator(row, origin),
    caption: asText(row.caption),
    mediaUrls,
    likes: count(row.likes_count),
    likedBy,
    isLikedByMe: row.is_liked === 1,
    isBookmarkedByMe: row.is_bookmarked === 1,
    commentsCount: count(row.comments_count),
    shares: count(row.shares_count),
    viewsCount: count(row.views_count),
    tippedAmount: toNaira(row.tipped_amount_kobo),
    location: asText(row.location),
    place: asText(row.post_location) || undefined,
    timestamp: formatTimestamp(count(row.created_at)),
    createdAt: count(row.created_at),
    category: asText(row.category_primary) || asText(row.category_secondary) || 'General',
    categories: parseMediaUrls(row.categories_json),
    poll: parseJson(row.poll_json, undefined),
    mediaType: asText(row.media_type) || 'image',
    isVideo: row.media_type === 'video',
    posterUrl,
    renditions,
    videoWidth: count(row.video_width) || undefined,
    videoHeight: count(row.video_height) || undefined,
    aspectRatio: count(row.aspect_ratio) > 0 ? count(row.aspect_ratio) : undefined,
    allowSoundReuse: row.allow_sound_reuse === 1,
    isEcommerce: row.is_ecommerce === 1,
    ecommercePrice: row.is_ecommerce ? String(toNaira(row.ecommerce_price_kobo)) : undefined,
    repostsCount: count(row.reposts_count),
    isRepost: postType === 'repost',
    isQuote: postType === 'quote',
    parentPostId: asText(row.parent_post_id) || undefined,
    audioTrack: parseJson(row.audio_track_json, undefined),
    seriesInfo: parseJson(row.series_info_json, undefined),
    postType,
  };
  // JSON omits undefined fields. `delete` would put the object into V8's slow dictionary mode.
  for (const field of OMITTED_FIELDS[form]) record[field] = undefined;
  // The omitted keys still exist on the object with the value undefined; they disappear only when
  // it is serialised.
  return record;
}
