import { asText } from '../../server/values.ts';

/** The URL path of public media, followed by an object key. */
export const MEDIA_PATH = '/api/posts/media/';

/**
 * Checks a URL that a client sends for media it uploaded. Returns null if it is not a URL, else its path and whether it is on
 * this origin and inside the folder (a key prefix such as "users/usr_1/post_1/").
 */
export function ownMediaUrl(mediaUrl: string, origin: string, folder: string): { path: string; isOwn: boolean } | null {
  if (!URL.canParse(mediaUrl, origin)) return null;
  // The URL is stored as sent, so it must resolve to the same host in every browser. "http:host/.." does not on an HTTPS page,
  // and "\host/.." does not once a client prepends "/".
  const url = new URL(mediaUrl, URL.canParse(mediaUrl) ? undefined : origin);
  const isSameOrigin = url.origin === origin && !mediaUrl.startsWith('\\');
  return { path: url.pathname, isOwn: isSameOrigin && url.pathname.startsWith(`${MEDIA_PATH}${folder}`) };
}

/**
 * The URL to send for stored media. Posts and comments keep the URL of the host that received the upload, so after a change of
 * domain, or on another address of the same host, only its path is still valid.
 */
export function currentMediaUrl(stored: unknown, origin: string): string {
  return asText(stored).replace(/^https?:\/\/[^/]+(?=\/api\/posts\/media\/)/i, () => origin);
}
