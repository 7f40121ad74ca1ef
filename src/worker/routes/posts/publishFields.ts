/*
 * Converts the untyped body of a publish request into the values of a post row. `publishPost`
 * first calls `readMediaUrls` and `readUrl`, checks the ownership of the results and hands them to
 * `readPost`, which reads the rest and returns the row together with the summary for the response.
 * Texts and numbers handled here are cut, clamped or replaced by a default, while overlong URLs,
 * oversized or deeply nested JSON and incomplete polls end the request with a 400.
 */
import type { SqlValue } from '../../../server/bindings.ts';
import { asText } from '../../../server/values.ts';
import { type PostKind, type PostPoll, REEL_TOPICS } from '../../../shared/wire/posts.ts';
import type { PublishedPost } from '../../../shared/wire/publishing.ts';
import { HttpError } from '../../router.ts';
import { mediaTypeForPost, toKobo } from './fields.ts';

/**
 * Nothing is known about a field until one of the readers below narrows it.
 */
export type PostBody = Record<string, unknown>;

const MAX_URL_LENGTH = 2048;
/**
 * Counted in UTF-8 bytes of the serialized text, not in characters.
 */
const MAX_JSON_BYTES = 16 * 1024;
/** Clients may send the whole profile of each person. */
const MAX_TAGGED_USERS_BYTES = 64 * 1024;

export const invalidPayload = () => new HttpError(400, 'INVALID_PAYLOAD', 'Invalid post payload.');

/**
 * Maps whatever is not a finite number to 0, and so does an empty text, because `Number('')` is 0.
 * The callers accept only values above 0, so 0 works as "not given".
 */
const toNumber = (value: unknown): number => {
  const number = Number(asText(value));
  return Number.isFinite(number) ? number : 0;
};

/**
 * An explicit 'status' wins over the id. Otherwise the prefix decides even against the request:
 * `reel_1` is a reel although 'feed' was asked for. Unknown types become 'feed'.
 */
function postKind(id: string, requested: unknown): PostKind {
  if (requested === 'status') return 'status';
  return requested === 'reel' || id.startsWith('reel_') ? 'reel' : 'feed';
}

/** Checks the length first, so that no oversized text reaches the URL parser. */
export function readUrl(text: string): string {
  const url = text.trim();
  if (url.length > MAX_URL_LENGTH) throw invalidPayload();
  return url;
}

/** The first ten media URLs. An entry that is not a string is kept as its type name, so that the ownership check rejects it. */
export function readMediaUrls({ mediaUrls }: PostBody): string[] {
  const entries = Array.isArray(mediaUrls) ? mediaUrls.filter(Boolean) : [];
  return entries
    .map((url) => (typeof url === 'string' ? url.trim() : typeof url))
    .filter(Boolean)
    .slice(0, 10)
    .map(readUrl);
}

/**
 * Trims and cuts each entry and drops empty ones before two are kept. Only reels get a secondary
 * category. For other posts `body.category` takes precedence: 'Food' with the list ['Art',
 * 'Music'] gives the primary 'Food', keeps both list entries and leaves the secondary null.
 */
function readCategories(body: PostBody, kind: PostKind): { kept: string[]; primary: string; secondary: string | null } {
  const submitted = (Array.isArray(body.categories) ? body.categories : [])
    .map((category) => asText(category).trim().slice(0, 80))
    .filter(Boolean);
  if (kind === 'reel') {
    // Filtering before the cut keeps an unknown topic from using up one of the two places.
    const kept = submitted.filter((category) => REEL_TOPICS.some((topic) => topic === category)).slice(0, 2);
    return { kept, primary: kept[0] ?? 'General', secondary: kept[1] ?? null };
  }
  const kept = submitted.slice(0, 2);
  return { kept, primary: (asText(body.category) || kept[0] || 'General').slice(0, 80), secondary: null };
}

/** JSON nested almost to the stack limit could be stored, and would then crash every list response that wraps it. */
const isShallow = (value: unknown, levels = 32): boolean =>
  typeof value !== 'object' || value === null || (levels > 0 && Object.values(value).every((inner) => isShallow(inner, levels - 1)));

/** Serializes free-form JSON from the client. Its size is limited because lists send most of it to every reader. */
function readJsonText(value: unknown, maxBytes = MAX_JSON_BYTES): string | null {
  if (typeof value !== 'object' || value === null) return null;
  // Up to 32 nested levels of objects or arrays pass; an object at level 33 is rejected, even an
  // empty one.
  if (!isShallow(value)) throw invalidPayload();
  const text = JSON.stringify(value);
  // UTF-8 never needs fewer bytes than the text has UTF-16 units, so the length alone can reject a
  // huge text without encoding it. The byte count catches the rest: 10,000 times 'é' has a length
  // of 10,000 but takes 20,000 bytes, over the default limit of 16,384.
  if (text.length > maxBytes || new TextEncoder().encode(text).length > maxBytes) throw invalidPayload();
  return text;
}

/**
 * A value that is not an object means no poll, but an object without a usable poll is an error.
 * Blank options are dropped before the first six are kept, so they do not count towards the
 * minimum of two. The poll is rebuilt from its two known fields, so extra ones from the client are
 * not stored.
 */
function readPoll(value: unknown): string | null {
  if (typeof value !== 'object' || value === null) return null;
  const { question, options } = value as Partial<Record<keyof PostPoll, unknown>>;
  const poll: PostPoll = {
    question: typeof question === 'string' ? question.trim().slice(0, 300) : '',
    options: (Array.isArray(options) ? options : [])
      .map((option) => (typeof option === 'string' ? option.trim().slice(0, 120) : ''))
      .filter(Boolean)
      .slice(0, 6),
  };
  if (!poll.question || poll.options.length < 2)
    throw new HttpError(400, 'INVALID_POLL', 'Polls need a question and at least two non-empty options.');
  return JSON.stringify(poll);
}

/**
 * Zero, negative and fractional sizes become null, while large ones are capped: a parsed 20000 is
 * stored as 16384, and 10.5 as null.
 */
const pixels = (value: unknown): number | null => {
  const number = toNumber(value);
  return Number.isInteger(number) && number > 0 ? Math.min(number, 16_384) : null;
};

/**
 * Both parts are built from the same values, so the response agrees with the stored row.
 */
export interface NewPost {
  summary: PublishedPost;
  /** The row to insert. */
  columns: Record<string, SqlValue>;
}

/**
 * Stores `mediaUrls` and `posterUrl` as given, so the caller must have checked their ownership.
 * Invalid fields throw here, before anything is inserted.
 */
export function readPost(body: PostBody, id: string, authorId: string, mediaUrls: string[], posterUrl: string): NewPost {
  const postType = postKind(id, body.postType);
  const { kept, primary, secondary } = readCategories(body, postType);
  const mediaType = mediaTypeForPost(postType, mediaUrls, body.mediaType);
  // Also guards the music title below: a non-null text proves that `body.audioTrack` is an object,
  // so its title can be read.
  const audioTrack = readJsonText(body.audioTrack);
  // A ratio of 0 or less falls back to 0.5625, and a positive one is clamped: 5 becomes 3, and 0.1
  // becomes 0.35.
  const ratio = toNumber(body.aspectRatio);
  const duration = toNumber(body.durationSeconds);
  // Taken once, so that a new post has equal creation and update times.
  const now = Date.now();
  const columns: Record<string, SqlValue> = {
    id,
    author_id: authorId,
    post_type: postType,
    caption: asText(body.caption).slice(0, 5000) || null,
    media_urls_json: JSON.stringify(mediaUrls),
    poster_url: posterUrl || null,
    aspect_ratio: ratio > 0 ? Math.min(Math.max(ratio, 0.35), 3) : 0.5625,
    video_width: pixels(body.videoWidth),
    video_height: pixels(body.videoHeight),
    duration_seconds: duration > 0 ? duration : null,
    media_type: mediaType,
    category_primary: primary,
    category_secondary: secondary,
    categories_json: JSON.stringify(kept),
    location: asText(body.location).slice(0, 160) || null,
    poll_json: readPoll(body.poll),
    tagged_users_json: Array.isArray(body.taggedUsers) ? readJsonText(body.taggedUsers.slice(0, 50), MAX_TAGGED_USERS_BYTES) : null,
    series_info_json: readJsonText(body.seriesInfo),
    music_title: (audioTrack && asText((body.audioTrack as PostBody).title).slice(0, 160)) || 'Original Sound',
    audio_track_json: audioTrack,
    allow_sound_reuse: body.allowSoundReuse === true ? 1 : 0,
    is_ecommerce: body.isEcommerce ? 1 : 0,
    ecommerce_price_kobo: body.isEcommerce ? toKobo(body.ecommercePrice) : 0,
    status: 'published',
    created_at: now,
    updated_at: now,
  };
  return { summary: { id, postType, status: 'published', mediaUrls, mediaType, category: primary, categories: kept }, columns };
}
