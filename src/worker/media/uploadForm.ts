import { afterCommit } from '../../server/afterCommit.ts';
import type { MediaBucket, PutOptions } from '../../server/bindings.ts';
import type { HttpError } from '../router.ts';
import { type FormPart, formParts, readText, UnreadableForm } from './formParts.ts';
import { putStream } from './storeStream.ts';

/** A file up to this size waits in memory for the fields behind it, a larger one in storage. */
const HELD_IN_MEMORY = 1024 * 1024;
const MAX_FIELD_BYTES = 16 * 1024;
const MAX_FIELDS = 50;
/** What a form may hold besides its file: boundaries, headers and text fields. */
const FRAMING_BYTES = 64 * 1024;

export interface Place {
  key: string;
  options: PutOptions;
}

export interface FileInfo {
  name: string;
  /** The declared type in lower case, or the empty text. */
  type: string;
}

export interface ReceivedFile extends FileInfo {
  /** The bytes that came. Above the file's limit it only tells that there are more than that. */
  size: number;
  /** The first 16 bytes, or fewer. */
  head: Uint8Array;
  store(place: Place): Promise<void>;
}

export interface UploadForm extends AsyncDisposable {
  fields: Map<string, string>;
  file: ReceivedFile | null;
}

interface UploadRules {
  bucket: MediaBucket;
  /** The largest file of any kind. A larger body is refused by its declared length, or where it passes the limit. */
  maxBytes: number;
  tooLarge: HttpError;
  /** How many bytes this file may have, 0 for one that will be refused anyway. A file above it is read but not stored. */
  limitOf(file: FileInfo): number;
  /** Where the file will be stored, if no field decides on that: a large one then goes there at once, without a copy. */
  placeOf?(file: FileInfo): Place;
}

async function receiveFile(part: FormPart, { bucket, limitOf, placeOf }: UploadRules): Promise<ReceivedFile & AsyncDisposable> {
  const info: FileInfo = { name: part.fileName ?? '', type: part.type };
  const limit = limitOf(info);
  let size = 0;
  let head = new Uint8Array();
  const counted = async function* () {
    for await (const chunk of part.bytes) {
      if (size < 16) head = Uint8Array.of(...head, ...chunk.subarray(0, 16 - size));
      size += chunk.length;
      if (size > limit) throw new Error('The file is larger than it may be.');
      yield chunk;
    }
  };

  let held = new Blob();
  let waiting: Place | undefined;
  try {
    const bytes = counted();
    const beginning: Uint8Array<ArrayBuffer>[] = [];
    let next = await bytes.next();
    for (; !next.done && size <= HELD_IN_MEMORY; next = await bytes.next()) beginning.push(next.value);
    if (next.done) {
      held = new Blob(beginning);
    } else {
      beginning.push(next.value);
      const all = async function* () {
        for (let chunk = beginning.shift(); chunk; chunk = beginning.shift()) yield chunk;
        yield* bytes;
      };
      const place = placeOf?.(info) ?? { key: `incoming/${crypto.randomUUID()}`, options: {} };
      await putStream(bucket, place.key, all(), place.options);
      waiting = place;
    }
  } catch (error) {
    if (size <= limit) throw error;
  }

  return {
    ...info,
    size,
    head,
    async store({ key, options }) {
      if (size > limit) throw new Error('A file above its limit was not kept.');
      if (!waiting) {
        await bucket.put(key, held, options);
      } else if (waiting.key === key) {
        waiting = undefined;
      } else {
        const copy = await bucket.get(waiting.key);
        if (!copy) throw new Error('The received file is gone from storage.');
        await bucket.put(key, copy.body, options);
      }
    },
    async [Symbol.asyncDispose]() {
      const left = waiting;
      if (left) await afterCommit('Removing a received file', () => bucket.delete(left.key));
    },
  };
}

/**
 * Receives a form with one file in the field "file" without holding the file in memory, wherever its text fields stand.
 * The caller then checks fields, `file.type`, `file.size` and `file.head` in its own order and stores the file, or throws:
 *
 *     await using form = await readUploadForm(request, { bucket, maxBytes, tooLarge, limitOf });
 *     if (!form.file) throw …;
 *     await form.file.store({ key, options });
 *
 * What was not stored is removed at the end of the caller's block. Throws `UnreadableForm` for a body that is no form or
 * that ends early.
 */
export async function readUploadForm(request: Request, rules: UploadRules): Promise<UploadForm> {
  const maxBytes = rules.maxBytes + FRAMING_BYTES;
  if (Number(request.headers.get('Content-Length')) > maxBytes) throw rules.tooLarge;

  const fields = new Map<string, string>();
  let file: (ReceivedFile & AsyncDisposable) | null = null;
  try {
    for await (const part of formParts(request, { maxBytes, tooLarge: rules.tooLarge })) {
      if (fields.size > MAX_FIELDS) throw new UnreadableForm();
      if (part.fileName === undefined) {
        const text = await readText(part.bytes, MAX_FIELD_BYTES);
        if (text !== null && !fields.has(part.name)) fields.set(part.name, text);
      } else if (part.name === 'file' && !file) {
        file = await receiveFile(part, rules);
      }
    }
  } catch (error) {
    await file?.[Symbol.asyncDispose]();
    throw error;
  }
  return { fields, file, [Symbol.asyncDispose]: async () => file?.[Symbol.asyncDispose]() };
}
