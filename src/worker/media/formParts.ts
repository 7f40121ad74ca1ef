import { HttpError } from '../router.ts';
import type { Bytes } from './storeStream.ts';

/** One entry of a multipart form. Its bytes can be read once, and only until the next entry is requested. */
export interface FormPart {
  name: string;
  /** Absent for a text field. */
  fileName?: string;
  /** The declared type in lower case, or an empty string. */
  type: string;
  bytes: Bytes;
}

interface FormLimit {
  maxBytes: number;
  /** Thrown when the whole body is larger. */
  tooLarge: Error;
}

const MAX_HEADER_BYTES = 16 * 1024;
/** Real forms have a few entries. Each costs parsing time, even an empty or ignored one. */
const MAX_ENTRIES = 50;
const encoder = new TextEncoder();

/** The body is not a multipart form, has too many entries, or ended early. */
export class UnreadableForm extends HttpError {
  constructor(cause?: unknown) {
    super(400, 'INVALID_UPLOAD', 'The upload form could not be read completely.');
    this.cause = cause;
    this.name = 'UnreadableForm';
  }
}

export const isForm = (request: Request): boolean => /^multipart\/form-data/i.test(request.headers.get('Content-Type') ?? '');

function find(bytes: Uint8Array, marker: Uint8Array): number {
  const first = marker[0] ?? 0;
  for (let at = bytes.indexOf(first); at >= 0 && at + marker.length <= bytes.length; at = bytes.indexOf(first, at + 1)) {
    let same = 1;
    while (same < marker.length && bytes[at + same] === marker[same]) same++;
    if (same === marker.length) return at;
  }
  return -1;
}

/** How many trailing bytes could be the start of a marker that continues in the next chunk. */
function partialMarkerLength(bytes: Uint8Array, marker: Uint8Array): number {
  const at = bytes.indexOf(marker[0] ?? 0, Math.max(0, bytes.length - marker.length + 1));
  return at < 0 ? 0 : bytes.length - at;
}

/** Reads a stream from one delimiter to the next. */
class DelimitedReader {
  readonly #reader: ReadableStreamDefaultReader<Uint8Array<ArrayBuffer>>;
  readonly #limit: FormLimit;
  // Starts with a line break, so that the first boundary matches the same marker as the others.
  #buffer = encoder.encode('\r\n');
  #bytesRead = 0;

  constructor(body: ReadableStream<Uint8Array<ArrayBuffer>>, limit: FormLimit) {
    this.#reader = body.getReader();
    this.#limit = limit;
  }

  async #readChunk(): Promise<boolean> {
    const { done, value } = await this.#reader.read().catch((error) => {
      throw new UnreadableForm(error);
    });
    if (done) return false;
    this.#bytesRead += value.length;
    if (this.#bytesRead > this.#limit.maxBytes) throw this.#limit.tooLarge;
    const buffered = this.#buffer;
    this.#buffer = buffered.length > 0 ? new Uint8Array(buffered.length + value.length) : value;
    if (buffered.length > 0) {
      this.#buffer.set(buffered);
      this.#buffer.set(value, buffered.length);
    }
    return true;
  }

  /** Yields the bytes up to the marker. The marker is consumed last, so another call can continue if the consumer stops early. */
  async *until(marker: Uint8Array): AsyncGenerator<Uint8Array<ArrayBuffer>> {
    for (;;) {
      const at = find(this.#buffer, marker);
      if (at === 0) {
        this.#buffer = this.#buffer.subarray(marker.length);
        return;
      }
      const end = at > 0 ? at : this.#buffer.length - partialMarkerLength(this.#buffer, marker);
      const ready = this.#buffer.subarray(0, end);
      this.#buffer = this.#buffer.subarray(end);
      if (end > 0) yield ready;
      if (at < 0 && !(await this.#readChunk())) throw new UnreadableForm();
    }
  }

  async startsWith(text: string): Promise<boolean> {
    while (this.#buffer.length < text.length) if (!(await this.#readChunk())) throw new UnreadableForm();
    return new TextDecoder().decode(this.#buffer.subarray(0, text.length)) === text;
  }

  /** Reads the rest, so that the connection can carry another request. */
  async finish(): Promise<void> {
    do this.#buffer = new Uint8Array();
    while (await this.#readChunk());
  }
}

async function readHeaders(body: DelimitedReader): Promise<string> {
  const text = await readText(body.until(encoder.encode('\r\n\r\n')), MAX_HEADER_BYTES);
  if (text === null) throw new UnreadableForm();
  return text;
}

/** The bytes as text, or null when there are more than the limit. */
export async function readText(bytes: Bytes, maxBytes: number): Promise<string | null> {
  const decoder = new TextDecoder();
  let text = '';
  let size = 0;
  for await (const chunk of bytes) {
    size += chunk.length;
    if (size > maxBytes) return null;
    text += decoder.decode(chunk, { stream: true });
  }
  return text + decoder.decode();
}

/** A quoted Content-Disposition parameter. Browsers escape only quotes, CR and LF in it. */
function quoted(headers: string, key: string): string | undefined {
  // Two steps, because a single pattern takes quadratic time on crafted headers.
  const line = /^content-disposition:[^\r\n]*/im.exec(headers)?.[0] ?? '';
  const value = new RegExp(`;\\s*${key}="([^"]*)"`, 'i').exec(line)?.[1];
  return value?.replace(/%(22|0d|0a)/gi, decodeURIComponent);
}

/** Streams the entries of a multipart form: `request.formData()` would hold whole videos in memory. */
export async function* formParts(request: Request, limit: FormLimit): AsyncGenerator<FormPart> {
  const boundary = /;\s*boundary=(?:"([^"]{1,70})"|([^\s;"]{1,70}))/i.exec(request.headers.get('Content-Type') ?? '');
  if (!boundary || !request.body) throw new UnreadableForm();
  const marker = encoder.encode(`\r\n--${boundary[1] ?? boundary[2]}`);
  const body = new DelimitedReader(request.body, limit);
  const skip = async () => {
    for await (const _ of body.until(marker));
  };

  await skip();
  for (let count = 1; !(await body.startsWith('--')); count++) {
    if (count > MAX_ENTRIES) throw new UnreadableForm();
    const headers = await readHeaders(body);
    let unread = true;
    const bytes = async function* () {
      yield* body.until(marker);
      unread = false;
    };
    yield {
      name: quoted(headers, 'name') ?? '',
      fileName: quoted(headers, 'filename'),
      type: /^content-type:[ \t]*([ -~]*)/im.exec(headers)?.[1]?.trim().toLowerCase() ?? '',
      bytes: bytes(),
    };
    if (unread) await skip();
  }
  await body.finish();
}
