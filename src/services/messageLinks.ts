import { onAccountChange } from './accountScope.ts';

/** The server's media links expire after an hour. */
const CACHE_MS = 55 * 60_000;

const links = new Map<string, { url: string; expiresAt: number }>();

onAccountChange(() => links.clear());

/**
 * Returns the first link seen for a message's media until it nears expiry. Each load of a thread returns new links, which would make
 * every image and video download again.
 */
export function firstLink(messageId: string, url: string | null): string | null {
  if (!url) return null;
  const cached = links.get(messageId);
  if (cached && cached.expiresAt > Date.now()) return cached.url;
  links.set(messageId, { url, expiresAt: Date.now() + CACHE_MS });
  return url;
}
