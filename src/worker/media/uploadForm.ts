import { afterCommit } from '../../server/afterCommit.ts';
import type { MediaBucket, PutOptions } from '../../server/bindings.ts';
import type { HttpError } from '../router.ts';
import { type FormPart, formParts, readText } from './formParts.ts';
import { putStream } from './storeStream.ts';

/** While the fields after it are read, a file up to this size is buffered in memory and a larger one in storage. */
const MAX_BUFFERED_BYTES = 1024 * 1024;
const MAX_FIELD_BYTES = 16 * 1024;
/** Allowance for everything besides the file: boundaries, headers and text fields. */
const FRAMING_BYTES = 64 * 1024;

export interface StorageTarget {
  key: string;
  options: PutOptions;
}

export interface FileInfo {
  name: string;
  /** The declared type in lower case, or an empty string. */
  type: string;
}

export interface ReceivedFile extends FileInfo {
  /** Bytes received. Counting stops just above the file's limit. */
  size: number;
  /** The first 16 bytes, or fewer. */
  head: Uint8Array;
  store(target: StorageTarget): Promise<void>;
}

export interface UploadForm extends AsyncDisposable {
  fields: Map<string, string>;
  file: ReceivedFile | null;
}

interface UploadRules {
  bucket: MediaBucket;
  /** The limit of the largest allowed file type. A larger body is rejected by Content-Length, or as soon as it exceeds it. */
  maxBytes: number;
  tooLarge: HttpError;
  /** This file's size limit, or 0 if it will be rejected anyway. A file above it is read but not stored. */
  limitOf(file: FileInfo): number;
  /** The final location, if it does not depend on any field. A large file is then written there directly, without a copy. */
  targetOf?(file: FileInfo): StorageTarget;
}

async function receiveFile(part: FormPart, { bucket, limitOf, targetOf }: UploadRules): Promise<ReceivedFile & AsyncDisposable> {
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

  let buffered = new Blob();
  let staged: StorageTarget | undefined;
  try {
    const bytes = counted();
    const firstChunks: Uint8Array<ArrayBuffer>[] = [];
    let next = await bytes.next();
    for (; !next.done && size <= MAX_BUFFERED_BYTES; next = await bytes.next()) firstChunks.push(next.value);
    if (next.done) {
      buffered = new Blob(firstChunks);
    } else {
      firstChunks.push(next.value);
      const all = async function* () {
        for (let chunk = firstChunks.shift(); chunk; chunk = firstChunks.shift()) yield chunk;
        yield* bytes;
      };
      const target = targetOf?.(info) ?? { key: `incoming/${crypto.randomUUID()}`, options: {} };
      await putStream(bucket, target.key, all(), target.options);
      staged = target;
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
      if (!staged) {
        await bucket.put(key, buffered, options);
      } else if (staged.key === key) {
        staged = undefined;
      } else {
        const copy = await bucket.get(staged.key);
        if (!copy) throw new Error('The received file is gone from storage.');
        await bucket.put(key, copy.body, options);
      }
    },
    async [Symbol.asyncDispose]() {
      const left = staged;
      if (left) await afterCommit('Removing a received file', () => bucket.delete(left.key));
    },
  };
}

/**
 * Receives a form with one file in the field "file" without buffering large files in memory. Text fields may come in any order.
 * The caller then checks fields, `file.type`, `file.size` and `file.head` in its own order and stores the file, or throws:
 *
 *     await using form = await readUploadForm(request, { bucket, maxBytes, tooLarge, limitOf });
 *     if (!form.file) throw …;
 *     await form.file.store({ key, options });
 *
 * A file that was not stored is removed at the end of the caller's block. Throws `UnreadableForm` for a malformed body.
 */
export async function readUploadForm(request: Request, rules: UploadRules): Promise<UploadForm> {
  const maxBytes = rules.maxBytes + FRAMING_BYTES;
  if (Number(request.headers.get('Content-Length')) > maxBytes) throw rules.tooLarge;

  const fields = new Map<string, string>();
  let file: (ReceivedFile & AsyncDisposable) | null = null;
  try {
    for await (const part of formParts(request, { maxBytes, tooLarge: rules.tooLarge })) {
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
