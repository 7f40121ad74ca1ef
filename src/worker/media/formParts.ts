import type { Bytes } from './storeStream.ts';

/** One entry of a form as it arrives. Its bytes can be read once, and only until the next entry is asked for. */
export interface FormPart {
  name: string;
  /** Absent for a text field. */
  fileName?: string;
  /** The declared type in lower case, or the empty text. */
  type: string;
  bytes: Bytes;
}

interface FormLimit {
  maxBytes: number;
  /** Thrown when the whole body is larger. */
  tooLarge: Error;
}

const MAX_HEADER_BYTES = 16 * 1024;
const encoder = new TextEncoder();

/** The body is no form, or the connection ended before the form did. */
export class UnreadableForm extends Error {
  constructor(cause?: unknown) {
    super('The upload form could not be read completely.', { cause });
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

/** How many of the last bytes may be the beginning of a marker. */
function beginningAtEnd(bytes: Uint8Array, marker: Uint8Array): number {
  const at = bytes.indexOf(marker[0] ?? 0, Math.max(0, bytes.length - marker.length + 1));
  return at < 0 ? 0 : bytes.length - at;
}

/** A body that is read from one marker to the next. */
class MarkedBody {
  readonly #reader: ReadableStreamDefaultReader<Uint8Array<ArrayBuffer>>;
  readonly #limit: FormLimit;
  // The line break lets the first boundary be found like those that follow.
  #held = encoder.encode('\r\n');
  #read = 0;

  constructor(body: ReadableStream<Uint8Array<ArrayBuffer>>, limit: FormLimit) {
    this.#reader = body.getReader();
    this.#limit = limit;
  }

  async #more(): Promise<boolean> {
    const { done, value } = await this.#reader.read().catch((error) => {
      throw new UnreadableForm(error);
    });
    if (done) return false;
    this.#read += value.length;
    if (this.#read > this.#limit.maxBytes) throw this.#limit.tooLarge;
    const held = this.#held;
    this.#held = held.length > 0 ? new Uint8Array(held.length + value.length) : value;
    if (held.length > 0) {
      this.#held.set(held);
      this.#held.set(value, held.length);
    }
    return true;
  }

  /** The bytes up to the marker, as they come. The marker is passed over last, so that a reader who leaves can be followed. */
  async *until(marker: Uint8Array): AsyncGenerator<Uint8Array<ArrayBuffer>> {
    for (;;) {
      const at = find(this.#held, marker);
      if (at === 0) {
        this.#held = this.#held.subarray(marker.length);
        return;
      }
      const end = at > 0 ? at : this.#held.length - beginningAtEnd(this.#held, marker);
      const ready = this.#held.subarray(0, end);
      this.#held = this.#held.subarray(end);
      if (end > 0) yield ready;
      if (at < 0 && !(await this.#more())) throw new UnreadableForm();
    }
  }

  async startsWith(text: string): Promise<boolean> {
    while (this.#held.length < text.length) if (!(await this.#more())) throw new UnreadableForm();
    return new TextDecoder().decode(this.#held.subarray(0, text.length)) === text;
  }

  /** Reads the rest, so that the connection can carry another request. */
  async finish(): Promise<void> {
    do this.#held = new Uint8Array();
    while (await this.#more());
  }
}

async function readHeaders(body: MarkedBody): Promise<string> {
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

/** A quoted value of the disposition; these three signs are all that browsers escape in it. */
function quoted(headers: string, key: string): string | undefined {
  const value = new RegExp(`^content-disposition:[^\\r\\n]*?;\\s*${key}="([^"\\r\\n]*)"`, 'im').exec(headers)?.[1];
  return value?.replace(/%(22|0d|0a)/gi, decodeURIComponent);
}

/** The entries of a form, read as they come: `request.formData()` would hold whole videos in memory. */
export async function* formParts(request: Request, limit: FormLimit): AsyncGenerator<FormPart> {
  const boundary = /;\s*boundary=(?:"([^"]{1,70})"|([^\s;"]{1,70}))/i.exec(request.headers.get('Content-Type') ?? '');
  if (!boundary || !request.body) throw new UnreadableForm();
  const marker = encoder.encode(`\r\n--${boundary[1] ?? boundary[2]}`);
  const body = new MarkedBody(request.body, limit);
  const skip = async () => {
    for await (const _ of body.until(marker));
  };

  await skip();
  while (!(await body.startsWith('--'))) {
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
