import type { Row } from '../../../server/bindings.ts';
import { asText } from '../../../server/values.ts';
import { formatDate } from '../../../shared/formatDate.ts';
import { bareHandle, isInternalId, testPrefixOf } from '../../../shared/handle.ts';

const MAX_PRICE_LENGTH = 100;

/** The handle without "@", or an empty string if it is an internal id or belongs to a test account. */
export function getPublicUsername(record: Row): string {
  const handle = bareHandle(asText(record.public_username ?? record.username));
  const id = asText(record.author_id ?? record.id).trim();
  return handle === id || isInternalId(handle) || testPrefixOf(handle) ? '' : handle;
}

export function getPublicDisplayName(record: Row): string {
  const name = asText(record.display_name).trim();
  return name && !isInternalId(name) ? name : getPublicUsername(record) || 'Kelumi Creator';
}

/** Parses a naira amount such as "₦2.50" into whole kobo, or 0. Capped, because reading an unsafe integer from SQLite throws. */
export function toKobo(value: unknown): number {
  const text = asText(value);
  if (text.length > MAX_PRICE_LENGTH) return 0;
  const naira = Number(text.replace(/[^\d.]/g, ''));
  // In floating point 1.005 * 100 is 100.49999…, but the half kobo must still round up.
  return Number.isFinite(naira) && naira > 0 ? Math.min(Math.round(Number((naira * 100).toFixed(4))), Number.MAX_SAFE_INTEGER) : 0;
}

export function mediaTypeForPost(postType: string, mediaUrls: unknown[], requested?: unknown): 'carousel' | 'video' | 'image' {
  if (mediaUrls.length > 1) return 'carousel';
  if (requested === 'video' || requested === 'image') return requested;
  return postType === 'reel' ? 'video' : 'image';
}

/** A relative time such as "5m ago", or the date once it is a week old. */
export function formatTimestamp(createdAt: number | null | undefined): string {
  const time = createdAt || Date.now();
  const minutes = Math.floor(Math.max(0, Date.now() - time) / 60_000);
  if (minutes < 1) return 'just now';
  if (minutes < 60) return `${minutes}m ago`;
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return `${hours}h ago`;
  const days = Math.floor(hours / 24);
  return days < 7 ? `${days}d ago` : formatDate(time);
}
