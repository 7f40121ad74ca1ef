import { PUBLIC_CACHE, requireBucket } from '../../media/mediaBucket.ts';
import { MEDIA_PATH } from '../../media/ownMediaUrl.ts';
import { serveObject } from '../../media/serveObject.ts';
import { getVideoRenditionKey } from '../../mediaQuality.ts';
import { type Call, HttpError } from '../../router.ts';

/** Attachments of direct messages have a route of their own, behind tickets. */
const MESSAGE_MEDIA = /^users\/[^/]+\/messages\//;

const MAX_KEY_LENGTH = 512;

const HEADERS = {
  'Cache-Control': PUBLIC_CACHE,
  // People upload these bytes, and they come from the origin that holds everybody's session.
  'X-Content-Type-Options': 'nosniff',
  'Content-Security-Policy': "default-src 'none'; sandbox",
};

const notFound = () => new HttpError(404, 'NOT_FOUND', 'Media not found.');

function readKey(escaped: string): string {
  let key = '';
  try {
    key = decodeURIComponent(escaped);
  } catch {
    // A broken escape leaves the key empty, which is refused as well.
  }
  if (!key.startsWith('users/') || /\.\.|\\/.test(key) || key.length > MAX_KEY_LENGTH)
    throw new HttpError(400, 'INVALID_MEDIA_KEY', 'Invalid media key.');
  if (MESSAGE_MEDIA.test(key)) throw notFound();
  return key;
}

/** Public media for anyone, so that their addresses work in pictures and players. */
export async function serveMedia({ request, url, env }: Call): Promise<Response> {
  const bucket = requireBucket(env);
  const key = readKey(url.pathname.slice(MEDIA_PATH.length));
  const serve = (object: string) => serveObject(bucket, object, request.headers.get('Range'), HEADERS);
  const smaller = getVideoRenditionKey(key, url.searchParams.get('quality'));
  const answer = (smaller && (await serve(smaller))) || (await serve(key));
  if (!answer) throw notFound();
  return answer;
}
