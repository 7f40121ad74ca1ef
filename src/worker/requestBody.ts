const MAX_BODY_BYTES = 1024 * 1024;
/** A profile's photo, banner and introductions are `data:` URLs in its JSON. */
const MAX_PROFILE_BYTES = 15 * 1024 * 1024;
const PROFILE_PATHS = /^\/api\/auth\/(?:profile|register)\/?$/;

/**
 * Parsing costs time and memory per object, array element and form field, and each of those needs one of the bytes `{[,&`.
 * Counting them bounds that cost whatever the Content-Type claims, while long strings such as base64 images still pass.
 */
const MAX_STRUCTURAL_BYTES = 20_000;
const STRUCTURAL_BYTES = new TextEncoder().encode('{[,&');

/** These routes stream their bodies to storage and enforce their own limits. */
const UPLOAD_PATHS =
  /^\/api\/(?:posts\/(?:upload|upload\/multipart\/part|comment-media\/upload|comment-audio\/upload)|messages\/conversations\/[^/]+\/media)$/;

export const isUpload = (method: string, path: string): boolean => method === 'POST' && UPLOAD_PATHS.test(path);

/** A body that is rejected before routing. The response is the plain status text, not the envelope. */
export class RejectedBody extends Error {
  readonly status: 400 | 413;

  constructor(status: 400 | 413) {
    super(status === 413 ? 'Payload Too Large' : 'Bad Request');
    this.name = 'RejectedBody';
    this.status = status;
  }

  toResponse(): Response {
    return new Response(this.message, { status: this.status, headers: { 'Content-Type': 'text/plain; charset=utf-8' } });
  }
}

/** Stops counting just above the limit. */
function countStructuralBytes(chunk: Uint8Array): number {
  let count = 0;
  for (const byte of STRUCTURAL_BYTES) {
    for (let at = chunk.indexOf(byte); at >= 0 && count <= MAX_STRUCTURAL_BYTES; at = chunk.indexOf(byte, at + 1)) count++;
  }
  return count;
}

/** Counts while reading, because Content-Length may be missing. The stream is not cancelled: that would close the connection. */
async function readWithinLimits(request: Request): Promise<Uint8Array<ArrayBuffer>> {
  if (!request.body) return new Uint8Array();
  const maxBytes = PROFILE_PATHS.test(new URL(request.url).pathname) ? MAX_PROFILE_BYTES : MAX_BODY_BYTES;
  if (Number(request.headers.get('Content-Length')) > maxBytes) throw new RejectedBody(413);
  const reader = request.body.getReader();
  const chunks: Uint8Array[] = [];
  let size = 0;
  let structural = 0;
  for (;;) {
    const { done, value } = await reader.read().catch(() => {
      throw new RejectedBody(400);
    });
    if (done) break;
    size += value.length;
    structural += countStructuralBytes(value);
    if (size > maxBytes || structural > MAX_STRUCTURAL_BYTES) throw new RejectedBody(413);
    chunks.push(value);
  }

  const bytes = new Uint8Array(size);
  let offset = 0;
  for (const chunk of chunks) {
    bytes.set(chunk, offset);
    offset += chunk.length;
  }
  return bytes;
}

const bodyBytes = new WeakMap<Request, Promise<Uint8Array<ArrayBuffer>>>();
const parsedBodies = new WeakMap<Request, unknown>();

/** The body's exact bytes. Routes cannot call `request.text()` and the like: `checkBody` has already consumed the stream. */
export function readBodyBytes(request: Request): Promise<Uint8Array<ArrayBuffer>> {
  const bytes = bodyBytes.get(request) ?? readWithinLimits(request);
  bodyBytes.set(request, bytes);
  return bytes;
}

export const readBodyText = async (request: Request): Promise<string> => new TextDecoder().decode(await readBodyBytes(request));

/**
 * The body as JSON, parsed once per request, or undefined if it is not valid JSON. An empty body is `{}`, since clients send the
 * JSON type on bodiless requests too.
 */
export async function parseBody(request: Request): Promise<unknown> {
  if (parsedBodies.has(request)) return parsedBodies.get(request);
  const text = await readBodyText(request);
  let body: unknown;
  try {
    body = text.trim() === '' ? {} : JSON.parse(text);
  } catch {
    // Not rethrown: the parser's message quotes the body, which may hold a password.
  }
  parsedBodies.set(request, body);
  return body;
}

/** Reads every body but an upload's before routing. Throws `RejectedBody` if it is over a limit, or declared as JSON but no object or array. */
export async function checkBody(request: Request, path: string): Promise<void> {
  if (!request.body || isUpload(request.method, path)) return;
  await readBodyBytes(request);
  if (!/^application\/json\s*(?:;|$)/i.test(request.headers.get('Content-Type') ?? '')) return;
  const body = await parseBody(request);
  if (typeof body !== 'object' || body === null) throw new RejectedBody(400);
}
