/** Where public media are served; an object key follows. */
export const MEDIA_PATH = '/api/posts/media/';

/**
 * Tests an address that a client sends for media it uploaded: null when it is no address at all, else its path and
 * whether it lies on this origin in the folder (a key prefix such as "users/usr_1/post_1/").
 */
export function ownMediaUrl(address: string, origin: string, folder: string): { path: string; isOwn: boolean } | null {
  if (!URL.canParse(address, origin)) return null;
  const url = new URL(address, origin);
  return { path: url.pathname, isOwn: url.origin === origin && url.pathname.startsWith(`${MEDIA_PATH}${folder}`) };
}
