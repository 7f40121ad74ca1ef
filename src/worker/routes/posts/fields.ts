import type { Row } from '../../../server/bindings.ts';
import { asText } from '../../../server/values.ts';

/** Handles of accounts made by automatic tests. Their posts stay out of the public lists. */
export const TEST_USERNAME = /^(?:cf_auth_|test_|demo_|ci_)/i;

const INTERNAL_ID = /^(?:usr|user)[_-]/i;

/** The handle to show, without "@", or the empty text when the row has none that may be shown. */
export function getPublicUsername(record: Row): string {
  const handle = asText(record.public_username ?? record.username)
    .trim()
    .replace(/^@/, '');
  const id = asText(record.author_id ?? record.id).trim();
  return handle === id || INTERNAL_ID.test(handle) || TEST_USERNAME.test(handle) ? '' : handle;
}

export function getPublicDisplayName(record: Row): string {
  const name = asText(record.display_name).trim();
  return name && !INTERNAL_ID.test(name) ? name : getPublicUsername(record) || 'Kelumi Creator';
}

/** A naira amount as people write it ("₦2.50") in whole kobo; 0 when there is none. Rows with larger integers cannot be read. */
export function toKobo(value: unknown): number {
  const naira = Number(asText(value).replace(/[^\d.]/g, ''));
  // 1.005 * 100 is 100.49999 as a number: the half kobo must still round up.
  return Number.isFinite(naira) && naira > 0 ? Math.min(Math.round(Number((naira * 100).toFixed(4))), Number.MAX_SAFE_INTEGER) : 0;
}

export function mediaTypeForPost(postType: string, mediaUrls: unknown[], requested?: unknown): 'carousel' | 'video' | 'image' {
  if (mediaUrls.length > 1) return 'carousel';
  if (requested === 'video' || requested === 'image') return requested;
  return postType === 'reel' ? 'video' : 'image';
}

/** How long ago, for a list; from a week on the date. */
export function formatTimestamp(createdAt: number | null | undefined): string {
  const time = createdAt || Date.now();
  const minutes = Math.floor(Math.max(0, Date.now() - time) / 60_000);
  if (minutes < 1) return 'just now';
  if (minutes < 60) return `${minutes}m ago`;
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return `${hours}h ago`;
  const days = Math.floor(hours / 24);
  return days < 7 ? `${days}d ago` : new Date(time).toLocaleDateString();
}
