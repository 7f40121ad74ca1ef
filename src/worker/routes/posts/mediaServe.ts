import { PUBLIC_CACHE, requireBucket } from '../../media/mediaBucket.ts';
import { MEDIA_PATH } from '../../media/ownMediaUrl.ts';
import { serveObject } from '../../media/serveObject.ts';
import { getVideoRenditionKey } from '../../mediaQuality.ts';
import { type Call, HttpError } from '../../router.ts';

/** Attachments of direct messages are private: only the messages route serves them, with a ticket. */
const MESSAGE_MEDIA = /^users\/[^/]+\/messages\//;

const MAX_KEY_LENGTH = 512;

const HEADERS = {
  'Cache-Control': PUBLIC_CACHE,
  // User uploads are served from the origin that stores session tokens, so they must never run as a page or script.
  'X-Content-Type-Options': 'nosniff',
  'Content-Security-Policy': "default-src 'none'; sandbox",
};

/** For the full video in place of a 480p rendition, which can still be uploaded until the post is published. */
const FALLBACK_HEADERS = { ...HEADERS, 'Cache-Control': 'public, max-age=300' };

const notFound = () => new HttpError(404, 'NOT_FOUND', 'Media not found.');

function readKey(escaped: string): string {
  let key = '';
  try {
    key = decodeURIComponent(escaped);
  } catch {
    // A malformed escape leaves the key empty, which is rejected below.
  }
  if (!key.startsWith('users/') || /\.\.|\\/.test(key) || key.length > MAX_KEY_LENGTH)
    throw new HttpError(400, 'INVALID_MEDIA_KEY', 'Invalid media key.');
  if (MESSAGE_MEDIA.test(key)) throw notFound();
  return key;
}

/** Serves public media without authentication, so that their URLs work in `<img>` and `<video>`. */
export async function serveMedia({ request, url, env }: Call): Promise<Response> {
  const bucket = requireBucket(env);
  const key = readKey(url.pathname.slice(MEDIA_PATH.length));
  const serve = (object: string, headers = HEADERS) => serveObject(bucket, object, request.headers.get('Range'), headers);
  const renditionKey = getVideoRenditionKey(key, url.searchParams.get('quality'));
  const response = renditionKey ? ((await serve(renditionKey)) ?? (await serve(key, FALLBACK_HEADERS))) : await serve(key);
  if (!response) throw notFound();
  return response;
}
