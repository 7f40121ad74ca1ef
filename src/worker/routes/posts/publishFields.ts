import type { SqlValue } from '../../../server/bindings.ts';
import { asText } from '../../../server/values.ts';
import type { PostKind, PostPoll } from '../../../shared/wire/posts.ts';
import type { PublishedPost } from '../../../shared/wire/publishing.ts';
import { HttpError } from '../../router.ts';
import { mediaTypeForPost, toKobo } from './fields.ts';

export type PostBody = Record<string, unknown>;

const REEL_TOPICS = ['Science', 'Military', 'NCB'];
const LONGEST_URL = 2048;
const LARGEST_JSON = 16 * 1024;

export const invalidPayload = () => new HttpError(400, 'INVALID_PAYLOAD', 'Invalid post payload.');

const toNumber = (value: unknown): number => {
  const number = Number(asText(value));
  return Number.isFinite(number) ? number : 0;
};

function postKind(id: string, requested: unknown): PostKind {
  if (requested === 'status') return 'status';
  return requested === 'reel' || id.startsWith('reel_') ? 'reel' : 'feed';
}

/** The first ten media. What is no text stays in the list as one that nobody can own. */
export function readMediaUrls({ mediaUrls }: PostBody): string[] {
  const given = Array.isArray(mediaUrls) ? mediaUrls.filter(Boolean) : [];
  return given
    .map((url) => (typeof url === 'string' ? url.trim() : JSON.stringify(url)))
    .filter(Boolean)
    .slice(0, 10);
}

function readCategories(body: PostBody, kind: PostKind): { kept: string[]; primary: string; secondary: string | null } {
  const submitted = (Array.isArray(body.categories) ? body.categories : [])
    .map((category) => asText(category).trim().slice(0, 80))
    .filter(Boolean);
  if (kind === 'reel') {
    const kept = submitted.filter((category) => REEL_TOPICS.includes(category)).slice(0, 2);
    return { kept, primary: kept[0] ?? 'General', secondary: kept[1] ?? null };
  }
  const kept = submitted.slice(0, 2);
  return { kept, primary: (asText(body.category) || kept[0] || 'General').slice(0, 80), secondary: null };
}

/** Nesting near the engine's own limit could still be stored, and then break every list that carries it one level deeper. */
const isShallow = (value: unknown, levels = 32): boolean =>
  typeof value !== 'object' || value === null || (levels > 0 && Object.values(value).every((inner) => isShallow(inner, levels - 1)));

/** JSON that publishers put together freely. Lists repeat it to every reader, hence the bounds. */
function readJsonText(value: unknown): string | null {
  if (typeof value !== 'object' || value === null) return null;
  if (!isShallow(value)) throw invalidPayload();
  const text = JSON.stringify(value);
  if (new TextEncoder().encode(text).length > LARGEST_JSON) throw invalidPayload();
  return text;
}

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

const pixels = (value: unknown): number | null => {
  const number = toNumber(value);
  return Number.isInteger(number) && number > 0 ? Math.min(number, 16_384) : null;
};

export interface NewPost {
  answer: PublishedPost;
  /** The whole row. Older databases lack some of these columns, or still want the last two. */
  columns: Record<string, SqlValue>;
}

export function readPost(body: PostBody, id: string, authorId: string, mediaUrls: string[], posterUrl: string): NewPost {
  if ([...mediaUrls, posterUrl].some((url) => url.length > LONGEST_URL)) throw invalidPayload();
  const postType = postKind(id, body.postType);
  const { kept, primary, secondary } = readCategories(body, postType);
  const mediaType = mediaTypeForPost(postType, mediaUrls, body.mediaType);
  const audioTrack = readJsonText(body.audioTrack);
  const ratio = toNumber(body.aspectRatio);
  const duration = toNumber(body.durationSeconds);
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
    tagged_users_json: Array.isArray(body.taggedUsers) ? readJsonText(body.taggedUsers.slice(0, 50)) : null,
    series_info_json: readJsonText(body.seriesInfo),
    music_title: (audioTrack && asText((body.audioTrack as PostBody).title).slice(0, 160)) || 'Original Sound',
    audio_track_json: audioTrack,
    allow_sound_reuse: body.allowSoundReuse === true ? 1 : 0,
    is_ecommerce: body.isEcommerce ? 1 : 0,
    ecommerce_price_kobo: body.isEcommerce ? toKobo(body.ecommercePrice) : 0,
    status: 'published',
    created_at: now,
    updated_at: now,
    creator_id: authorId,
    media_urls: JSON.stringify(mediaUrls),
  };
  return { answer: { id, postType, status: 'published', mediaUrls, mediaType, category: primary, categories: kept }, columns };
}
