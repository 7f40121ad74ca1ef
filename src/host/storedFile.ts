import type { FileHandle } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';

export const READ_SIZE = 256 * 1024;

/** File system errors contain codes and server paths. Those belong in the log, which prints the cause, but not in a response. */
export function withoutDetails(error: unknown): unknown {
  const isFromSystem = (error as NodeJS.ErrnoException).syscall !== undefined;
  return isFromSystem ? new Error('Kelumi cannot save or load media right now. Please try again later.', { cause: error }) : error;
}

interface FileRange {
  file: FileHandle;
  start: number;
  /** Exclusive. */
  end: number;
}

/** The file behind each stream that `streamRange` returned. */
const fileRanges = new WeakMap<ReadableStream, FileRange>();

async function readRange({ file, start, end }: FileRange): Promise<Uint8Array> {
  const { bytesRead, buffer } = await file.read(Buffer.allocUnsafe(Math.min(READ_SIZE, end - start)), { position: start });
  if (bytesRead === 0) throw new Error('A stored media file is shorter than it was.');
  return buffer.subarray(0, bytesRead);
}

/** Streams part of a file on demand, then closes it. */
export function streamRange({ file, start, end }: FileRange): ReadableStream<Uint8Array> {
  let position = start;
  const stream = new ReadableStream<Uint8Array>(
    {
      async pull(controller) {
        try {
          if (position >= end) {
            controller.close();
            return await file.close();
          }
          const bytes = await readRange({ file, start: position, end });
          position += bytes.length;
          controller.enqueue(bytes);
        } catch (error) {
          await file.close();
          throw withoutDetails(error);
        }
      },
      cancel: () => file.close(),
    },
    { highWaterMark: 0 },
  );
  if (end > start) fileRanges.set(stream, { file, start, end });
  return stream;
}

/**
 * Sends the file behind an unread response body directly, which takes half the processor time of a web stream. Returns false for
 * any other body.
 */
export async function sendStoredFile(body: ReadableStream, response: ServerResponse): Promise<boolean> {
  const range = fileRanges.get(body);
  if (!range) return false;
  const { file, start, end } = range;
  if (end - start > READ_SIZE) {
    await pipeline(file.createReadStream({ start, end: end - 1, highWaterMark: READ_SIZE }), response);
  } else {
    await using _ = file;
    response.end(await readRange(range));
  }
  return true;
}
