/*
 * Converts a feed position to and from a cursor string in two formats: plain `time~id`, or
 * prefixed base64url JSON when ranked ids are pending. The reels functions wrap the Home ones, so
 * a format change affects both feeds.
 */
import { base64UrlDecode, base64UrlEncode } from '../server/crypto.ts';
import type { FeedCursor } from '../shared/wire/posts.ts';

const RANKED_PREFIX = 'v2.';
const MAX_PENDING = 150;

/** `createdAt` and `id` identify the oldest post read so far. `pendingIds` are ranked posts to serve before any older one. */
export interface DecodedCursor {
  createdAt: number;
  id: string | null;
  pendingIds?: string[];
}

const timeOr = (value: unknown, now: number): number => {
  // Missing, null and empty values become NaN or 0, and both fall back to `now`.
  const time = Number(value);
  return Number.isFinite(time) && time > 0 ? time : now;
};

/** Never throws: an invalid cursor means the first page. */
export function parseHomeFeedCursor(raw: string | null, now = Date.now()): DecodedCursor {
  if (!raw?.startsWith(RANKED_PREFIX)) {
    // Rejoining keeps a "~" inside the id: '77~post_a~b' yields time 77 and id 'post_a~b'.
    const [time, ...id] = (raw ?? '').split('~');
    return { createdAt: timeOr(time, now), id: id.join('~') || null };
  }
  try {
    // Destructuring a JSON `null` throws too, so it must stay inside the `try`.
    const { createdAt, id, pendingIds } = JSON.parse(new TextDecoder().decode(base64UrlDecode(raw.slice(RANKED_PREFIX.length))));
    return {
      createdAt: timeOr(createdAt, now),
      id: typeof id === 'string' && id ? id : null,
      ...(Array.isArray(pendingIds) && {
        pendingIds: pendingIds.filter((entry) => typeof entry === 'string' && entry).slice(0, MAX_PENDING),
      }),
    };
  } catch {
    return { createdAt: now, id: null };
  }
}

export function buildHomeFeedCursor(createdAt: number, id: string | null, pendingIds: string[] = []): FeedCursor | null {
  // Written as a negation to reject NaN as well, which `Number(createdAt)` can produce for reels.
  if (!(createdAt > 0)) return null;
  if (pendingIds.length === 0) return id ? `${createdAt}~${id}` : String(createdAt);
  const json = JSON.stringify({ createdAt, id, pendingIds: pendingIds.slice(0, MAX_PENDING) });
  return RANKED_PREFIX + base64UrlEncode(new TextEncoder().encode(json));
}

export function parseReelsCursor(raw: string | null, now = Date.now()): Required<DecodedCursor> {
  // The default comes first so that a parsed list overrides it.
  return { pendingIds: [], ...parseHomeFeedCursor(raw, now) };
}

/** Unlike a Home cursor, a reels cursor requires an id. */
export function buildRankedReelsCursor(createdAt: unknown, id: string | null | undefined, pendingIds: string[]): FeedCursor | null {
  return id ? buildHomeFeedCursor(Number(createdAt), id, pendingIds) : null;
}

export const buildReelsCursor = (createdAt: unknown, id: string | null | undefined) => buildRankedReelsCursor(createdAt, id, []);
