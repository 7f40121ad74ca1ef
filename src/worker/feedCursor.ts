import { base64UrlDecode, base64UrlEncode } from '../server/crypto.ts';
import type { FeedCursor } from '../shared/wire/posts.ts';

const RANKED = 'v2.';
const MOST_PENDING = 150;

/** Where a page of a feed begins: behind the oldest post read so far, after the ranked posts that are still to come. */
export interface DecodedCursor {
  createdAt: number;
  id: string | null;
  pendingIds?: string[];
}

const timeOr = (value: unknown, now: number): number => {
  const time = Number(value);
  return Number.isFinite(time) && time > 0 ? time : now;
};

/** Reads any text: what makes no sense counts as the first page. */
export function parseHomeFeedCursor(raw: string | null, now = Date.now()): DecodedCursor {
  if (!raw?.startsWith(RANKED)) {
    const [time, ...id] = (raw ?? '').split('~');
    return { createdAt: timeOr(time, now), id: id.join('~') || null };
  }
  try {
    const { createdAt, id, pendingIds } = JSON.parse(new TextDecoder().decode(base64UrlDecode(raw.slice(RANKED.length))));
    return {
      createdAt: timeOr(createdAt, now),
      id: typeof id === 'string' && id ? id : null,
      ...(Array.isArray(pendingIds) && {
        pendingIds: pendingIds.filter((entry) => typeof entry === 'string' && entry).slice(0, MOST_PENDING),
      }),
    };
  } catch {
    return { createdAt: now, id: null };
  }
}

export function buildHomeFeedCursor(createdAt: number, id: string | null, pendingIds: string[] = []): FeedCursor | null {
  if (!(createdAt > 0)) return null;
  if (pendingIds.length === 0) return id ? `${createdAt}~${id}` : String(createdAt);
  const json = JSON.stringify({ createdAt, id, pendingIds: pendingIds.slice(0, MOST_PENDING) });
  return RANKED + base64UrlEncode(new TextEncoder().encode(json));
}

export function parseReelsCursor(raw: string | null, now = Date.now()): Required<DecodedCursor> {
  return { pendingIds: [], ...parseHomeFeedCursor(raw, now) };
}

/** The reels feed always names the boundary reel: without one there is no cursor. */
export function buildRankedReelsCursor(createdAt: unknown, id: string | null | undefined, pendingIds: string[]): FeedCursor | null {
  return id ? buildHomeFeedCursor(Number(createdAt), id, pendingIds) : null;
}

export const buildReelsCursor = (createdAt: unknown, id: string | null | undefined) => buildRankedReelsCursor(createdAt, id, []);
