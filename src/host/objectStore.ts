import { createHash, randomBytes } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { type FileHandle, mkdir, open, readdir, readFile, rename, rm, stat, statfs } from 'node:fs/promises';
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
import { HttpError } from '../worker/router.ts';
import { READ_SIZE, streamRange, withoutDetails } from './storedFile.ts';

const UNFINISHED_UPLOAD_LIFETIME_MS = 7 * 24 * 60 * 60 * 1000;
/** Small chunks are buffered up to this size while the disk is busy. */
const WRITE_AHEAD = 1024 * 1024;
const LENGTH_FIELD = 4;
/** Read at once, since each read costs more than its bytes. A longer trailer takes a second read. */
const USUAL_TRAILER = 1024;
/** Free space is checked again after this many bytes, since sizes are not known up front and uploads run in parallel. */
const SPACE_CHECK_INTERVAL = 1024 * 1024;

interface Metadata extends PutOptions {
  key: string;
  etag: string;
}

interface PartFile extends UploadedPart {
  name: string;
}

async function withSafeErrors<T>(work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (error) {
    throw withoutDetails(error);
  }
}

/** A new or renamed file survives a power cut only once its folder is synced too. */
async function syncFolder(folder: string): Promise<void> {
  await using handle = await open(folder);
  await handle.sync();
}

/**
 * Object storage in a folder. An object is one file, named by the hash of its key: the bytes, then its metadata as JSON,
 * then the length of that JSON. One rename therefore commits both, and a crash leaves the old object or the new one.
 */
export class FileBucket implements MediaBucket {
  readonly #objects: string;
  readonly #uploads: string;
  readonly #incoming: string;
  readonly #reserveBytes: number;
  #isFull = false;

  /** Writes fail with 507 while the disk has less than `reserveBytes` free, which leaves room for the database. */
  constructor(folder: string, reserveBytes = 0) {
    this.#reserveBytes = reserveBytes;
    this.#objects = join(folder, 'objects');
    this.#uploads = join(folder, 'uploads');
    this.#incoming = join(folder, 'incoming');
    for (const path of [this.#objects, this.#uploads, this.#incoming]) mkdirSync(path, { recursive: true });
  }

  put(key: string, bytes: ObjectBytes, options: PutOptions = {}): Promise<StoredObject> {
    return withSafeErrors(() => this.#store(key, new Response(bytes).body ?? [], options));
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
    return { ...object, body: streamRange({ file, start, end }) };
  }

  delete(key: string): Promise<void> {
    return withSafeErrors(() => rm(this.#pathOf(key), { force: true }));
  }

  createMultipartUpload(key: string, options: PutOptions = {}): Promise<MultipartUpload> {
    return withSafeErrors(async () => {
      const uploadId = randomBytes(16).toString('hex');
      const folder = join(this.#uploads, uploadId);
      await this.#requireSpace();
      await mkdir(folder);
      await this.#write(join(folder, 'upload.json'), [JSON.stringify({ ...options, key })]);
      await syncFolder(this.#uploads);
      return this.resumeMultipartUpload(key, uploadId);
    });
  }

  resumeMultipartUpload(key: string, uploadId: string): MultipartUpload {
    /** The upload's folder and options. Throws unless the upload id belongs to the key. */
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
        withSafeErrors(async () => {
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
        withSafeErrors(async () => {
          const { folder, options } = await findUpload();
          try {
            const object = await this.#store(key, joinFiles(await findParts(folder, parts)), options);
            await endUpload(folder);
            return object;
          } catch (error) {
            // If a concurrent completion removed the parts, report that the upload no longer exists.
            await findUpload();
            throw error;
          }
        }),
      abort: () => withSafeErrors(async () => endUpload((await findUpload()).folder)),
    };
  }

  /** Removes abandoned multipart uploads and temporary files left by a crash. */
  async removeUnfinished(now = Date.now()): Promise<void> {
    for (const folder of [this.#uploads, this.#incoming]) {
      for (const name of await readdir(folder)) {
        const path = join(folder, name);
        const changed = await stat(path).catch(() => null);
        if (changed && changed.mtimeMs < now - UNFINISHED_UPLOAD_LIFETIME_MS) await rm(path, { recursive: true, force: true });
      }
    }
  }

  /** Keys under "incoming/" are files waiting for the rest of their form. They go to the folder that is swept. */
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
    return toStoredObject(key, size, etag, httpMetadata);
  }

  async #requireSpace(): Promise<void> {
    const { bavail, bsize } = await statfs(this.#incoming);
    const isFull = bavail * bsize < this.#reserveBytes;
    if (isFull && !this.#isFull) console.warn('[KELUMI_MEDIA] Free disk space is below DISK_RESERVE_MB, so uploads are refused.');
    this.#isFull = isFull;
    if (isFull) throw new HttpError(507, 'INSUFFICIENT_STORAGE', 'Kelumi has no room for new uploads right now. Please try again later.');
  }

  /**
   * Writes a file atomically: to a temporary name first, renamed once it is flushed. Returns the hash of the bytes. `trailer`
   * is appended to the file but not hashed.
   */
  async #write(
    target: string | ((hash: string) => string),
    bytes: AsyncIterable<Uint8Array | string> | Iterable<Uint8Array | string>,
    trailer?: (hash: string, length: number) => Uint8Array,
  ): Promise<string> {
    await this.#requireSpace();
    const requireSpace = () => this.#requireSpace();
    const tempPath = join(this.#incoming, randomBytes(16).toString('hex'));
    const hash = createHash('md5');
    let digest = '';
    try {
      const content = async function* () {
        let length = 0;
        let checkedAt = 0;
        for await (const chunk of bytes) {
          hash.update(chunk);
          length += chunk.length;
          if (length - checkedAt >= SPACE_CHECK_INTERVAL) {
            await requireSpace();
            checkedAt = length;
          }
          yield chunk;
        }
        digest = hash.digest('hex');
        if (trailer) yield trailer(digest, length);
      };
      const file = await open(tempPath, 'wx', 0o600);
      await pipeline(content, file.createWriteStream({ flush: true, highWaterMark: WRITE_AHEAD }));
      const path = typeof target === 'string' ? target : target(digest);
      await rename(tempPath, path);
      await syncFolder(dirname(path));
      return digest;
    } catch (error) {
      await rm(tempPath, { force: true });
      throw error;
    }
  }

  #open(key: string): Promise<{ file: FileHandle; object: StoredObject } | null> {
    return withSafeErrors(async () => {
      const file = await open(this.#pathOf(key)).catch((error: NodeJS.ErrnoException) => {
        if (error.code === 'ENOENT') return null;
        throw error;
      });
      if (!file) return null;
      try {
        const { size } = await file.stat();
        const readEnd = async (length: number) => {
          const bytes = Buffer.alloc(Math.min(length, size));
          await file.read(bytes, 0, bytes.length, size - bytes.length);
          return bytes;
        };
        let trailer = await readEnd(USUAL_TRAILER);
        const length = trailer.readUInt32BE(trailer.length - LENGTH_FIELD) + LENGTH_FIELD;
        if (length > trailer.length) trailer = await readEnd(length);
        const { etag, httpMetadata = {} }: Metadata = JSON.parse(
          trailer.toString('utf8', trailer.length - length, trailer.length - LENGTH_FIELD),
        );
        return { file, object: toStoredObject(key, size - length, etag, httpMetadata) };
      } catch (error) {
        await file.close();
        throw new Error('This media file is damaged on the server.', { cause: error });
      }
    });
  }
}

function toStoredObject(key: string, size: number, etag: string, { contentType, cacheControl }: HttpMetadata): StoredObject {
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

/** The paths of the listed parts, in order. */
async function findParts(folder: string, parts: UploadedPart[]): Promise<string[]> {
  if (parts.length === 0) throw new Error('An upload needs at least one part.');
  const stored = await listParts(folder);
  return parts.map(({ partNumber, etag }, index) => {
    if (index > 0 && partNumber <= (parts[index - 1]?.partNumber ?? 0)) throw new Error('The parts are not in ascending order.');
    const part = stored.find((one) => one.partNumber === partNumber && one.etag === etag);
    if (!part) throw new Error(`Part ${partNumber} could not be found: it was not uploaded, or its etag differs.`);
    return join(folder, part.name);
  });
}

/** The record is removed first, so that no request finds an open upload without its parts. */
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
