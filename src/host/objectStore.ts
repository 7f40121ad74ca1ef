import { createHash, randomBytes } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { type FileHandle, mkdir, open, readdir, readFile, rename, rm, stat } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import type {
  HttpMetadata,
  MediaBucket,
  MultipartUpload,
  ObjectBytes,
  PutOptions,
  StoredObject,
  StoredObjectBody,
  UploadedPart,
} from '../server/bindings.ts';

const UNFINISHED_UPLOAD_LIFETIME_MS = 7 * 24 * 60 * 60 * 1000;
const READ_SIZE = 128 * 1024;
/** Small chunks are gathered up to here while the disk is busy. */
const WRITE_AHEAD = 1024 * 1024;
const LENGTH_FIELD = 4;

interface Metadata extends PutOptions {
  key: string;
  etag: string;
}

interface PartFile extends UploadedPart {
  name: string;
}

/** Failures of the disk name its files; what a caller may show to a user must not. */
function withoutPaths(error: unknown): unknown {
  const { code, path } = error as NodeJS.ErrnoException;
  return path === undefined ? error : new Error(`Media storage failed (${code}).`, { cause: error });
}

async function tidy<T>(work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (error) {
    throw withoutPaths(error);
  }
}

/** A new or renamed file is safe from a power cut only when its folder is written too. */
async function syncFolder(folder: string): Promise<void> {
  await using handle = await open(folder);
  await handle.sync();
}

/** Bytes `start` to `end` (not included) of an open file, read as they are asked for; closes the file. */
function streamRange(file: FileHandle, start: number, end: number): ReadableStream<Uint8Array> {
  let position = start;
  return new ReadableStream(
    {
      async pull(controller) {
        try {
          if (position >= end) {
            controller.close();
            return await file.close();
          }
          const { bytesRead, buffer } = await file.read(new Uint8Array(Math.min(READ_SIZE, end - position)), { position });
          if (bytesRead === 0) throw new Error('A stored media file is shorter than it was.');
          position += bytesRead;
          controller.enqueue(buffer.subarray(0, bytesRead));
        } catch (error) {
          await file.close();
          throw withoutPaths(error);
        }
      },
      cancel: () => file.close(),
    },
    { highWaterMark: 0 },
  );
}

/**
 * Object storage in a folder. An object is one file, named by the hash of its key: the bytes, then its metadata as JSON,
 * then the length of that JSON. So one rename puts both in place, and a crash leaves the old object or the new one.
 */
export class FileBucket implements MediaBucket {
  readonly #objects: string;
  readonly #uploads: string;
  readonly #incoming: string;

  constructor(folder: string) {
    this.#objects = join(folder, 'objects');
    this.#uploads = join(folder, 'uploads');
    this.#incoming = join(folder, 'incoming');
    for (const path of [this.#objects, this.#uploads, this.#incoming]) mkdirSync(path, { recursive: true });
  }

  put(key: string, bytes: ObjectBytes, options: PutOptions = {}): Promise<StoredObject> {
    return tidy(() => this.#store(key, new Response(bytes).body ?? [], options));
  }

  async head(key: string): Promise<StoredObject | null> {
    const found = await this.#open(key);
    await found?.file.close();
    return found?.object ?? null;
  }

  async get(key: string, { range }: { range?: { offset: number; length: number } } = {}): Promise<StoredObjectBody | null> {
    const found = await this.#open(key);
    if (!found) return null;
    const { file, object } = found;
    const start = Math.min(range?.offset ?? 0, object.size);
    const end = range ? Math.min(start + range.length, object.size) : object.size;
    return { ...object, body: streamRange(file, start, end) };
  }

  delete(key: string): Promise<void> {
    return tidy(() => rm(this.#pathOf(key), { force: true }));
  }

  createMultipartUpload(key: string, options: PutOptions = {}): Promise<MultipartUpload> {
    return tidy(async () => {
      const uploadId = randomBytes(16).toString('hex');
      const folder = join(this.#uploads, uploadId);
      await mkdir(folder);
      await this.#write(join(folder, 'upload.json'), [JSON.stringify({ ...options, key })]);
      await syncFolder(this.#uploads);
      return this.resumeMultipartUpload(key, uploadId);
    });
  }

  resumeMultipartUpload(key: string, uploadId: string): MultipartUpload {
    /** The upload's folder and options, once id and key have been found to belong together. */
    const findUpload = async () => {
      const folder = join(this.#uploads, uploadId);
      const text = /^[0-9a-f]{32}$/.test(uploadId) ? await readFile(join(folder, 'upload.json'), 'utf8').catch(() => null) : null;
      const options: Metadata | null = text ? JSON.parse(text) : null;
      if (options?.key !== key) throw new Error('The multipart upload does not exist.');
      return { folder, options };
    };

    return {
      key,
      uploadId,
      uploadPart: (partNumber, bytes) =>
        tidy(async () => {
          const { folder } = await findUpload();
          if (!Number.isInteger(partNumber) || partNumber < 1) throw new Error('The part number is invalid.');
          const earlier = await listParts(folder);
          const etag = await this.#write((hash) => join(folder, `${partNumber}-${hash}`), new Response(bytes).body ?? []);
          for (const part of earlier) {
            if (part.partNumber === partNumber && part.etag !== etag) await rm(join(folder, part.name), { force: true });
          }
          return { partNumber, etag };
        }),
      complete: (parts) =>
        tidy(async () => {
          const { folder, options } = await findUpload();
          try {
            const object = await this.#store(key, joinFiles(await findParts(folder, parts)), options);
            await endUpload(folder);
            return object;
          } catch (error) {
            // A completion that was sent twice loses its parts to the first one, and must hear that the upload is gone.
            await findUpload();
            throw error;
          }
        }),
      abort: () => tidy(async () => endUpload((await findUpload()).folder)),
    };
  }

  /** Removes uploads that nobody finished, and what a crash left half written. */
  async removeUnfinished(now = Date.now()): Promise<void> {
    for (const folder of [this.#uploads, this.#incoming]) {
      for (const name of await readdir(folder)) {
        const path = join(folder, name);
        const changed = await stat(path).catch(() => null);
        if (changed && changed.mtimeMs < now - UNFINISHED_UPLOAD_LIFETIME_MS) await rm(path, { recursive: true, force: true });
      }
    }
  }

  /** Keys below "incoming/" are copies that wait for the rest of their form; those that a crash left are swept. */
  #pathOf(key: string): string {
    return join(key.startsWith('incoming/') ? this.#incoming : this.#objects, createHash('sha256').update(key).digest('hex'));
  }

  async #store(key: string, bytes: AsyncIterable<Uint8Array> | Iterable<Uint8Array>, options: PutOptions): Promise<StoredObject> {
    const { httpMetadata = {}, customMetadata = {} } = options;
    let size = 0;
    const etag = await this.#write(this.#pathOf(key), bytes, (hash, length) => {
      size = length;
      const metadata = Buffer.from(JSON.stringify({ key, etag: hash, httpMetadata, customMetadata } satisfies Metadata));
      const field = Buffer.alloc(LENGTH_FIELD);
      field.writeUInt32BE(metadata.length);
      return Buffer.concat([metadata, field]);
    });
    return describe(key, size, etag, httpMetadata);
  }

  /**
   * Writes a file whole or not at all: under a passing name first, then renamed once the disk holds every byte. Gives the
   * hash of the bytes; `ending` follows them in the file but does not count.
   */
  async #write(
    target: string | ((hash: string) => string),
    bytes: AsyncIterable<Uint8Array | string> | Iterable<Uint8Array | string>,
    ending?: (hash: string, length: number) => Uint8Array,
  ): Promise<string> {
    const passing = join(this.#incoming, randomBytes(16).toString('hex'));
    const hash = createHash('md5');
    let digest = '';
    try {
      const content = async function* () {
        let length = 0;
        for await (const chunk of bytes) {
          hash.update(chunk);
          length += chunk.length;
          yield chunk;
        }
        digest = hash.digest('hex');
        if (ending) yield ending(digest, length);
      };
      const file = await open(passing, 'wx', 0o600);
      await pipeline(content, file.createWriteStream({ flush: true, highWaterMark: WRITE_AHEAD }));
      const path = typeof target === 'string' ? target : target(digest);
      await rename(passing, path);
      await syncFolder(dirname(path));
      return digest;
    } catch (error) {
      await rm(passing, { force: true });
      throw error;
    }
  }

  #open(key: string): Promise<{ file: FileHandle; object: StoredObject } | null> {
    return tidy(async () => {
      const file = await open(this.#pathOf(key)).catch((error: NodeJS.ErrnoException) => {
        if (error.code === 'ENOENT') return null;
        throw error;
      });
      if (!file) return null;
      try {
        const { size } = await file.stat();
        const field = Buffer.alloc(LENGTH_FIELD);
        await file.read(field, 0, LENGTH_FIELD, size - LENGTH_FIELD);
        const text = Buffer.alloc(field.readUInt32BE());
        const end = size - LENGTH_FIELD - text.length;
        await file.read(text, 0, text.length, end);
        const { etag, httpMetadata = {} }: Metadata = JSON.parse(text.toString());
        return { file, object: describe(key, end, etag, httpMetadata) };
      } catch (error) {
        await file.close();
        throw error;
      }
    });
  }
}

function describe(key: string, size: number, etag: string, { contentType, cacheControl }: HttpMetadata): StoredObject {
  return {
    key,
    size,
    httpEtag: `"${etag}"`,
    writeHttpMetadata(headers) {
      if (contentType) headers.set('Content-Type', contentType);
      if (cacheControl) headers.set('Cache-Control', cacheControl);
    },
  };
}

async function listParts(folder: string): Promise<PartFile[]> {
  return (await readdir(folder)).flatMap((name) => {
    const [, partNumber, etag] = /^(\d+)-([0-9a-f]+)$/.exec(name) ?? [];
    return partNumber && etag ? [{ name, partNumber: Number(partNumber), etag }] : [];
  });
}

/** The files of the parts that a completion names, in their order. */
async function findParts(folder: string, parts: UploadedPart[]): Promise<string[]> {
  if (parts.length === 0) throw new Error('An upload needs at least one part.');
  const stored = await listParts(folder);
  return parts.map(({ partNumber, etag }, index) => {
    if (index > 0 && partNumber <= (parts[index - 1]?.partNumber ?? 0)) throw new Error('The parts are not in ascending order.');
    const part = stored.find((one) => one.partNumber === partNumber && one.etag === etag);
    if (!part) throw new Error(`Part ${partNumber} was not uploaded, or its etag differs.`);
    return join(folder, part.name);
  });
}

/** Its record goes first, so that nobody finds an upload that is open and lacks its parts. */
async function endUpload(folder: string): Promise<void> {
  await rm(join(folder, 'upload.json'), { force: true });
  await rm(folder, { recursive: true, force: true });
}

async function* joinFiles(paths: string[]): AsyncGenerator<Uint8Array> {
  for (const path of paths) {
    await using file = await open(path);
    for await (const chunk of file.createReadStream({ highWaterMark: READ_SIZE, autoClose: false })) yield chunk;
  }
}
