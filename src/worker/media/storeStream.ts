import type { MediaBucket, MultipartUpload, PutOptions, StoredObject, UploadedPart } from '../../server/bindings.ts';

/** The edge platform's storage only accepts streams of known length. This global exists only on that platform. */
const lengthMustBeKnown = () => 'FixedLengthStream' in globalThis;
/** The edge platform's minimum size for every part but the last. */
const BLOCK_SIZE = 5 * 1024 * 1024;

export type Bytes = AsyncIterable<Uint8Array<ArrayBuffer>>;

function toStream(bytes: Bytes): ReadableStream<Uint8Array> {
  const iterator = bytes[Symbol.asyncIterator]();
  return new ReadableStream(
    {
      async pull(controller) {
        const { done, value } = await iterator.next();
        if (done) controller.close();
        else controller.enqueue(value);
      },
      cancel: async () => void (await iterator.return?.()),
    },
    { highWaterMark: 0 },
  );
}

/** Regroups the bytes into blocks of `BLOCK_SIZE`; the last may be smaller. */
async function* inBlocks(bytes: Bytes): AsyncGenerator<Blob> {
  let pending: BlobPart[] = [];
  let size = 0;
  for await (const chunk of bytes) {
    pending.push(chunk);
    size += chunk.length;
    while (size >= BLOCK_SIZE) {
      const whole = new Blob(pending);
      yield whole.slice(0, BLOCK_SIZE);
      pending = [whole.slice(BLOCK_SIZE)];
      size -= BLOCK_SIZE;
    }
  }
  if (size > 0) yield new Blob(pending);
}

/** Stores bytes of unknown length without buffering all of them. */
export async function putStream(bucket: MediaBucket, key: string, bytes: Bytes, options: PutOptions = {}): Promise<StoredObject> {
  if (!lengthMustBeKnown()) return bucket.put(key, toStream(bytes), options);
  const upload = await bucket.createMultipartUpload(key, options);
  try {
    const parts: UploadedPart[] = [];
    for await (const block of inBlocks(bytes)) parts.push(await upload.uploadPart(parts.length + 1, block));
    return await upload.complete(parts);
  } catch (error) {
    await upload.abort();
    throw error;
  }
}

/** Stores one part of a multipart upload. It is buffered only where storage needs its length. */
export async function uploadPartStream(upload: MultipartUpload, partNumber: number, bytes: Bytes): Promise<UploadedPart> {
  return upload.uploadPart(partNumber, lengthMustBeKnown() ? await new Response(toStream(bytes)).blob() : toStream(bytes));
}
