import { onAccountChange } from './accountScope.ts';

/** The server's links open for an hour. */
const KEPT_MS = 55 * 60_000;

const links = new Map<string, { url: string; until: number }>();

onAccountChange(() => links.clear());

/**
 * The link to a message's media that came first, as long as it opens. Every reading of a thread brings new ones, and with
 * them each picture and clip would load again.
 */
export function firstLink(messageId: string, url: string | null): string | null {
  if (!url) return null;
  const known = links.get(messageId);
  if (known && known.until > Date.now()) return known.url;
  links.set(messageId, { url, until: Date.now() + KEPT_MS });
  return url;
}
