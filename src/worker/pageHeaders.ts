// Security and cache headers of the client's files. The host sends them itself; the edge deployment is generated from them.

/**
 * The session token is in local storage, so only the app's own scripts may run and no other site may frame it. There is no
 * `default-src` on purpose: media, fonts and connections come from `blob:`, `data:`, the GIF service and a separate API origin.
 */
export const CSP_DIRECTIVES: Record<string, string[]> = {
  'script-src': ["'self'"],
  // The confetti library starts its worker from a blob URL.
  'worker-src': ["'self'", 'blob:'],
  'object-src': ["'none'"],
  'base-uri': ["'self'"],
  'frame-ancestors': ["'self'"],
};

export const REFERRER_POLICY = 'strict-origin-when-cross-origin';

/**
 * Left out on purpose: Cross-Origin-Opener-Policy cuts the sign-in popup off from its opener, Cross-Origin-Resource-Policy blocks
 * media in the phone app, and HSTS and `upgrade-insecure-requests` break installs on plain HTTP.
 */
export const SECURITY_HEADERS: Record<string, string> = {
  'Content-Security-Policy': Object.entries(CSP_DIRECTIVES)
    .map(([name, sources]) => `${name} ${sources.join(' ')}`)
    .join(';'),
  'Referrer-Policy': REFERRER_POLICY,
  'X-Content-Type-Options': 'nosniff',
  'X-Frame-Options': 'SAMEORIGIN',
};

/** Whether a path names a file rather than a page of the app. An older handle in a profile link may contain a period. */
export const isFilePath = (path: string): boolean => /\.[a-z0-9]+$/i.test(path) && !/^\/(?:@|%40|c\/)/i.test(path);

/** For the files that reference all others, so that a new deployment is picked up on the next load. */
export const NO_CACHE_HEADERS = { 'Cache-Control': 'no-cache, no-store, must-revalidate', Pragma: 'no-cache', Expires: '0' };

/** For `/assets/`, where file names contain a content hash. */
export const IMMUTABLE_HEADERS = { 'Cache-Control': 'public, max-age=31536000, immutable' };

export const VIDEO_HEADERS = { 'Cache-Control': 'public, max-age=86400', 'Accept-Ranges': 'bytes' };

/** Cache headers of a client file by its URL path ("/assets/app-1.js"). The first matching rule wins. */
export function cacheHeadersFor(path: string): Record<string, string> {
  if (/(?:sw\.js|manifest\.json|index\.html)$/.test(path)) return NO_CACHE_HEADERS;
  if (path.startsWith('/assets/')) return IMMUTABLE_HEADERS;
  return /\.(?:mp4|webm)$/.test(path) ? VIDEO_HEADERS : {};
}
