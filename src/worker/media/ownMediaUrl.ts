/** Where public media are served; an object key follows. */
export const MEDIA_PATH = '/api/posts/media/';

/**
 * Tests an address that a client sends for media it uploaded: null when it is no address at all, else its path and
 * whether it lies on this origin in the folder (a key prefix such as "users/usr_1/post_1/").
 */
export function ownMediaUrl(address: string, origin: string, folder: string): { path: string; isOwn: boolean } | null {
  if (!URL.canParse(address, origin)) return null;
  // Readers get the address as it was written, so it must not lead them to another host than it leads to here. "http:host/.."
  // does on a page of another protocol, and "\host/.." once a client has put a "/" before it.
  const url = new URL(address, URL.canParse(address) ? undefined : origin);
  const isHere = url.origin === origin && !address.startsWith('\\');
  return { path: url.pathname, isOwn: isHere && url.pathname.startsWith(`${MEDIA_PATH}${folder}`) };
}
