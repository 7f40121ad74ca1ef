import type { MediaBucket } from '../../server/bindings.ts';
import { typeOfName } from '../../shared/mediaTypes.ts';

type Range = { start: number; end: number };

/** Parses a Range header. Returns null for the whole object and 'unsatisfiable' for an unsatisfiable range. */
function readRange(header: string | null, size: number): Range | null | 'unsatisfiable' {
  const [match, first, last] = /^bytes=(\d*)-(\d*)$/i.exec(header ?? '') ?? [];
  if (match === undefined || (!first && !last) || size === 0) return null;
  const start = first ? Number(first) : Number(last) > 0 ? Math.max(0, size - Number(last)) : 0;
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1;
  return start >= size || end < start ? 'unsatisfiable' : { start, end };
}

/**
 * Streams a stored object (200) or one byte range of it (206, or 416). Multiple ranges and other units get the whole object.
 * Returns null if there is no such object.
 *
 * `headers` override the stored ones. They are left off a 416, so that it is not cached.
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
    const requested = readRange(rangeHeader, head.size);
    if (requested === 'unsatisfiable') {
      return new Response(null, { status: 416, headers: { 'Accept-Ranges': 'bytes', 'Content-Range': `bytes */${head.size}` } });
    }
    range = requested;
  }
  const length = range ? range.end - range.start + 1 : 0;
  const object = await bucket.get(key, range ? { range: { offset: range.start, length } } : {});
  if (!object) return null;

  const responseHeaders = new Headers();
  object.writeHttpMetadata(responseHeaders);
  const stored = responseHeaders.get('Content-Type')?.toLowerCase() ?? '';
  const known = typeOfName(key);
  if (known && ['', 'application/octet-stream', 'binary/octet-stream'].includes(stored)) responseHeaders.set('Content-Type', known);
  for (const [name, value] of Object.entries(headers)) responseHeaders.set(name, value);
  responseHeaders.set('ETag', object.httpEtag);
  responseHeaders.set('Accept-Ranges', 'bytes');
  responseHeaders.set('Content-Length', String(range ? length : object.size));
  if (range) responseHeaders.set('Content-Range', `bytes ${range.start}-${range.end}/${object.size}`);
  return new Response(object.body, { status: range ? 206 : 200, headers: responseHeaders });
}
