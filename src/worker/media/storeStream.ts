import type { MediaBucket, MultipartUpload, PutOptions, StoredObject, UploadedPart } from '../../server/bindings.ts';

/** The edge's storage takes a stream only when its length is known; there the platform has a stream class for that. */
const lengthMustBeKnown = () => 'FixedLengthStream' in globalThis;
/** The smallest part that the edge's storage accepts before the last one. */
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

/** The same bytes in blocks of one size, the last one excepted. */
async function* inBlocks(bytes: Bytes): AsyncGenerator<Blob> {
  let held: BlobPart[] = [];
  let size = 0;
  for await (const chunk of bytes) {
    held.push(chunk);
    size += chunk.length;
    while (size >= BLOCK_SIZE) {
      const whole = new Blob(held);
      yield whole.slice(0, BLOCK_SIZE);
      held = [whole.slice(BLOCK_SIZE)];
      size -= BLOCK_SIZE;
    }
  }
  if (size > 0) yield new Blob(held);
}

/** Stores bytes of unknown length without holding them. */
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

/** Stores one part of a multipart upload; only where the platform asks for its length is it collected first. */
export async function uploadPartStream(upload: MultipartUpload, partNumber: number, bytes: Bytes): Promise<UploadedPart> {
  return upload.uploadPart(partNumber, lengthMustBeKnown() ? await new Response(toStream(bytes)).blob() : toStream(bytes));
}
