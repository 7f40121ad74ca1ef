import { getMultipartBoundary, parseMultipartStream } from '@remix-run/multipart-parser/future';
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

/** The body is not a multipart form, has too many entries, or ended early. */
export class UnreadableForm extends HttpError {
  constructor(cause?: unknown) {
    super(400, 'INVALID_UPLOAD', 'The upload form could not be read completely.');
    this.cause = cause;
    this.name = 'UnreadableForm';
  }
}

export const isForm = (request: Request): boolean => /^multipart\/form-data/i.test(request.headers.get('Content-Type') ?? '');

/** Counts the body's bytes. Without `cancel`, since a cancelled body closes the connection before the error response is sent. */
function limited(body: ReadableStream<Uint8Array>, { maxBytes, tooLarge }: FormLimit): ReadableStream<Uint8Array> {
  const reader = body.getReader();
  let size = 0;
  const pull = async (controller: ReadableStreamDefaultController<Uint8Array>) => {
    const { done, value } = await reader.read();
    if (done) return controller.close();
    size += value.length;
    if (size > maxBytes) throw tooLarge;
    controller.enqueue(value);
  };
  return new ReadableStream({ pull }, { highWaterMark: 0 });
}

/** Turns every error but `tooLarge` into an `UnreadableForm`. */
async function* readable<T>(items: AsyncIterable<T>, { tooLarge }: FormLimit): AsyncGenerator<T> {
  try {
    yield* items;
  } catch (error) {
    throw error === tooLarge ? error : new UnreadableForm(error);
  }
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

async function* parse(request: Request, limit: FormLimit): AsyncGenerator<FormPart> {
  const boundary = getMultipartBoundary(request.headers.get('Content-Type') ?? '');
  if (!boundary || !request.body) throw new Error('The request has no form.');
  const options = {
    boundary,
    maxHeaderSize: MAX_HEADER_BYTES,
    maxParts: MAX_ENTRIES,
    maxFileSize: limit.maxBytes,
    maxTotalSize: limit.maxBytes,
  };
  for await (const part of parseMultipartStream(limited(request.body, limit), options)) {
    const [type = ''] = /^[ -~]*/.exec(part.headers['content-type'] ?? '') ?? [];
    yield {
      name: part.name ?? '',
      // Browsers escape only quotes, CR and LF.
      fileName: part.filename?.replace(/%(22|0d|0a)/gi, decodeURIComponent),
      type: type.trim().toLowerCase(),
      bytes: readable(part, limit),
    };
  }
}

/**
 * Streams the entries of a multipart form: `request.formData()` would hold whole videos in memory. Only the parser's `future`
 * entry streams. Any release may change it, so `package.json` names one exact version.
 */
export const formParts = (request: Request, limit: FormLimit): AsyncGenerator<FormPart> => readable(parse(request, limit), limit);
