import type { MediaBucket } from '../../server/bindings.ts';
import { typeOfName } from './mediaTypes.ts';

type Range = { start: number; end: number };

/** The asked bytes of an object, `null` for the whole object and 'outside' when there are none of them. */
function readRange(header: string | null, size: number): Range | null | 'outside' {
  const [match, first, last] = /^bytes=(\d*)-(\d*)$/i.exec(header ?? '') ?? [];
  if (match === undefined || (!first && !last) || size === 0) return null;
  const start = first ? Number(first) : Number(last) > 0 ? Math.max(0, size - Number(last)) : 0;
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1;
  return start >= size || end < start ? 'outside' : { start, end };
}

/**
 * Streams a stored object, or the one range of it that a player asks for: 200, 206, or 416 without a body. Several ranges
 * at once and other units are answered with the whole object. Gives null when there is no object.
 *
 * `headers` go over the stored ones and are not part of a 416 answer, so that no cache keeps it.
 */
export async function serveObject(
  bucket: MediaBucket,
  key: string,
  rangeHeader: string | null,
  headers: Record<string, string>,
): Promise<Response | null> {
  let range: Range | null = null;
  if (rangeHeader) {
    const head = await bucket.head(key);
    if (!head) return null;
    const asked = readRange(rangeHeader, head.size);
    if (asked === 'outside') {
      return new Response(null, { status: 416, headers: { 'Accept-Ranges': 'bytes', 'Content-Range': `bytes */${head.size}` } });
    }
    range = asked;
  }
  const length = range ? range.end - range.start + 1 : 0;
  const object = await bucket.get(key, range ? { range: { offset: range.start, length } } : {});
  if (!object) return null;

  const sent = new Headers();
  object.writeHttpMetadata(sent);
  const stored = sent.get('Content-Type')?.toLowerCase() ?? '';
  const known = typeOfName(key);
  if (known && ['', 'application/octet-stream', 'binary/octet-stream'].includes(stored)) sent.set('Content-Type', known);
  for (const [name, value] of Object.entries(headers)) sent.set(name, value);
  sent.set('ETag', object.httpEtag);
  sent.set('Accept-Ranges', 'bytes');
  sent.set('Content-Length', String(range ? length : object.size));
  if (range) sent.set('Content-Range', `bytes ${range.start}-${range.end}/${object.size}`);
  return new Response(object.body, { status: range ? 206 : 200, headers: sent });
}
